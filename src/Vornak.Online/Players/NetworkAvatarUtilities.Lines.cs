/*
 * Turns a drawn line into a snapshot state and puts such a state back on another renderer, and
 * reads a scarf's two colours. Reading checks that there is something to show and limits the
 * points; applying checks that the numbers are finite before it uses them.
 */
using Vornak.Engine.Graphics;

namespace Vornak.Online;

// Lasers, beams, tongues and scarves.
public static partial class NetworkAvatarUtilities
{
    const int MostPoints = 16;

    public static PlayerSnapshotLineState CreateWeaponLaserState(LineRenderer? line)
    {
        if (line is not { IsActive: true, PointCount: > 0 } || line == null) return PlayerSnapshotLineState.Hidden;
        // A longer line is cut, not thinned: of 40 points the first 16 are kept.
        Vector3[] points = new Vector3[Math.Min(line.PointCount, MostPoints)];
        for (int i = 0; i < points.Length; i++) points[i] = new(line.Points[i], 0);
        // A gradient, where there is one, wins over the two plain colours; only its ends are kept.
        Color start = line.Gradient?.At(0) ?? line.StartColor, end = line.Gradient?.At(1) ?? line.EndColor;
        return new(true, line.InWorld, start, end, line.StartWidth, line.EndWidth, points);
    }

    /// <summary>A point that is no number hides the line.</summary>
    public static void ApplyLineState(LineRenderer line, PlayerSnapshotLineState state)
    {
        line.Owner.Active = line.Active = state.Visible && Array.TrueForAll(state.Points, static p => float.IsFinite(p.X) && float.IsFinite(p.Y));
        if (!line.Active) return;
        (line.InWorld, line.StartColor, line.EndColor) = (state.UsesWorldSpace, state.StartColor, state.EndColor);
        // A bad width doesn't hide the line, which then keeps the widths it had.
        if (float.IsFinite(state.StartWidth) && float.IsFinite(state.EndWidth)) (line.StartWidth, line.EndWidth) = (state.StartWidth, state.EndWidth);
        line.PointCount = state.Points.Length;
        for (int i = 0; i < state.Points.Length; i++) line.Points[i] = new(state.Points[i].X, state.Points[i].Y);
    }

    public static PlayerSnapshotScarfState CreateScarfState(BodyScript body) =>
        body.GetInChildren<ScarfPhysics>() is { } scarf ? new(true, scarf.pointRenderer.StartColor, scarf.pointRenderer.EndColor) : default;
}
