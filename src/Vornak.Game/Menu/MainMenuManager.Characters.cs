/*
 * Drives the species screen of the menu: it steps through the list, shows one entry, and stores it
 * as the player's choice if it is unlocked. Opening the menu restores the stored place. After
 * that, turning, the albino keys and the unlock key all end in UpdateCharacter, which goes through
 * a hook to ShowCharacter and from there to Choose or Hide. The shared state is charIndex and the
 * stored settings, so whoever changes charIndex must call UpdateCharacter afterwards.
 */
using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>A species that the player may start as, once unlocked.</summary>
public sealed class SelectableCharacter
{
    public string name = "", prefabPath = "", loreDescription = "", gameplayDescription = "";
    public Sprite? charSprite;
}

/// <summary>The species, their stories and their figures.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>
    /// ResetProgress locks the places 0 to 15 by this number, so a longer list would keep its later
    /// species unlocked.
    /// </summary>
    const int MostCharacters = 16;

    /// <summary>Of the first species, which most figures are compared with.</summary>
    const float UsualSpeed = 7, UsualRunForce = 2.5f;

    /// <summary>In the order of the numbers that bodies name as theirs.</summary>
    public List<SelectableCharacter> characters = [];
    /// <summary>
    /// The species on view, which may be locked; only Choose stores it.
    /// </summary>
    public int charIndex;
    public Image charImage = null!, wepImage = null!, newCharImg = null!;
    public Label charName = null!, charDesc1 = null!, charDesc2 = null!, charStartWep = null!, levelCharName = null!, charUnlocked = null!;
    public Label charAim = null!, charReload = null!, charHealth = null!, charMove = null!, charLung = null!;
    public Label charNotice = null!, charJump = null!, charRun = null!, charKick = null!, charSwim = null!;
    public Sprite? albinoSprite;

    /// <summary>The figures, and what stands in their place until somebody asks.</summary>
    public SceneObject advInfoPanel = null!, advInfoTip = null!;

    /// <summary>On the title.</summary>
    public Label speciesText = null!;

    void OpenCharacters()
    {
        newCharImg.Owner.Active = Settings.GetInt("newChar") > 0;
        // Needed because Hide stores nothing: if the stored place is locked, the game would
        // otherwise be left without a prefab.
        if (Settings.GetText("charPrefab").Length == 0) Settings.SetText("charPrefab", characters[0].prefabPath);
        // A stored place beyond a shortened list falls back to the last species. The list must not
        // be empty, since Clamp throws when its upper bound is -1.
        charIndex = Math.Clamp(Settings.GetInt("charIndex"), 0, characters.Count - 1);
        UpdateCharacter();
        ShowUnlockedCount();
    }

    void ShowUnlockedCount() =>
        charUnlocked.Text = $"{Enumerable.Range(0, characters.Count).Count(IsUnlocked)}/{characters.Count} species unlocked";

    /// <summary>
    /// The key holds the place in the list, so reordering the species would hand their unlocks to
    /// others.
    /// </summary>
    static bool IsUnlocked(int character) => Settings.GetInt($"charUnlocked{character}") > 0;

    public void EnterCharacterSelect()
    {
        currentScreen = Characters;
        Settings.SetInt("newChar", 0);
        newCharImg.Owner.Active = false;
    }

    public void ShowFigures()
    {
        advInfoPanel.Active = true;
        advInfoTip.Active = false;
    }

    public void UpdateCharacter()
    {
        MenuCall call = new() { Menu = this };
        MenuHooks.CharacterUpdated.Run(ref call, static (ref c) => c.Menu.ShowCharacter());
    }

    void ShowCharacter()
    {
        SelectableCharacter character = characters[charIndex];
        charImage.Sprite = character.charSprite;
        if (IsUnlocked(charIndex)) Choose(character);
        else Hide();
    }

    /// <summary>
    /// Leaves the settings, levelCharName and speciesText alone, so the last unlocked species shown
    /// remains the one chosen.
    /// </summary>
    void Hide()
    {
        charImage.Color = Color.Black;
        wepImage.Color = Color.Clear;
        foreach (Label text in (Label[])[charName, charDesc1, charStartWep, charAim, charReload, charHealth, charMove, charLung, charNotice, charJump, charRun, charKick, charSwim])
            text.Text = "???";
        charDesc2.Text = "Swap into this character to unlock them";
    }

    void Choose(SelectableCharacter character)
    {
        Settings.SetInt("charIndex", charIndex);
        Settings.SetText("charPrefab", character.prefabPath);
        charImage.Color = wepImage.Color = Color.White;
        charName.Text = speciesText.Text = character.name;
        charDesc1.Text = character.loreDescription;
        charDesc2.Text = character.gameplayDescription;
        levelCharName.Text = "Species: " + character.name;

        // The prefab path must lead to a template with a BodyScript, or the figures below fail on
        // null.
        BodyScript body = Template.Named(character.prefabPath).GetInChildren<BodyScript>()!;
        charStartWep.Text = body.desiredStartWep?.name ?? "";
        wepImage.Sprite = body.desiredStartWep?.sprite;
        wepImage.TakeNativeSize();
        ShowFigures(body);
    }

    void ShowFigures(BodyScript body)
    {
        charAim.Text = Figure("Aim speed: ", body.aimSpeedMult * 100, "%");
        charReload.Text = Figure("Reload speed: ", body.reloadSpeedMult * 100, "%");
        charMove.Text = Figure("Move speed: ", body.maxSpeed / UsualSpeed * 100, "%");
        // A health of 50 reads as 100 and so stays uncoloured.
        charHealth.Text = Figure("Health: ", body.health * 2, "");
        // Less use means more lung: 0.5 gives 200%. A use of 0 divides to infinity, which the
        // limit turns into 999.
        charLung.Text = Figure("Lung capacity: ", Math.Min(100 / body.oxygenUseMult, 999), "%");
        // 80% is turned into 120 for the colour and comes out green.
        int notice = Maths.Round(body.susnessMult * 100);
        charNotice.Text = $"Noticeability: {ColorNumInverse(notice)}{notice}%";
        charJump.Text = Figure("Jump force: ", body.jumpForce, "%");
        // The quotient is already the percentage: a force of 250 gives 100%.
        charRun.Text = Figure("Run force: ", body.runForce / UsualRunForce, "%");
        charKick.Text = Figure("Kick damage: ", body.kickForce * 100, "%");
        charSwim.Text = Figure("Swim speed: ", body.swimSpeed * 100, "%");
        // Must follow the lines above, whose numbers these words replace.
        if (body.Get<SharkEnemy>() != null) (charLung.Text, charSwim.Text) = (Better + "Has gills", Better + "Fast swimmer");
        if (body.Get<CarverCamo>() != null) charNotice.Text = Better + "Cloak varies";
    }

    /// <summary>
    /// The colour is picked from the rounded value, so 100.4 shows as a plain 100 and not in green.
    /// </summary>
    static string Figure(string label, float value, string unit) => $"{label}{ColorNum(Maths.Round(value))}{Maths.Round(value)}{unit}";

    const string Better = "<color=\"green\">";

    /// <summary>Green above the usual 100, red below. The colour holds for the rest of the line.</summary>
    public static string ColorNum(float number) => number > 100 ? Better : number < 100 ? "<color=\"red\">" : "";

    /// <summary>For what is better when it is less.</summary>
    public static string ColorNumInverse(float number) => ColorNum(200 - number);

    /// <summary>The first species becomes a frail one.</summary>
    public void Albinify()
    {
        // Changes the list entry itself; the lore text stays. UpdateCharacter then stores the new
        // prefab path, as Open has unlocked place 0.
        SelectableCharacter first = characters[0];
        (first.name, first.prefabPath, first.charSprite) = ("Albino", "Enemies/AlbinoEnemy", albinoSprite);
        first.gameplayDescription = "Weak, frail and unfit for combat\nBasically hard mode";
        charIndex = 0;
        EnterCharacterSelect();
        UpdateCharacter();
    }

    /// <summary>Opens every mission and species.</summary>
    void ReadUnlockKey()
    {
        const int wholeCampaign = 17;
        if (currentScreen != Characters || !QVInput.GetKeyDown(Key.U)) return;
        for (int i = 0; i < characters.Count; i++) Settings.SetInt($"charUnlocked{i}", 1);
        // At least 17, or more if a mission asks for more. Both field and setting are needed:
        // IsOpen reads the field, TryLoadMission the setting.
        progress = Math.Max(wholeCampaign, MissionSelect.main!.missions.Max(static m => m.progressReq));
        Settings.SetInt("progress", progress);
        Settings.Save();
        ShowUnlockedCount();
        // If the species on view was locked, this also makes it the stored choice.
        UpdateCharacter();
        UpdateLevelText();
    }
}
