namespace Vornak.Online;

/// <summary>What players stand close together for must be readable all the same: their names, and the heads that lead to them.</summary>
sealed class FreePlaces
{
    /// <summary>Canvas units by which two have to part before one that gave way comes back: bodies are never quite still.</summary>
    const float Slack = 12;

    readonly List<Bounds> taken = [];

    public void Clear() => taken.Clear();

    /// <summary>The nearest free place above or below the wanted one, which is taken from now on.</summary>
    /// <param name="gaveWay">In the last frame; afterwards in this one.</param>
    public Vector2 Take(Vector2 wanted, Vector2 size, bool upwards, ref bool gaveWay)
    {
        Vector2 room = gaveWay ? size with { X = size.X + Slack } : size;
        gaveWay = false;
        for (int i = 0; i < taken.Count; i++)
        {
            if (!taken[i].Overlaps(Bounds.Around(wanted, room))) continue;
            wanted.Y = upwards ? taken[i].Max.Y + size.Y / 2 + 1 : taken[i].Min.Y - size.Y / 2 - 1;
            gaveWay = true;
            i = -1;
        }
        taken.Add(Bounds.Around(wanted, size));
        return wanted;
    }
}
