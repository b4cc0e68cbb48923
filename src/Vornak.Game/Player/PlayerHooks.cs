namespace Vornak.Player;

public struct PlayerCall
{
    public PlayerScript Player;
}

public struct PointerInfoCall
{
    public PlayerScript Player;
    public BodyScript Body;
}

public struct LevitatorCall
{
    public LevitatorScript Levitator;
}

public struct BloodBarsCall
{
    public BloodBars Bars;
}

/// <summary>Where other layers step into what the player does and sees, and the calls they may replace.</summary>
public static class PlayerHooks
{
    public static readonly Operation<PlayerCall> Created = new(), Started = new(), Frame = new(), AmmoChanged = new(), Observify = new();

    /// <summary>The pointer rests on a body, and words about it show.</summary>
    public static readonly Operation<PointerInfoCall> BodyMouseOver = new();

    public static readonly Operation<LevitatorCall> Grab = new(), LevitatorStep = new();
    public static readonly Operation<BloodBarsCall> BloodBarsStep = new();

    public static readonly Replaceable<Func<Vector2>> Wheel = new(static () => Window.HaveKeys ? Vector2.Zero : Mouse.Wheel);

    /// <summary>May take out some of what lies on the way of a grab or a pull.</summary>
    public static readonly Replaceable<Action<List<RayHit>, LevitatorScript>> Filter = new(static (_, _) => { });

    /// <summary>0 to 1: how much the observer changes a thing. It is asked several times for each, by a number.</summary>
    public static readonly Replaceable<Func<RigidBody, int, float>> Disorder = new(static (_, _) => Chance.Value);

    /// <summary>Whether time is the player's own.</summary>
    public static readonly Replaceable<Func<bool>> MaySlowTime = new(static () => true);

    public static readonly Replaceable<Func<bool>> MayDebug = new(static () => true);
}
