namespace Vornak.Engine.Interface;

/// <summary>Pressed and released over itself, it says so.</summary>
public sealed class Button : Control
{
    public Signal<Button> Clicked { get; set; } = new();

    protected internal override void PointerClicked(PointerEvent e)
    {
        if (Interactive && e.Pointer is PointerEvent.LeftButton or >= 0) Clicked.Raise(this, this);
    }
}
