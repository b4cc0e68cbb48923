/*
 * Three-way merging of what two sides have done to a level's objects and its light. Merge takes
 * the state both started from, one's own and the current one, and decides field by field through
 * Merging.Value. Confirm moves the starting state forward to what the host has accepted, and
 * EditorDraft.Rebase passes its result to Merge as the new basis. The conflict flags are only ever
 * raised here, so one flag can gather the outcome of many merges, and the caller sets its first
 * value.
 */
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>What a thing of the shared level is like. Never changed: another state is another one.</summary>
/// <param name="Size">Of tiled pictures.</param>
public sealed record EditorObject(Vector2 Position, float Rotation, string Path, int Id, int ActivId, string Team, Vector2 Size, Vector2 Force, Vector2 Scale)
{
    public LevelPart ToPart() => new(Position, Rotation, Path) { id = Id, activId = ActivId, team = Team, size = Size, force = Force };

    /// <summary>Field by field. Without a state it is deleted, and that can't be put together with another change of it.</summary>
    public static EditorObject? Merge(EditorObject? basis, EditorObject? own, EditorObject? current, ref bool conflict)
    {
        // Records compare by value, and null equals null. So an own side that changed nothing, or
        // made the same change, ends here, even when both have deleted the object.
        if (own == basis || own == current) return current;
        if (current == basis) return own;
        // Both sides differ from the basis and from each other, and one state is missing: a
        // deletion against a change, or two different objects under one new id. There are no
        // fields to compare, so the current state stays.
        if (basis == null || own == null || current == null)
        {
            conflict = true;
            return current;
        }
        // If own moves the object from (0, 0) to (5, 0) while current turns it from 0 to 90, the
        // result has both and no conflict. If both had moved it to different places, current's
        // position would stay and the flag be raised, while other fields still merge.
        return new(
            Merging.Value(basis.Position, own.Position, current.Position, ref conflict),
            Merging.Value(basis.Rotation, own.Rotation, current.Rotation, ref conflict),
            Merging.Value(basis.Path, own.Path, current.Path, ref conflict),
            Merging.Value(basis.Id, own.Id, current.Id, ref conflict),
            Merging.Value(basis.ActivId, own.ActivId, current.ActivId, ref conflict),
            Merging.Value(basis.Team, own.Team, current.Team, ref conflict),
            Merging.Value(basis.Size, own.Size, current.Size, ref conflict),
            Merging.Value(basis.Force, own.Force, current.Force, ref conflict),
            Merging.Value(basis.Scale, own.Scale, current.Scale, ref conflict));
    }

    /// <summary>Where the host has taken over what was sent, later changes count from there.</summary>
    public static EditorObject? Confirm(EditorObject? basis, EditorObject? sent, EditorObject? current)
    {
        // Also covers a deletion that was accepted: both are null, and null becomes the new basis.
        if (sent == current) return sent;
        if (basis == null || sent == null || current == null) return basis;
        // Say an Id was 1, 2 was sent and accepted, and the player has since chosen 3. The basis
        // becomes 2, equal to current, so Merge keeps 3; with the old basis of 1 it would see two
        // rival changes.
        return new(
            Merging.Confirmed(basis.Position, sent.Position, current.Position),
            Merging.Confirmed(basis.Rotation, sent.Rotation, current.Rotation),
            Merging.Confirmed(basis.Path, sent.Path, current.Path),
            Merging.Confirmed(basis.Id, sent.Id, current.Id),
            Merging.Confirmed(basis.ActivId, sent.ActivId, current.ActivId),
            Merging.Confirmed(basis.Team, sent.Team, current.Team),
            Merging.Confirmed(basis.Size, sent.Size, current.Size),
            Merging.Confirmed(basis.Force, sent.Force, current.Force),
            Merging.Confirmed(basis.Scale, sent.Scale, current.Scale));
    }
}

/// <summary>How a level is lit, and whether the far view lies behind it.</summary>
public readonly record struct EditorEnvironment(float LightIntensity, Engine.Graphics.Color LightColor, bool HasBackground)
{
    public static EditorEnvironment Of(Level level) => new(level.lightIntensity, level.lightColor, level.hasBackground);

    /// <summary>
    /// The light can't be deleted, so unlike an object it has no missing state and goes straight to
    /// its fields.
    /// </summary>
    public static EditorEnvironment Merge(EditorEnvironment basis, EditorEnvironment own, EditorEnvironment current, ref bool conflict) => new(
        Merging.Value(basis.LightIntensity, own.LightIntensity, current.LightIntensity, ref conflict),
        Merging.Value(basis.LightColor, own.LightColor, current.LightColor, ref conflict),
        Merging.Value(basis.HasBackground, own.HasBackground, current.HasBackground, ref conflict));

    public static EditorEnvironment Confirm(EditorEnvironment basis, EditorEnvironment sent, EditorEnvironment current) => new(
        Merging.Confirmed(basis.LightIntensity, sent.LightIntensity, current.LightIntensity),
        Merging.Confirmed(basis.LightColor, sent.LightColor, current.LightColor),
        Merging.Confirmed(basis.HasBackground, sent.HasBackground, current.HasBackground));
}

static class Merging
{
    /// <summary>Where both have changed a value, the host's stays.</summary>
    public static T Value<T>(T basis, T own, T current, ref bool conflict)
    {
        // The same comparison that records use for their fields, so a field and a whole object
        // agree on what counts as changed. It also copes with null.
        EqualityComparer<T> values = EqualityComparer<T>.Default;
        if (values.Equals(own, basis) || values.Equals(own, current)) return current;
        if (values.Equals(current, basis)) return own;
        conflict = true;
        return current;
    }

    /// <summary>
    /// A value that the host did not take over keeps its old basis, so that a later merge still
    /// sees the host's differing value as a change.
    /// </summary>
    public static T Confirmed<T>(T basis, T sent, T current) => EqualityComparer<T>.Default.Equals(sent, current) ? sent : basis;
}
