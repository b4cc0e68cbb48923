namespace Vornak.Weapons;

/// <summary>
/// The one explosion of the game. What it can see from its middle is pushed and hurt, near or far alike; solid ground
/// shelters what is behind it. What it leaves behind stands in the other part of this class.
/// </summary>
public static partial class ExplosionHandler
{
    /// <summary>Part of the damage that bodies feel which fire cannot hurt.</summary>
    const float FireproofShare = 0.2f;

    /// <summary>Seconds that a body trails smoke.</summary>
    const float SmokeTime = 5;

    static readonly int ground = Layers.Mask(Layers.Ground);
    static readonly List<RayHit> onWay = [];

    /// <summary>Those that set each other off just now, and what they have struck and not yet broken.</summary>
    static readonly List<ExplosionCall> chain = [];
    static readonly Queue<(CrateScript Crate, float Damage)> struck = [];

    /// <param name="explosionObj">What explodes, if anything is left of it: neither it nor its parts shelter anybody.</param>
    /// <param name="force">Speed that everything in sight is given.</param>
    /// <param name="fireAmount">Rays of fire.</param>
    public static void CreateExplosion(SceneObject? explosionObj, Vector2 pos, float range, float force, float damage, int fireAmount, AudioClip? sound)
    {
        ExplosionCall call = new()
        {
            Object = explosionObj,
            Position = pos,
            Range = range,
            Force = force,
            Damage = damage,
            FireAmount = fireAmount,
            Sound = sound,
        };
        ExplosionHooks.Explosion.Run(ref call, static (ref c) => Explode(c));
    }

    /// <summary>
    /// Barrels go off at once and strike others. These are not inside the first explosion but follow it, or a store of
    /// thousands would be too deep for the stack.
    /// </summary>
    static void Explode(in ExplosionCall blast)
    {
        HitEverythingInSight(blast);
        chain.Add(blast);
        if (chain.Count > 1) return;
        try
        {
            for (int i = 0; i < chain.Count; i++)
            {
                while (struck.TryDequeue(out (CrateScript Crate, float Damage) next)) next.Crate.Damage(next.Damage);
                LeaveTraces(chain[i]);
            }
        }
        finally
        {
            chain.Clear();
            struck.Clear();
        }
    }

    static void LeaveTraces(in ExplosionCall blast)
    {
        ThrowFire(blast);
        JoltPlayer(blast.Position);
        Sound.PlayBlast(blast.Sound, blast.Position);
        CrackWall(blast.Position, blast.Cracks);
        if (FloorBelow(blast.Position) is { } floor) CrackFloor(floor, blast.Cracks);
        Alert(blast.Position);
    }

    static void HitEverythingInSight(in ExplosionCall blast)
    {
        List<Collider> targets = [];
        List<BodyScript> hurt = [];
        PhysicsWorld.OverlapCircle(blast.Position, blast.Range, Layers.All, targets);
        ExplosionHooks.Filter.Call(targets);
        ExplosionHooks.FilterBlast.Call(targets);
        foreach (Collider target in targets)
        {
            if (target.Body is not { } pushed || !IsInSight(blast, target, pushed)) continue;
            Push(blast, target, pushed);
            if (pushed.Get<LimbScript>()?.Bearer is { } lying) HitLying(lying, blast, hurt);
            else if (pushed.Get<BodyScript>() is { } standing) HitStanding(standing, blast, hurt);
            else if (pushed.Get<CrateScript>() is { } crate) struck.Enqueue((crate, blast.Damage));
        }
    }

    static void Push(in ExplosionCall blast, Collider target, RigidBody pushed)
    {
        pushed.AddImpulse(Maths.Normal(target.Transform.Position - blast.Position) * blast.Force * pushed.Mass);
        pushed.AddAngularImpulse(Chance.Range(-blast.Force, blast.Force));
    }

    /// <summary>Does to one body what an explosion does, but for the harm.</summary>
    public static void Throw(BodyScript body, in ExplosionCall blast)
    {
        List<Collider> targets = [];
        PhysicsWorld.OverlapCircle(blast.Position, blast.Range, Layers.All, targets);
        bool isReached = false;
        foreach (Collider target in targets)
        {
            if (target.Body is not { } pushed || (pushed.Get<BodyScript>() ?? pushed.Get<LimbScript>()?.body) != body || !IsInSight(blast, target, pushed)) continue;
            Push(blast, target, pushed);
            isReached = true;
        }
        if (isReached && body.controlState == RagdollState.FullControl) body.EnterHalfControl();
    }

    static bool IsInSight(in ExplosionCall blast, Collider target, RigidBody body)
    {
        Vector2 way = target.Transform.Position - blast.Position;
        PhysicsWorld.RaycastAll(blast.Position, way, way.Length(), ground, onWay);
        foreach (RayHit hit in onWay)
        {
            if (blast.Object != null && hit.Object.Transform.IsInside(blast.Object.Transform) || hit.Object == body.Owner) continue;
            return false;
        }
        return true;
    }

    // ---- Bodies: hurt once, however many limbs are reached ----

    static void HitLying(BodyScript body, in ExplosionCall blast, List<BodyScript> hurt)
    {
        if (hurt.Contains(body)) return;
        hurt.Add(body);
        Hurt(body, blast.Damage);
        if (!body.fullHealthOnSwap) Tear(body, blast.Damage);
        Smoke(body);
    }

    static void HitStanding(BodyScript body, in ExplosionCall blast, List<BodyScript> hurt)
    {
        if (hurt.Contains(body)) return;
        hurt.Add(body);
        // Its limbs take over the push that its root has just been given.
        body.EnterHalfControl();
        Hurt(body, blast.Damage);
        foreach (LimbScript limb in body.limbs) limb.rb.AddAngularImpulse(Chance.Range(-blast.Force, blast.Force));
        Tear(body, blast.Damage);
        Smoke(body);
    }

    static void Hurt(BodyScript body, float damage)
    {
        body.ShowDamage(body.Transform.Position, damage);
        body.Hurt(new(body.fireImmune ? FireproofShare * damage : damage));
    }

    /// <summary>Which limbs come off is up to chance. A living player keeps them.</summary>
    static void Tear(BodyScript body, float damage)
    {
        if (body.isAlive && body.isPlayer) return;
        foreach (LimbScript limb in body.limbs)
            if (limb.passer?.relevantDismember is { } cut && cut != null) cut.currentDamage += damage * Chance.Range(-1f, 1);
    }

    static void Smoke(BodyScript body)
    {
        if (body.limbs.Count > BodyScript.Pelvis) Template.Named("Spawnables/SmokeBodyExplosion").Create(body.limbs[BodyScript.Pelvis].Transform).Remove(SmokeTime);
    }
}
