namespace Vornak.Creatures;

/// <summary>Spits webs: the player's body while the trigger is held, others when they and whom they fight see each other.</summary>
public sealed class VelvetScript : Component
{
    const float Pause = 1.25f, SpittingTime = 0.3f, SplashTime = 10;

    /// <summary>From the middle of the head down to the mouth.</summary>
    const float MouthDepth = 0.2f;

    /// <summary>How far a spit makes the body duck.</summary>
    const float Recoil = 0.25f;

    /// <summary>Seconds until the next web.</summary>
    public float cooldown;

    /// <summary>The web.</summary>
    public Template spawnPrefab = null!;
    public BodyScript body = null!;
    public AIScript? ai;

    protected override void Created() => body = Get<BodyScript>()!;

    protected override void Started() => ai = body.Brain;

    protected override void Frame()
    {
        cooldown -= Time.Delta;
        if (!body.IsConsc()) return;
        bool isTold = body.isPlayer && !GameManager.main.paused && (QVInput.GetKey(Key.LeftControl) || PlayerScript.player is { HoldsTrigger: true });
        if (isTold || ai != null && ai.Active && ai.isFighting && ai.seesPlayer && ai.IsInView()) Shoot();
    }

    public void Shoot()
    {
        SpitCall call = new() { Spitter = this };
        CreatureHooks.Spit.Run(ref call, static (ref c) => c.Spitter.Spit());
    }

    void Spit()
    {
        if (cooldown >= 0) return;
        cooldown = Pause;
        Transform head = body.headTransform;
        Vector2 mouth = head.Position - MouthDepth * head.Up;
        Throw(mouth, Angles.Of(body.targetLookPos - head.Position));
        Get<FacialExpression>()!.specialSpriteTime = SpittingTime;
        body.crouchAmount += Recoil;
    }

    /// <summary>A web, with its splash and sound.</summary>
    public WebScript Throw(Vector2 from, float direction)
    {
        WebScript web = spawnPrefab.Create(from, direction).Get<WebScript>()!;
        (web.spitter, web.ignoreTeam) = (body, body.team);
        Sound.Play(Resources.Load<AudioClip>("Sounds/spit"), from, pitchShift: false, follow: body.headTransform, volume: 0.5f);
        Template.Named("Spawnables/WebSplashSpit").Create(from, direction).Remove(SplashTime);
        return web;
    }
}
