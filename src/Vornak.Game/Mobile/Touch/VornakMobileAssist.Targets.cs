namespace Vornak.Mobile;

// Where the body looks, and what it kicks and uses.
public sealed partial class VornakMobileAssist
{
    /// <summary>World units from the body to the point that a stick aims at.</summary>
    public const float AimDistance = 16;

    /// <summary>Unscaled seconds for which the body keeps looking where it was made to, before it looks where it walks.</summary>
    const float AimTime = 0.5f;

    /// <summary>So near to the middle of the body the pointer gives no direction.</summary>
    const float OwnSize = 0.8f;

    const float KickReach = 3.15f, KickHeight = 2.1f;

    /// <summary>Somebody behind counts as so much farther away, and each unit higher or lower as so much more.</summary>
    const float BehindPenalty = 0.72f, HeightPenalty = 0.35f;

    /// <summary>Seconds that a target moves on before the foot is there.</summary>
    const float KickLead = 0.055f;

    /// <summary>World units within which things are aimed at, and within which one of them alone is used.</summary>
    const float AimReach = 1.6f, ButtonReach = 1.05f, WeaponReach = 1.35f;

    static readonly List<BodyScript> bodies = [];
    static readonly List<ButtonScript> buttons = [];
    static readonly List<DroppedWeapon> weapons = [];
    static double aimsUntil;

    // ---- Looking ----

    /// <summary>Then the pointer leads the thing, and looks at nothing else.</summary>
    static bool IsLifting => QVInput.IsVirtualKeyHeld(KeyBindings.Of("Levitate"));

    /// <summary>Looks where the body walks, unless something else was aimed at just now.</summary>
    public static void Face(int side)
    {
        if (Body is not { } body || Time.UnscaledNow < aimsUntil || IsLifting) return;
        // The body turns to the pointer by itself.
        if ((PlayerScript.PointerInWorld.X - body.Transform.Position.X) * side <= 0) PointAlong(body, new(side, 0), AimDistance);
    }

    /// <summary>Until a finger points somewhere, the pointer lies on the body itself.</summary>
    static void LookAhead(BodyScript body)
    {
        if (!IsLifting && Vector2.Distance(PlayerScript.PointerInWorld, body.Transform.Position) < OwnSize) PointAlong(body, new(body.isRight ? 1 : -1, 0), AimDistance);
    }

    /// <summary>The pointer goes so many world units from the body in that direction.</summary>
    public static void AimDirection(Vector2 direction, float distance)
    {
        if (PlayerScript.player?.bodyScript is not { } body) return;
        if (direction.LengthSquared() < 0.001f) direction = new(body.isRight ? 1 : -1, 0);
        PointAlong(body, direction, distance);
        aimsUntil = Time.UnscaledNow + AimTime;
    }

    /// <summary>Not beyond the edge of the picture: there the pointer would slide along it, away from the direction.</summary>
    static void PointAlong(BodyScript body, Vector2 direction, float distance)
    {
        if (Camera.Main is not { } camera) return;
        Vector2 from = camera.WorldToScreen(body.Transform.Position);
        Vector2 way = camera.WorldToScreen(body.Transform.Position + Maths.Normal(direction) * distance) - from;
        float share = Math.Min(ShareInside(from.X, way.X, GameWindow.Size.X), ShareInside(from.Y, way.Y, GameWindow.Size.Y));
        Vector2 at = from + way * share;
        QVInput.SetVirtualMousePosition(at.X, at.Y);
    }

    /// <summary>How much of a way stays between 0 and the limit.</summary>
    static float ShareInside(float from, float way, float limit) =>
        way == 0 ? 1 : Maths.Clamp01(((way > 0 ? limit : 0) - from) / way);

    static void AimAt(Vector2 place)
    {
        if (Camera.Main is not { } camera) return;
        Vector2 at = camera.WorldToScreen(place);
        QVInput.SetVirtualMousePosition(at.X, at.Y);
        aimsUntil = Time.UnscaledNow + AimTime;
    }

    // ---- Kicking ----

    /// <summary>Kicks, towards the nearest enemy in reach if there is one.</summary>
    public static void KickBestTarget()
    {
        if (Body is { } body && FindKickTarget(body) is { } target)
            AimAt(target.Transform.Position + target.rb.Velocity * KickLead);
        QVInput.PulseVirtualKey(KeyBindings.Of("Kick"), 2);
    }

    static BodyScript? FindKickTarget(BodyScript body)
    {
        bodies.Clear();
        Find.All(bodies);
        BodyScript? best = null;
        float least = float.PositiveInfinity;
        foreach (BodyScript other in bodies)
        {
            if (other == body || !other.isAlive || body.team.Length > 0 && other.team == body.team) continue;
            Vector2 way = other.Transform.Position - body.Transform.Position;
            if (way.Length() > KickReach || MathF.Abs(way.Y) > KickHeight) continue;
            bool isBehind = body.isRight ? way.X < -0.15f : way.X > 0.15f;
            float score = way.Length() + MathF.Abs(way.Y) * HeightPenalty + (isBehind ? BehindPenalty : 0);
            if (score < least) (best, least) = (other, score);
        }
        return best;
    }

    // ---- Using ----

    /// <summary>All that can be used, or, after a long press, only the nearest thing.</summary>
    public static void SmartUse(bool longPress)
    {
        if (longPress)
        {
            InteractNearestOnly();
            return;
        }
        AimAtNearestInteractable();
        InteractAllOnce();
    }

    static void AimAtNearestInteractable()
    {
        if (Body is not { } body) return;
        float least = AimReach;
        Component? nearest = Nearest(buttons, body, ref least);
        nearest = Nearest(weapons, body, ref least) ?? nearest;
        if (nearest != null) AimAt(nearest.Transform.Position);
    }

    static void InteractAllOnce()
    {
        PulseBound("Use", Key.E);
        PulseBound("PickUp", Key.V);
        PulseBound("EnterVehicle", Key.G);
    }

    /// <summary>The player's own key and the usual one. Mouse buttons would fire and lift.</summary>
    static void PulseBound(string binding, Key fallback)
    {
        Key key = (Key)Settings.GetInt(binding, (int)fallback);
        if (key is Key.Mouse0 or Key.Mouse1 or Key.None) key = fallback;
        QVInput.PulseVirtualKey(key, 2);
        if (key != fallback) QVInput.PulseVirtualKey(fallback, 2);
    }

    static void InteractNearestOnly()
    {
        if (Body is not { } body)
        {
            InteractAllOnce();
            return;
        }
        float least = WeaponReach;
        DroppedWeapon? weapon = body.Get<BodyWepPickup>()?.curDrop;
        if (weapon != null && Vector2.Distance(weapon.Transform.Position, body.Transform.Position) is var distance && distance < least) least = distance;
        else weapon = null;
        least = Math.Min(least, ButtonReach);
        if (Nearest(buttons, body, ref least) is { } button) Interact(button, "Use", Key.E);
        else if (weapon != null) Interact(weapon, "PickUp", Key.V);
        else InteractAllOnce();
    }

    static void Interact(Component thing, string binding, Key fallback)
    {
        AimAt(thing.Transform.Position);
        PulseBound(binding, fallback);
    }

    /// <summary>The nearest one that is nearer than the least distance so far.</summary>
    static T? Nearest<T>(List<T> things, BodyScript body, ref float least) where T : Component
    {
        things.Clear();
        Find.All(things);
        T? nearest = null;
        foreach (T thing in things)
        {
            float distance = Vector2.Distance(thing.Transform.Position, body.Transform.Position);
            if (distance < least) (nearest, least) = (thing, distance);
        }
        return nearest;
    }
}
