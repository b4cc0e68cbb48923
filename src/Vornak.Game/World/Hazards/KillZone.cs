namespace Vornak.World;

/// <summary>Nobody leaves it alive.</summary>
public sealed class KillZone : Component, IFromLevel
{
    const float Severed = 999999, Overkill = 999;

    /// <summary>The head comes off.</summary>
    public bool gibHead;

    /// <summary>Whether a body dies that lies there for a moment: of such a zone, of fire or of acid.</summary>
    public static bool IsDeadly(Collider place) =>
        place.Get<KillZone>() != null || place.Get<Incinerator>() != null || place.Get<WaterScript>() is { damagePerSecond: > 0 };

    public void TakeFrom(LevelPart part)
    {
        gibHead = part.id >= 1;
        Get<BoxCollider>()!.Size = part.size;
    }

    protected override void TriggerEntered(Collider other)
    {
        if ((other.Get<BodyScript>() ?? other.Get<LimbScript>()?.Bearer) is { } body) Kill(body);
    }

    /// <summary>A player who rides or is carried may have nothing that could enter.</summary>
    protected override void Step()
    {
        if (PlayerScript.player?.bodyScript is { isAlive: true } body && Get<BoxCollider>()!.Contains(body.Transform.Position)) Kill(body);
    }

    void Kill(BodyScript body)
    {
        body.Hurt(new(body.health + Overkill));
        if (gibHead && body.limbs[BodyScript.Head].Get<DismemberManager>() is { } neck) neck.currentDamage = Severed;
    }
}
