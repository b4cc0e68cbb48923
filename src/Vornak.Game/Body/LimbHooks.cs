namespace Vornak.Body;

public struct LimbCall
{
    public LimbScript Limb;
}

public struct LimbContactCall
{
    public LimbScript Limb;
    public Contact Contact;
}

public struct WallDropCall
{
    public LimbScript Limb;
    public Vector2 Direction;
}

public struct TailCall
{
    public CustJoint Tail;
}

public struct ScarfCall
{
    public ScarfPhysics Scarf;
}

public struct DismemberCall
{
    public DismemberManager Manager;
}

/// <summary>Where other layers step into the work of limbs, tails and scarves, and the calls they may replace.</summary>
public static class LimbHooks
{
    public static readonly Operation<LimbCall> Step = new(), Pose = new();
    public static readonly Operation<LimbContactCall> ContactBegan = new(), ContactLasts = new();
    public static readonly Operation<WallDropCall> WallDrop = new();
    public static readonly Operation<DismemberCall> DismemberFrame = new();
    public static readonly Operation<TailCall> TailStarted = new(), TailStep = new();
    public static readonly Operation<ScarfCall> ScarfStarted = new();

    /// <summary>Limbs hold their pose while the player looks at another window.</summary>
    public static readonly Replaceable<Func<bool>> MayPose = new(static () => GameWindow.HasFocus);

    /// <summary>Where a tail hangs from a limb.</summary>
    public static readonly Replaceable<Func<Transform, Vector2, Vector2>> TailAttachment = new(static (limb, point) => limb.PointToWorld(point));

    public static readonly Replaceable<Func<Transform, Vector2>> TailPosition = new(static root => root.Position);

    /// <summary>Mirrors the first segment of a tail with its body.</summary>
    public static readonly Replaceable<Action<Transform, Vector2>> SetTailScale = new(
        static (segment, scale) => segment.LocalScale = new(scale.X, scale.Y < 0 ? -1 : 1));
}
