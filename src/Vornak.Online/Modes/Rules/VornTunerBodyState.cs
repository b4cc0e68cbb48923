namespace Vornak.Online;

/// <summary>
/// What a body is able to by itself, and what the host's tuner makes of it. Both change together with the tuner, at once, and the body has
/// its own back when the lobby is left. What players bear is up to the lobby's rules of health, which ask here.
/// </summary>
sealed class VornTunerBodyState : Component
{
    const int Health = 0, HealthRegen = 1, RunForce = 2, MaxSpeed = 3, JumpForce = 4, AimSpeed = 5, ReloadSpeed = 6, KickForce = 7, SwimSpeed = 8, OxygenUse = 9, Count = 10;

    readonly float[] original = new float[Count];

    /// <summary>Nothing where the body is as ever.</summary>
    readonly float?[] tuned = new float?[Count];

    BodyScript body = null!;
    string character = "";
    float baseMaxHealth, baseThreshold;
    int generation = -1;
    bool wasPlayer;

    protected override void Created()
    {
        body = Get<BodyScript>()!;
        character = Characters.TryFind(body.speciesName, out Character known) ? known.Prefab : "";
    }

    public float Value(int stat, float fallback) => tuned[stat] ?? fallback;

    protected override void Frame()
    {
        if (MultiplayerSession.IsActive)
        {
            Apply();
            return;
        }
        if (generation >= 0) Change();
        Remove();
    }

    public void Apply()
    {
        if (generation == VornTuner.Generation && wasPlayer == body.isPlayer) return;
        if (generation < 0)
        {
            (baseMaxHealth, baseThreshold) = (body.maxHealth, body.dyingStateTreshold);
            for (int stat = HealthRegen; stat < Count; stat++) original[stat] = Lasting(stat);
        }
        (generation, wasPlayer) = (VornTuner.Generation, body.isPlayer);
        Change();
    }

    void Change()
    {
        for (int stat = 0; stat < Count; stat++) tuned[stat] = VornTuner.Find(character, stat, wasPlayer);
        for (int stat = wasPlayer ? RunForce : HealthRegen; stat < Count; stat++) Field(stat) = Lasting(stat) = Value(stat, original[stat]);
        if (!wasPlayer) LobbyHealthRule.Bear(body, Value(Health, baseMaxHealth), baseMaxHealth, baseThreshold);
    }

    /// <summary>Some creatures set theirs anew in each frame, from what they had at first.</summary>
    ref float Lasting(int stat)
    {
        if (body.Get<SharkEnemy>() is { body: not null } shark)
            switch (stat)
            {
                case HealthRegen: return ref shark.origHealthRegen;
                case RunForce: return ref shark.origAccel;
                case AimSpeed: return ref shark.origAimspeed;
                case ReloadSpeed: return ref shark.origReloadspeed;
            }
        if (body.Get<IckeRageScript>() is { body: not null } brute)
            switch (stat)
            {
                case MaxSpeed: return ref brute.origSpeed;
                case AimSpeed: return ref brute.origAim;
                case ReloadSpeed: return ref brute.origReload;
            }
        if (stat == AimSpeed && body.Get<AvyScript>() is { body: not null } moth) return ref moth.origAimSpeed;
        return ref Field(stat);
    }

    ref float Field(int stat)
    {
        switch (stat)
        {
            case HealthRegen: return ref body.healthRegen;
            case RunForce: return ref body.runForce;
            case MaxSpeed: return ref body.maxSpeed;
            case JumpForce: return ref body.jumpForce;
            case AimSpeed: return ref body.aimSpeedMult;
            case ReloadSpeed: return ref body.reloadSpeedMult;
            case KickForce: return ref body.kickForce;
            case SwimSpeed: return ref body.swimSpeed;
            case OxygenUse: return ref body.oxygenUseMult;
            default: throw new ArgumentOutOfRangeException(nameof(stat));
        }
    }
}
