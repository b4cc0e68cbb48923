using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Tests;

/// <summary>Whether all that a window says can be read, at the size that the game's window has just now.</summary>
static class ShownTexts
{
    /// <summary>Texts that are cut off, covered by one another or outside.</summary>
    public static IEnumerable<string> FaultsIn(SceneObject window)
    {
        (Label Label, Bounds Place)[] seen = [.. window.GetAllInChildren<Label>().Where(static l => l.Text.Length > 0).Select(static l => (l, PlaceOf(l))).Where(static l => l.Item2.Size is { X: > 0, Y: > 0 })];
        foreach ((Label label, Bounds place) in seen)
        {
            if (place.Min.X < 0 || place.Min.Y < 0 || place.Max.X > GameWindow.Size.X || place.Max.Y > GameWindow.Size.Y) yield return label.Text + " leaves the window";
            if (label.Layout.Size.X > label.Box.Area.Size.X + 1 && label.GetInParents<InputField>() == null) yield return label.Text + " is wider than its place";
            foreach ((Label other, Bounds otherPlace) in seen)
                if (other.Sequence > label.Sequence && Overlap(place, otherPlace)) yield return $"{label.Text} lies on {other.Text}";
        }
    }

    static bool Overlap(Bounds a, Bounds b) => a.Min.X < b.Max.X && b.Min.X < a.Max.X && a.Min.Y < b.Max.Y && b.Min.Y < a.Max.Y;

    /// <summary>Of the letters themselves, in pixels, as far as the views around them show them.</summary>
    static Bounds PlaceOf(Label label)
    {
        TextLayout layout = label.Layout;
        Vector2 corner = new(label.Box.Area.Min.X, label.Box.Area.Max.Y), low = new(float.MaxValue), high = new(float.MinValue);
        foreach (Letter letter in layout.Letters)
        {
            low = Vector2.Min(low, corner + letter.Place);
            high = Vector2.Max(high, corner + letter.Place + new Vector2(letter.Advance, 0.75f * letter.Style.Size));
        }
        Bounds place = new(label.Transform.PointToWorld(low), label.Transform.PointToWorld(high));
        for (Transform? above = label.Transform.Parent; above != null; above = above.Parent)
            if (above.Owner.Get<Box>() is { Clips: true, Area: var view }) place = new(Vector2.Max(place.Min, above.PointToWorld(view.Min)), Vector2.Min(place.Max, above.PointToWorld(view.Max)));
        return place;
    }
}
