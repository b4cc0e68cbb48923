using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;

namespace Vornak.Online;

// How rockets and grenades of others fly here. Nobody tells their way: it follows from how they were sent off.
public sealed partial class NetworkAvatarReplication
{
    /// <summary>Seconds after which they are gone, whatever became of them.</summary>
    const float RocketFlight = 2, GrenadeFlight = 5;

    /// <summary>Seconds that the trail needs to fade.</summary>
    const float TrailTime = 0.5f;

    IEnumerator<Wait> MoveRemoteProjectile(SceneObject visual, float speed, float speedIncrease, bool isOwn)
    {
        Transform place = visual.Transform;
        Vector2 end = FindCollision(place.Position, place.Position + place.Right * TracerLength, isOwn) ?? place.Position + place.Right * TracerLength;
        for (float left = RocketFlight; visual != null && left > 0; left -= Time.Delta)
        {
            float step = speed * Time.Delta;
            if (Vector2.Distance(place.Position, end) <= step) break;
            place.Position += place.Right * step;
            speed += speedIncrease * Time.Delta;
            yield return Wait.Frame;
        }
        if (visual != null) LetFade(visual);
    }

    /// <summary>It lies where it has hit something, until it explodes.</summary>
    IEnumerator<Wait> MoveRemoteGrenade(SceneObject visual, Vector2 velocity, float gravityScale, bool isOwn)
    {
        Transform place = visual.Transform;
        for (float left = GrenadeFlight; visual != null && left > 0; left -= Time.Delta)
        {
            velocity += PhysicsWorld.Gravity * (gravityScale * Time.Delta);
            Vector2 next = place.Position + velocity * Time.Delta;
            Vector2? hit = FindCollision(place.Position, next, isOwn);
            place.Position = hit ?? next;
            if (velocity.LengthSquared() > 0.01f) place.Right = Maths.Normal(velocity);
            if (hit != null) velocity = Vector2.Zero;
            yield return Wait.Frame;
        }
        if (visual != null) LetFade(visual);
    }

    /// <summary>The smoke behind it stays for a moment, as at its player's.</summary>
    static void LetFade(SceneObject visual)
    {
        foreach (ParticleSystem trail in visual.GetAllInChildren<ParticleSystem>()) trail.Stop();
        foreach (SpriteRenderer picture in visual.GetAllInChildren<SpriteRenderer>()) picture.Active = false;
        visual.Remove(TrailTime);
    }

    Vector2? FindCollision(Vector2 from, Vector2 to, bool isOwn)
    {
        Vector2 way = to - from;
        if (way.Length() < 0.0001f) return null;
        PhysicsWorld.RaycastAll(from, way, way.Length(), Layers.All, onWay);
        foreach (RayHit hit in onWay)
            if (Stops(hit.Collider, isOwn)) return hit.Point;
        return null;
    }
}
