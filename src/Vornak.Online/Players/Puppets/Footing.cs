namespace Vornak.Online;

/// <summary>The place of what carries a player: all of him keeps its place on it. By default that is the world itself.</summary>
readonly record struct Footing(Vector2 Position, float Rotation)
{
    public Vector2 ToWorld(Vector2 place) => Position + Angles.Turn(place, Rotation);
    public Vector2 ToLocal(Vector2 place) => Angles.Turn(place - Position, -Rotation);
}
