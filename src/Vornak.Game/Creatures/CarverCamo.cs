namespace Vornak.Creatures;

/// <summary>Fades from sight: an NPC while it hunts, the player's body while it moves slowly. The hidden are noticed late.</summary>
public sealed class CarverCamo : Component
{
    /// <summary>Shares of the whole, per second.</summary>
    const float Fading = 0.25f, ShowingInMotion = 0.5f, Showing = 1;

    /// <summary>Faster than this the player's body can be seen.</summary>
    const float SlowPace = 6;

    /// <summary>Of the usual suspicion, for one that cannot be seen.</summary>
    const float LeastNoticed = 0.25f;

    public BodyScript body = null!;
    public AIScript? ai;

    /// <summary>0 to 1.</summary>
    public float visibility = 1;

    /// <summary>All that fades.</summary>
    public List<SpriteRenderer> limbs = [];
    public PointLight eyeLight = null!;
    public float origintensity;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        ai = body.Brain;
        origintensity = eyeLight.Intensity;
    }

    protected override void Frame()
    {
        CamoCall call = new() { Camo = this };
        CreatureHooks.CamoFrame.Run(ref call, static (ref c) => c.Camo.Blend());
    }

    void Blend()
    {
        visibility = Maths.Clamp01(visibility + Change() * Time.Delta);
        foreach (SpriteRenderer limb in limbs) limb.Color = limb.Color.WithAlpha(visibility);
        eyeLight.Intensity = visibility * origintensity;
        body.susnessMult = Math.Max(visibility, LeastNoticed);
    }

    float Change()
    {
        if (!body.isAlive) return Showing;
        if (ai != null) return ai.alerted ? -Fading : Showing;
        Vector2 velocity = body.rb.Velocity;
        return MathF.Abs(velocity.X) + MathF.Abs(velocity.Y) > SlowPace ? ShowingInMotion : -Fading;
    }
}
