/*
 * Keeps the nametag choices in the game's settings and adds the controls for them to the crosshair
 * page. Attach hooks the start of the settings binder, and AddRows then builds the rows by copying
 * controls that the page already has and giving each copy its own key. The properties read the
 * stored value on every call, so nametags and the sample follow a change the next time they are
 * shown.
 */
using Vornak.Engine.Interface;
using Vornak.Menu;

namespace Vornak.Online;

/// <summary>What the player wants to read above others. He chooses it in the game's settings, below the crosshair, where a sample shows it.</summary>
static class NametagSettings
{
    const string PingKey = "mpNametagPing", HealthKey = "mpNametagHealth", BackgroundKey = "mpNametagBackground", AmmoKey = "mpNametagAmmo",
        ScoreKey = "mpNametagKD", ScaleKey = "mpNametagScale";

    /// <summary>
    /// Limits for the slider and for reading alike: a stored 3 counts as 1.5.
    /// </summary>
    const float Smallest = 0.5f, Largest = 1.5f;
    const float FirstRow = -50, RowStep = 43;

    /// <summary>
    /// On until something else is stored, hence the explicit default of 1.
    /// </summary>
    public static bool Ping => Settings.GetInt(PingKey, 1) != 0;
    public static bool Health => IsOn(HealthKey);
    public static bool Background => IsOn(BackgroundKey);
    public static bool Ammo => IsOn(AmmoKey);
    public static bool KillDeath => IsOn(ScoreKey);

    /// <summary>How large the whole tag is.</summary>
    public static float Scale => Settings.GetFloat(ScaleKey, 1) is var scale && float.IsFinite(scale) ? Math.Clamp(scale, Smallest, Largest) : 1;

    static bool IsOn(string key) => Settings.GetInt(key) != 0;

    internal static void Attach() => MenuHooks.BinderStarted.Attach(HookPlace.Display, start: static (ref call, _, ref _) =>
    {
        AddRows(call.Binder.Transform.Find("CrosshairSettings")!);
        return true;
    });

    static void AddRows(Transform page)
    {
        // The controls take what is absent for off or nothing.
        if (!Settings.Has(PingKey)) Settings.SetInt(PingKey, 1);
        if (!Settings.Has(ScaleKey)) Settings.SetFloat(ScaleKey, 1);
        Label heading = CopyTo(page, "Category (3)", -5).Get<Label>()!;
        (heading.Text, heading.UpperCase) = ("Nametags", true);
        page.Owner.Add<Sample>();
        float height = FirstRow;
        foreach ((string caption, string key) in (ReadOnlySpan<(string, string)>)[("Ping", PingKey), ("Health", HealthKey), ("Background", BackgroundKey), ("Ammo", AmmoKey), ("K/D", ScoreKey)])
            AddRow(caption, "CrossToggle", key);
        Slider scale = AddRow("Scale", "SizeSlider", ScaleKey).Get<Slider>()!;
        (scale.WholeNumbers, scale.Least, scale.Most) = (false, Smallest, Largest);

        // Caption and control are placed at the same height before it moves down: the toggles
        // stand at -50, -93, -136, -179 and -222, the scale at -265.
        SceneObject AddRow(string caption, string control, string key)
        {
            CopyTo(page, "MainName (13)", height).Get<Label>()!.Text = caption;
            SceneObject made = CopyTo(page, control, height);
            // The copy would otherwise keep the key of the control it was made from and change
            // that setting.
            made.Get<StoredSetting>()!.key = key;
            height -= RowStep;
            return made;
        }
    }

    /// <summary>
    /// Only the height is changed, so a copy keeps its model's column. The name must exist on the
    /// page.
    /// </summary>
    internal static SceneObject CopyTo(Transform page, string name, float height)
    {
        Box copy = page.Find(name)!.Owner.Copy(page).Get<Box>()!;
        copy.AnchoredPosition = copy.AnchoredPosition with { Y = height };
        return copy.Owner;
    }

    /// <summary>Somebody whose tag says all that is chosen.</summary>
    sealed class Sample : Component
    {
        NametagVisual tag = null!;

        protected override void Created()
        {
            Image figure = Box.Make("NametagCharacterPreview", Transform).At(322, -150, 200, 150).Owner.Add<Image>();
            (figure.Sprite, figure.KeepAspect, figure.TakesHits) =
                (EmbeddedSpriteLoader.Load("VornakMultiplayer.Assets.UI.orange-nametag-preview.png", 100, 0.5f, 0.5f), true, false);
            tag = new(Transform);
            tag.Box.AnchoredPosition = new(322, -50);
        }

        /// <summary>
        /// Asked every frame, yet laid out again only when a choice alters the content. With all
        /// chosen it reads Kai [255 | 65% | 14/30 | 5/2], the 65% in the colour for shares from 0.5
        /// to below 0.75.
        /// </summary>
        protected override void Frame() => tag.Show(new("Kai")
        {
            Ping = Ping ? 255 : null,
            Health = Health ? NametagContent.HealthOf(0.65f) : null,
            Ammo = Ammo ? (14, 30) : null,
            Score = KillDeath ? (5, 2) : null
        });
    }
}
