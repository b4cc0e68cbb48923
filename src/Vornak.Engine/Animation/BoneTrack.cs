using System.Numerics;

namespace Vornak.Engine.Animation;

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
    public BoneTrack(float[] times, Vector3[] poses, bool[] straight, float? loopLength)
    {
        int count = times.Length;
        if (count == 0) throw new FormatException("A bone needs at least one key.");
        for (int i = 1; i < count; i++)
            if (times[i] <= times[i - 1]) throw new FormatException($"The keys at {times[i - 1]} and {times[i]} are not in order.");
        starts = times;
        pieces = new Piece[count];
        for (int i = 0; i < count; i++)
        {
            (float time, Vector3 pose) = Key(i + 1);
            float length = time - times[i];
            Vector3 way = pose - poses[i];
            if (length <= 0) pieces[i] = new(poses[i], default, default, default);
            else if (straight[i]) pieces[i] = new(poses[i], way / length, default, default);
            else
            {
                Vector3 from = Slope(i), to = Slope(i + 1);
                pieces[i] = new(poses[i], from, (3 * way / length - 2 * from - to) / length, (from + to - 2 * way / length) / (length * length));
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
            if (loopLength is not { } length) return (times[Math.Clamp(i, 0, count - 1)], poses[Math.Clamp(i, 0, count - 1)]);
            int pass = (int)MathF.Floor((float)i / count);
            return (times[i - pass * count] + pass * length, poses[i - pass * count]);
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
