namespace Vornak.Body;

/// <summary>A hat that is worn for one month of the year, and falls off a head that is upside down for long.</summary>
public sealed class SantaHatScript : Component
{
    /// <summary>Physics steps upside down that it stays on.</summary>
    const int Grip = 15;

    /// <summary>Seconds that it lies about.</summary>
    const float LyingTime = 10;

    public RigidBody rb = null!;
    public int framesUpsideDown;
    /// <summary>1 to 12.</summary>
    public int month = 12;
    public bool fallOff;

    protected override void Created() => rb = Get<RigidBody>()!;

    protected override void Started() => WearInSeason();

    public void WearInSeason()
    {
        if (DateTime.Now.Month != month || Settings.GetInt("seasonalHats") != 1)
        {
            Owner.Remove();
            return;
        }
        Get<SpriteRenderer>()!.Active = true;
        if (Transform.ChildCount > 0) Transform.Child(0).Owner.Get<SpriteRenderer>()?.Active = true;
    }

    protected override void Step()
    {
        if (!fallOff) return;
        if (Transform.Up.Y >= -0.1f) framesUpsideDown = Math.Max(0, framesUpsideDown - 1);
        else if (++framesUpsideDown > Grip) Fall();
    }

    internal void Fall()
    {
        rb.Simulated = true;
        Get<Collider>()!.Active = true;
        Transform.Parent = null;
        Remove();
        Owner.Remove(LyingTime);
    }
}
