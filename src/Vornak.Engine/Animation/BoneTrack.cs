using System.Numerics;

namespace Vornak.Engine.Animation;

/// <summary>Where a bone is at one moment of a clip. The way to the next key may be straight.</summary>
readonly record struct BoneKey(float Time, Vector3 Pose, bool IsStraight);

/// <summary>
/// The way of one bone through a clip: x, y and angle. A smooth curve runs through the keys; its direction at a key is
/// that from the key before to the key after. It starts and ends flat unless the clip loops.
/// </summary>
sealed class BoneTrack
{
    /// <summary>Starts of the pieces between keys; before the first and after the last the pose stands still.</summary>
    readonly float[] starts;
    readonly Piece[] pieces;

    /// <summary>Pose at s seconds after the start of the piece: ((Cubic × s + Square) × s + Slope) × s + Start.</summary>
    readonly record struct Piece(Vector3 Start, Vector3 Slope, Vector3 Square, Vector3 Cubic);

    /// <param name="loopLength">Length of a clip that goes on from its last key to its first one, or null.</param>
    public BoneTrack(BoneKey[] keys, float? loopLength)
    {
        int count = keys.Length;
        if (count == 0) throw new FormatException("A bone needs at least one key.");
        starts = [.. keys.Select(static k => k.Time)];
        for (int i = 1; i < count; i++)
            if (starts[i] <= starts[i - 1]) throw new FormatException($"The keys at {starts[i - 1]} and {starts[i]} are not in order.");
        pieces = new Piece[count];
        for (int i = 0; i < count; i++)
        {
            (float time, Vector3 pose) = Key(i + 1);
            (float start, Vector3 from, bool isStraight) = keys[i];
            float length = time - start;
            Vector3 way = pose - from;
            if (length <= 0) pieces[i] = new(from, default, default, default);
            else if (isStraight) pieces[i] = new(from, way / length, default, default);
            else
            {
                Vector3 first = Slope(i), last = Slope(i + 1);
                pieces[i] = new(from, first, (3 * way / length - 2 * first - last) / length, (first + last - 2 * way / length) / (length * length));
            }
        }

        Vector3 Slope(int i)
        {
            if (loopLength == null && (i <= 0 || i >= count - 1)) return Vector3.Zero;
            (float before, Vector3 poseBefore) = Key(i - 1);
            (float after, Vector3 poseAfter) = Key(i + 1);
            return (poseAfter - poseBefore) / (after - before);
        }

        (float, Vector3) Key(int i)
        {
            int pass = loopLength == null ? 0 : (int)MathF.Floor((float)i / count);
            BoneKey key = keys[Math.Clamp(i - pass * count, 0, count - 1)];
            return (key.Time + pass * (loopLength ?? 0), key.Pose);
        }
    }

    public Vector3 At(float time)
    {
        int i = 0;
        for (int beyond = starts.Length; beyond - i > 1;)
        {
            int middle = (i + beyond) / 2;
            if (starts[middle] <= time) i = middle;
            else beyond = middle;
        }
        ref readonly Piece piece = ref pieces[i];
        float s = MathF.Max(0, time - starts[i]);
        return ((piece.Cubic * s + piece.Square) * s + piece.Slope) * s + piece.Start;
    }
}
