namespace Vornak.Weapons;

/// <summary>The one explosion of the game.</summary>
public static class ExplosionHandler
{
    /// <param name="explosionObj">What explodes, if anything is left of it: it shelters nobody.</param>
    /// <param name="force">Speed that everything in sight is given.</param>
    /// <param name="fireAmount">Rays of fire.</param>
    public static void CreateExplosion(SceneObject? explosionObj, Vector2 pos, float range, float force, float damage, int fireAmount, AudioClip? sound)
    {
        List<Collider> reached = [];
        PhysicsWorld.OverlapCircle(pos, range, Layers.All, reached);
        foreach (Collider collider in reached)
        {
            if (collider.Body is not { } body || !IsInSight(explosionObj, pos, collider)) continue;
            body.AddImpulse(Maths.Normal(collider.Transform.Position - pos) * force * body.Mass);
            body.Get<CrateScript>()?.Damage(damage);
        }
        Sound.Play(sound, pos);
    }

    static bool IsInSight(SceneObject? explosionObj, Vector2 pos, Collider collider)
    {
        List<RayHit> between = [];
        Vector2 way = collider.Transform.Position - pos;
        PhysicsWorld.RaycastAll(pos, way, way.Length(), Layers.Mask(Layers.Ground), between);
        return between.Count == 0 || between[0].Object == explosionObj || between[0].Object == collider.Body!.Owner;
    }
}
