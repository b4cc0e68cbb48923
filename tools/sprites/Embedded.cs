namespace Vornak.Tools.Sprites;

/// <summary>Drawings that online play carries within its own module, once more and small: each pixel is shown as one.</summary>
static class Embedded
{
    /// <summary>Pixels of one drawing unit.</summary>
    const double Icon = 0.5, Badge = 0.75, Whole = 1;

    /// <summary>Below the folder of online play.</summary>
    const string Interface = "Assets/UI/";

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
            ("hud/emoji", "Assets/emoji", Whole)
        ];
        Parallel.ForEach(wanted, picture => Renderer.Export(named[picture.Drawing].Source, picture.Zoom, Path.Combine(folder, picture.File + ".png")));
        return wanted.Count;
    }
}
