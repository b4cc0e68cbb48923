/*
 * Shows the weapons of one arsenal in a window, where the player equips them on his living body.
 * ArsenalRuntime calls Open, which builds the window the first time and afterwards only switches
 * the same one on again. ShowWeapons fills the list from the arsenal and the search text. A click
 * runs through Choose and Equip to the body, and ShowChoice then marks the tiles anew by what the
 * body carries. Frame watches for reasons to end, and Close hands out the ammunition.
 */
using System.Globalization;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// What an arsenal offers. A click puts a weapon into its slot or takes it out again, and the player sees himself with it. Whoever leaves
/// it gets the arsenal's cartridges, once. It belongs to its level and goes with it.
/// </summary>
public sealed class ArsenalMenu : Component
{
    const int Order = 500;
    const float ListWidth = 590, FigureWidth = 500, FigureHeight = 420;

    /// <summary>Of the figure's place, that a standing body takes.</summary>
    const float FigureShare = 0.8f;

    static ArsenalMenu? instance;

    /// <summary>
    /// Filled anew by ShowWeapons with each search, so that ShowChoice can mark the tiles again
    /// without building the list again.
    /// </summary>
    readonly List<(Button Tile, WeaponPreset Weapon)> tiles = [];
    ArsenalRuntime arsenal = null!;
    /// <summary>
    /// The weapon described beside the list. It need not be carried: a second click takes it out of
    /// its slot and leaves it described.
    /// </summary>
    WeaponPreset selected = null!;
    Window window = null!;
    InputField search = null!;
    Transform list = null!;
    LivingPicture figure = null!;
    Label weaponName = null!, weaponInfo = null!;

    public static bool IsOpen => instance is { IsActive: true };

    internal static void Attach() => ArsenalRuntime.Opened = Open;

    /// <summary>Near an arsenal its own key does nothing else.</summary>
    internal static bool Takes(Key key) => key == ArsenalRuntime.Key && Find.All<ArsenalRuntime>().Any(static arsenal => arsenal.IsOffered);

    /// <summary>
    /// Needs a local body. The arsenal and the selected weapon are set before ShowWeapons, which
    /// reads both. An arsenal without weapons opens nothing.
    /// </summary>
    static void Open(ArsenalRuntime arsenal)
    {
        if (arsenal.Weapons() is not [var first, ..]) return;
        instance ??= new SceneObject("Arsenal menu").Add<ArsenalMenu>();
        WeaponPreset inHand = NetworkAvatarManager.LocalBody!.weapon.stats;
        (instance.arsenal, instance.selected) = (arsenal, arsenal.Weapons().Contains(inHand) ? inHand : first);
        instance.search.SetQuietly("");
        instance.Owner.Active = true;
        instance.ShowWeapons();
        instance.Fit();
    }

    protected override void Created()
    {
        Owner.Add<Canvas>().Order = Order;
        window = Owner.Add<Window>();
        window.TakesKeys = true;
        Transform panel = LobbyKit.CreatePanel(Transform, 0, 0, 1280, 760).Transform;
        LobbyKit.CreateText(panel, "ARSENAL", 0, 325, 1180, 56, 36, bold: true, color: LobbyKit.Warm);
        list = LobbyKit.CreateScrollArea(panel, -320, -5, ListWidth, 550);
        search = LobbyKit.CreateInput(panel, "", -320, -325, ListWidth, 54, 128, 18, hint: "SEARCH");
        search.Changed.Add(ShowWeapons);
        Transform shown = LobbyKit.Shape(panel, "Figure", "hud/card", null, LobbyKit.Group, default, 320, -5, ListWidth, 550).Transform;
        Box place = Box.Make("CharacterPreview", shown).At(0, 30, FigureWidth, FigureHeight);
        place.Clips = true;
        figure = Box.Make("Body", place.Transform).Fill().Owner.Add<LivingPicture>();
        figure.TakesHits = false;
        weaponName = LobbyKit.CreateText(shown, "", 0, -200, 560, 42, 26, bold: true, color: Color.White);
        weaponInfo = LobbyKit.CreateText(shown, "", 0, -240, 560, 30, 14, color: LobbyKit.Dim);
        weaponInfo.LeastFontSize = 12;
        LobbyKit.CreateButton(panel, "CLOSE", 465, -325, 220, 54, 17).Clicked.Add(Close);
        LobbyKit.AddSounds(Owner);
    }

    /// <summary>
    /// Lets the next Open build a new window. Closing only switches the window off and keeps the
    /// instance.
    /// </summary>
    protected override void Removed() => instance = null;

    /// <summary>
    /// The first case shuts the window without ammunition, and it is tested before the keys; only
    /// the second goes through Close.
    /// </summary>
    protected override void Frame()
    {
        // The host may have begun a gun game meanwhile.
        if (arsenal.IsRemoved || NetworkAvatarManager.LocalBody is not { isAlive: true } || !WeaponHooks.MayPickUp.Call()) Owner.Active = false;
        else if (window.GetKeyDown(Key.Escape) || MissionManager.main is { finished: true }) Close();
    }

    void Close()
    {
        Owner.Active = false;
        // TryGrantAmmo stands last, so a dead player or a removed arsenal does not use up the
        // grant.
        if (NetworkAvatarManager.LocalBody is not { isAlive: true } body || arsenal.IsRemoved || !arsenal.TryGrantAmmo()) return;
        foreach ((int i, int amount) in arsenal.AmmoAmounts().Index()) LobbyAmmoRules.Add(body, i, amount);
        PlayerScript.player!.BodyAmmoChanged();
    }

    // ---- Weapons ----

    void ShowWeapons()
    {
        WeaponPicker.Clear(list);
        tiles.Clear();
        string wanted = search.Text.Trim();
        WeaponPicker.AddWeapons(list, ListWidth - 50, arsenal.Weapons().Where(weapon => LobbySettingsGrid.Matches(weapon.name, wanted)), saysIfNone: true, (weapon, tile) =>
        {
            tiles.Add((tile, weapon));
            tile.Clicked.Add(() => Choose(weapon));
        });
        list.Owner.GetInParents<ScrollView>()!.Position = 1;
        ShowChoice();
    }

    void Choose(WeaponPreset weapon)
    {
        selected = weapon;
        if (NetworkAvatarManager.LocalBody is { isAlive: true } body) Equip(body, weapon);
        ShowChoice();
    }

    /// <summary>
    /// Works as a switch for each slot: if A is in the slot, a click on B puts B there, and another
    /// click on B empties it.
    /// </summary>
    static void Equip(BodyScript body, WeaponPreset weapon)
    {
        if (body.weapons[weapon.slot] != weapon)
        {
            body.Arm(weapon);
            return;
        }
        body.EmptySlot(weapon.slot);
        // Emptying the slot in hand leaves the player unarmed. For another slot the hands stay as
        // they are, so the change is raised here.
        if (!body.unarmed && body.currentWeapon == weapon.slot) body.ChangeToUnarmed();
        else body.OnWeaponChanged.Raise();
    }

    void ShowChoice()
    {
        BodyScript? body = NetworkAvatarManager.LocalBody;
        foreach ((Button tile, WeaponPreset weapon) in tiles) LobbyKit.SetModeButton(tile, body?.weapons[weapon.slot] == weapon);
        weaponName.Text = selected.name;
        // Shots a minute from the delay in seconds: 0.1 gives 600. A delay of zero or less shows a
        // dash instead of dividing by it.
        string rate = selected.fireDelay > 0 ? string.Create(CultureInfo.InvariantCulture, $"{60 / selected.fireDelay:0.#} RPM") : "—";
        weaponInfo.Text = string.Create(CultureInfo.InvariantCulture, $"MAG {selected.magSize}   •   SLOT {selected.slot + 1}   •   DMG {selected.damage:0.##}   •   RATE {rate}");
    }

    /// <summary>The player as he stands at this moment fills the picture, whatever he does next.</summary>
    void Fit()
    {
        // Merges the bounds of the limbs still attached that have a sprite. If there are none, the
        // picture stays as it was.
        BodyScript body = NetworkAvatarManager.LocalBody!;
        Bounds? standing = null;
        foreach (LimbScript limb in body.limbs)
            if (limb is { dismembered: false } && limb.Get<SpriteRenderer>() is { Sprite: not null } seen) standing = standing?.Merge(seen.Bounds) ?? seen.Bounds;
        if (standing is not { } all) return;
        figure.Thing = body.Transform.Root.Owner;
        figure.Middle = (body.Transform, body.Transform.PointToLocal(all.Centre));
        // The tighter side decides. A body 1 wide and 2 high gets 0.8 * min(500, 210) = 168, and
        // so fills 336 of the 420 in height.
        figure.Scale = FigureShare * Math.Min(FigureWidth / all.Size.X, FigureHeight / all.Size.Y);
    }
}
