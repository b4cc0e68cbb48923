namespace Vornak.Online;

static class Areas
{
    /// <summary>An area around this place, turned with it. Its border belongs to it.</summary>
    public static bool Covers(this Transform centre, Vector2 size, Vector2 point)
    {
        Vector2 away = Vector2.Abs(centre.PointToLocal(point));
        return away.X <= size.X / 2 && away.Y <= size.Y / 2;
    }
}
