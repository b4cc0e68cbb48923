/*
 * Builds the card of one level, a row in the browser's long list. RowsInView calls CreateCard
 * through the function that Show hands it when a row comes into view, and removes the card when it
 * leaves, so a card holds nothing that has to last. Catalogue levels get a cover, their author and
 * a line of traits; levels of the shelf get their description and three more buttons. Those
 * buttons lead to the plugin or to the dialogs that the constructor made.
 */
using System.Globalization;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;

namespace Vornak.Online;

// A level as it stands in the list: its picture, what is known of it, how well the player did, and what he can do with it.
sealed partial class CustomLevelBrowserUi
{
    /// <summary>
    /// RowsInView reckons with this height to find the rows in view: with the 7 units that Show
    /// puts between them, row 3 begins at 7 + 3 * 125 = 382.
    /// </summary>
    const float CardWidth = 508, CardHeight = 118;

    /// <summary>Where texts begin and end, and the rank stands. Levels of the shelf have more buttons.</summary>
    const float TextLeft = -242, TextRight = 128, RankAt = 160, LocalTextRight = 8, LocalRankAt = 38;

    static readonly Color shade = Color.Black.WithAlpha(0.62f), shelf = new(0.3f, 0.3f, 0.3f, 0.96f);

    /// <summary>Waits for its picture while it is in view.</summary>
    sealed class Cover : Component
    {
        public Image Image = null!;
        public LevelCovers Covers = null!;
        public string Level = "";

        protected override void Frame()
        {
            // Asks again in each frame until there is a picture; then the first test ends it.
            // White removes the tint of the type, which would colour the picture too.
            if (Image.Sprite == null && Covers.Of(Level) is { } picture) (Image.Sprite, Image.Color) = (picture, Color.White);
        }
    }

    Box CreateCard(CatalogEntry level, Transform list)
    {
        Image picture = Box.Make("Level", list).At(0, 0, CardWidth, CardHeight).Owner.Add<Image>();
        picture.Color = level.IsLocal ? shelf : ColorOf(level.Type);
        Transform card = picture.Transform;
        if (!level.IsLocal)
        {
            Cover cover = picture.Owner.Add<Cover>();
            (cover.Image, cover.Covers, cover.Level) = (picture, Covers, level.Name);
        }
        Image dark = Box.Make("Shade", card).Fill().Owner.Add<Image>();
        (dark.Color, dark.TakesHits) = (shade, false);

        // The x of a text is its middle: a catalogue card has 128 + 242 = 370 units around -57,
        // one of the shelf 250 around -117, which leaves room for its buttons.
        float width = (level.IsLocal ? LocalTextRight : TextRight) - TextLeft, x = TextLeft + width / 2;
        Marquee.Create(card, x, 36, width, 32, 18, bold: true).Text = level.Name.Length > 0 ? level.Name : "Untitled";
        Marquee.Create(card, x, 8, width, 24, 13, verbatim: !level.IsLocal || level.Info.Length > 0).Text = level.IsLocal ? Or(level.Info, "No description.") : $"BY {Or(level.Author, "Unknown")}";
        if (!level.IsLocal) AddLine(card, $"{Upper(level.Difficulty)}  |  {Upper(level.Length)}  |  {Upper(level.Type)}", x, -17, width);
        AddLine(card, $"{Or(level.Date, "Unknown date")}  |  {FormatSize(level.Code.Length)}", x, -40, width);
        if (CustomLevelProgress.RankOf(level.Hash) is var (letter, color))
            LobbyKit.CreateText(card, letter, level.IsLocal ? LocalRankAt : RankAt, 0, 50, 60, 40, bold: true, color: color);

        // The actions hold the entry and not its row number, which stands for another level once
        // the list is sorted or filtered anew.
        AddIcon(card, "play", 222, 0, 50, 50, "Play level, or suggest it to the host", () => Plugin.StartCatalogCustomLevel(level.Code, level.Name, level.IsLocal));
        if (!level.IsLocal) return picture.Box;
        AddIcon(card, "configure", 85, 0, 38, 50, "Open in the level editor", () => Plugin.OpenCustomLevelEditor(level.Code, level.Name));
        AddIcon(card, "edit", 127, 0, 38, 50, "Change name, description or code", () => editing.Open(level, level.Code));
        AddIcon(card, "delete", 169, 0, 38, 50, "Delete level", () => AskToDelete(level), LobbyKit.Delete);
        return picture.Box;
    }

    static void AddLine(Transform card, string text, float x, float y, float width)
    {
        Label line = LobbyKit.CreateText(card, text, x, y, width, 22, 12, HorizontalAlignment.Left, color: LobbyKit.Dim, tags: false);
        (line.Verbatim, line.Overflow) = (true, TextOverflow.Ellipsis);
    }

    static string Or(string text, string missing) => string.IsNullOrWhiteSpace(text) ? missing : text;
    static string Upper(string text) => Or(text, "?").ToUpperInvariant();

    /// <summary>
    /// The first match decides: "Parkour Elimination" gets the colour of elimination. An empty or
    /// unknown type gets the last one.
    /// </summary>
    static Color ColorOf(string type) => type.ToLowerInvariant() switch
    {
        var kind when kind.Contains("elimination", StringComparison.Ordinal) => new(0.36f, 0.12f, 0.12f, 0.96f),
        var kind when kind.Contains("parkour", StringComparison.Ordinal) => new(0.12f, 0.28f, 0.36f, 0.96f),
        var kind when kind.Contains("hybrid", StringComparison.Ordinal) => new(0.28f, 0.2f, 0.36f, 0.96f),
        _ => new(0.18f, 0.28f, 0.18f, 0.96f)
    };

    /// <summary>
    /// 1023 gives "1023 B" and 1536 gives "1.5 KiB", with a point whatever the culture.
    /// </summary>
    internal static string FormatSize(int bytes) => bytes < 1024 ? $"{bytes} B" : string.Create(CultureInfo.InvariantCulture, $"{bytes / 1024f:0.0} KiB");
}
