namespace Vornak.Tools.Sprites;

/// <summary>Drawings that online play carries within its own module, once more and small: each pixel is shown as one.</summary>
static class Embedded
{
    /// <summary>Pixels of one drawing unit.</summary>
    const double Icon = 0.5, Badge = 0.75, Whole = 1, Prop = 0.28, Screen = 0.3;

    /// <summary>Below the folder of online play.</summary>
    const string Interface = "Assets/UI/", Props = "CustomProps/Assets/";

    public static int Export(List<Drawing> drawings, string folder)
    {
        Dictionary<string, Drawing> named = drawings.ToDictionary(static drawing => drawing.Name);
        List<(string Drawing, string File, double Zoom)> wanted =
        [
            .. from icon in (string[])["close", "play", "paste", "search", "refresh", "list", "connect", "warning", "delete", "arrow", "edit", "configure"]
               select ($"hud/{icon}", Interface + icon, Icon),
            ("hud/lock", Interface + "editor-lock", Badge),
            ("hud/unlock", Interface + "editor-unlock", Badge),
            ("hud/nametag-preview", Interface + "orange-nametag-preview", Whole),
            ("hud/emoji", "Assets/emoji", Whole),
            .. from prop in named.Keys.Where(static name => name.StartsWith("world/editor/logic-", StringComparison.Ordinal)) select (prop, Props + Path.GetFileName(prop), Prop),
            .. from prop in (string[])["activate-on-start", "hub", "lamp-color-changer", "lamp-intensity-changer", "message", "npc-spawner", "restart-level", "rnd"]
               select ($"world/editor/{prop}", Props + prop, Prop),
            .. from prop in (string[])["arsenal", "ammo-box", "medical-station"] select ($"world/{prop}", Props + prop, Prop),
            ("hud/key-b", Props + "pickup-b", Prop),
            ("world/medical-station-screen", Props + "medical-station-screen", Screen)
        ];
        Parallel.ForEach(wanted, picture => Renderer.Export(named[picture.Drawing].Source, picture.Zoom, Path.Combine(folder, picture.File + ".png")));
        return wanted.Count;
    }
}
