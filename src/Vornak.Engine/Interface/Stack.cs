using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// Puts the elements right below its object one under the other, or side by side as a row. A text takes the room that its
/// letters need, another stack that of its content, everything else keeps its size. Hidden elements take none; one whose
/// anchors lie apart, such as a background, is left alone. All stacks are laid before each picture, so that what changed
/// meanwhile is never seen out of place.
/// </summary>
public sealed class Stack : Component
{
    static readonly List<Stack> shown = [];

    public bool Sideways { get; set; }

    /// <summary>Around the elements.</summary>
    public Edges Padding { get; set; }

    /// <summary>Between two elements.</summary>
    public float Spacing { get; set; }

    /// <summary>The elements are as wide as the stack; in a row, as high.</summary>
    public bool Stretches { get; set; }

    /// <summary>The box takes the size of its content, except where it stretches it or is stretched by the stack above.</summary>
    public bool Grows { get; set; } = true;

    /// <summary>Where elements stand that leave room, as shares from the lower left.</summary>
    public Vector2 Align { get; set; } = new(0, 1);

    public Box Box => field ??= Get<Box>() ?? Owner.Add<Box>();

    Stack? Above => Transform.Parent?.Owner.Get<Stack>();

    protected internal override void Enabled() => shown.Add(this);
    protected internal override void Disabled() => shown.Remove(this);

    internal static void LayAll()
    {
        foreach (Stack stack in shown)
            if (stack.Above == null) stack.Lay();
    }

    /// <summary>Now, for code that reads sizes in its next line.</summary>
    public void Lay()
    {
        Vector2 padding = new(Padding.Left + Padding.Right, Padding.Top + Padding.Bottom);
        Vector2 content = SizeElements(Box.Area.Size - padding);
        if (Grows) Grow(content + padding);
        PlaceElements(Box.Area.Size - padding, content);
    }

    /// <summary>Returns what they take up together.</summary>
    Vector2 SizeElements(Vector2 room)
    {
        Vector2 content = default;
        float gap = 0;
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            if (ElementAt(i) is not { } element) continue;
            if (Stretches) element.Size = Sideways ? element.Size with { Y = room.Y } : element.Size with { X = room.X };
            Fit(element);
            Vector2 size = element.Size;
            content = Sideways ? new(content.X + gap + size.X, Math.Max(content.Y, size.Y)) : new(Math.Max(content.X, size.X), content.Y + gap + size.Y);
            gap = Spacing;
        }
        return content;
    }

    Box? ElementAt(int child)
    {
        SceneObject owner = Transform.Child(child).Owner;
        return owner.Active && owner.Get<Box>() is { } box && box.AnchorMin == box.AnchorMax ? box : null;
    }

    void Fit(Box element)
    {
        if (element.Get<Stack>() is { } stack) stack.Lay();
        else if (element.Get<TextGraphic>() is { LeastFontSize: 0 } text)
        {
            Vector2 need = text.Wrap ? new(element.Size.X, text.HeightAt(element.Size.X)) : text.PreferredSize;
            element.Size = !Stretches ? need : Sideways ? element.Size with { X = need.X } : element.Size with { Y = need.Y };
        }
    }

    void Grow(Vector2 size)
    {
        Stack? above = Above;
        bool widthIsGiven = Stretches && !Sideways || above is { Stretches: true, Sideways: false };
        bool heightIsGiven = Stretches && Sideways || above is { Stretches: true, Sideways: true };
        Box.Size = new(widthIsGiven ? Box.Size.X : size.X, heightIsGiven ? Box.Size.Y : size.Y);
    }

    void PlaceElements(Vector2 room, Vector2 content)
    {
        Vector2 spare = room - content;
        Vector2 next = new(Padding.Left + (Sideways ? spare.X * Align.X : 0), -Padding.Top - (Sideways ? 0 : spare.Y * (1 - Align.Y)));
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            if (ElementAt(i) is not { } element) continue;
            Vector2 size = element.Size;
            Vector2 corner = Sideways ? next - new Vector2(0, (room.Y - size.Y) * (1 - Align.Y)) : next + new Vector2((room.X - size.X) * Align.X, 0);
            element.Anchor = new(0, 1);
            element.AnchoredPosition = corner + size * (element.Pivot - new Vector2(0, 1));
            next += Sideways ? new Vector2(size.X + Spacing, 0) : new Vector2(0, -size.Y - Spacing);
        }
    }
}
