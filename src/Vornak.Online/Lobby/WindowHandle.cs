/*
 * Moves Window by the pointer's movement divided by the window's world scale; Window must be
 * assigned before dragging.
 */
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>By it a window is dragged.</summary>
sealed class WindowHandle : PointerTarget
{
    public Box Window = null!;

    protected override void Dragged(PointerEvent e)
    {
        if (e.Pointer is PointerEvent.LeftButton or >= 0) Window.AnchoredPosition += e.Movement / Window.Transform.WorldScale;
    }
}
