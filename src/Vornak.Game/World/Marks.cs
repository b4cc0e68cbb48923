namespace Vornak.World;

/// <summary>
/// What fights leave on a thing: stains, holes, wounds. They stay, but in one spot a few hide all below them: there the
/// oldest one becomes the newest, so that a long fight costs no more than a short one.
/// </summary>
public sealed class Marks : Component
{
    const int MostInSpot = 6;

    /// <summary>On all bodies together: by then the oldest are on somebody who fell long ago.</summary>
    internal const int MostWounds = 400;

    /// <summary>Name of a bullet's hole in a limb, below which it hangs.</summary>
    public const string WoundName = "gunshotwound";

    readonly Dictionary<(string Name, float X, float Y), Queue<SpriteRenderer>> spots = [];
    readonly Queue<SpriteRenderer> wounds = [];

    public static Marks On(SceneObject thing) => thing.Get<Marks>() ?? thing.Add<Marks>();

    /// <summary>A picture there in the world, which the caller still has to choose.</summary>
    /// <param name="spot">Width of what a few such pictures cover.</param>
    public SpriteRenderer Leave(string name, Vector2 place, float angle, Vector2 scale, float spot)
    {
        Vector2 within = Transform.PointToLocal(place) / spot;
        (string, float, float) key = (name, MathF.Floor(within.X), MathF.Floor(within.Y));
        if (!spots.TryGetValue(key, out Queue<SpriteRenderer>? marks)) spots[key] = marks = new(MostInSpot);
        return Put(marks, MostInSpot, name, Transform, place, angle, scale);
    }

    /// <summary>The same in a limb.</summary>
    public static SpriteRenderer Wound(Transform limb) =>
        Put(On(ResourceManager.main.Owner).wounds, MostWounds, WoundName, limb, limb.Position, limb.Angle, Vector2.One);

    public static IEnumerable<SpriteRenderer> WoundsIn(Transform limb)
    {
        for (int i = 0; i < limb.ChildCount; i++)
            if (limb.Child(i).Owner is { Name: WoundName } wound) yield return wound.Get<SpriteRenderer>()!;
    }

    static SpriteRenderer Put(Queue<SpriteRenderer> marks, int most, string name, Transform thing, Vector2 place, float angle, Vector2 scale)
    {
        SpriteRenderer? mark = marks.Count == most ? marks.Dequeue() : null;
        if (mark == null)
        {
            mark = EngineCalls.NewObject.Call(name, typeof(SpriteRenderer)).Get<SpriteRenderer>()!;
            mark.Material = ResourceManager.main.baseSpriteMaterial;
        }
        marks.Enqueue(mark);
        mark.Transform.SetParent(null);
        mark.Transform.SetPose(place, angle);
        mark.Transform.LocalScale = scale;
        mark.Transform.SetParent(thing);
        return mark;
    }
}
