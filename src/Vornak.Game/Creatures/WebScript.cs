namespace Vornak.Creatures;

/// <summary>A web in flight. It sticks to the first solid thing or enemy on its way, and slows whoever it hits.</summary>
public sealed class WebScript : Component
{
    const float LongestFlight = 5;

    /// <summary>Share of the world's gravity that pulls at a thread.</summary>
    const float Weight = 0.1f;

    /// <summary>Degrees per second that it dives.</summary>
    const float Dive = 10;

    /// <summary>How far ahead it feels its way.</summary>
    const float Reach = 1;

    const float Push = 10, Damage = 3, SlowTime = 2;

    /// <summary>Seconds that the splash stays, and the web on a body.</summary>
    const float SplashTime = 10, TimeOnBody = 20;

    static readonly List<RayHit> ahead = [];

    /// <summary>It flies through these.</summary>
    public string ignoreTeam = "";

    /// <summary>Whose web it is, for whoever wants to know who did the harm.</summary>
    public BodyScript? spitter;

    /// <summary>The copy of another web, which does the harm. This one only slows whom it catches.</summary>
    public bool isHarmless;

    /// <summary>What it looks like where it sticks.</summary>
    public Sprite? groundSprite, bodySprite;
    public float speed = 100;

    /// <summary>Upwards, so below 0 in flight.</summary>
    public float downVel;
    public float timeFlying;

    protected override void Frame()
    {
        timeFlying += Time.Delta;
        if (timeFlying > LongestFlight)
        {
            Owner.Remove();
            return;
        }
        Vector2 start = Transform.Position;
        Fly();
        // With the way it has just made, or it would jump over whoever stands close.
        Vector2 end = Transform.Position + Reach * Transform.Right;
        PhysicsWorld.RaycastAll(start, end - start, Vector2.Distance(start, end), Layers.All, ahead);
        foreach (RayHit hit in ahead)
            if (TryStick(hit)) return;
    }

    void Fly()
    {
        Vector2 right = Transform.Right;
        downVel += Time.Delta * PhysicsWorld.Gravity.Y * Weight;
        Vector2 velocity = right * speed + new Vector2(0, downVel);
        Transform.SetPose(Transform.Position + velocity * Time.Delta, Angles.Of(velocity) - Dive * Time.Delta);
    }

    bool TryStick(in RayHit hit)
    {
        LimbScript? limb = hit.Object.Get<LimbScript>();
        BodyScript? body = limb?.Bearer ?? hit.Object.Get<BodyScript>();
        bool catches = body != null && body.team != ignoreTeam;
        if (!catches && (hit.Object.Layer != Layers.Ground || hit.Collider.IsTrigger)) return false;
        Splash(hit);
        if (catches) Wrap(limb ?? body!.GetClosestLimb(hit.Point));
        else StickTo(hit);
        Sound.Play(Resources.Load<AudioClip>("Sounds/webSplat"), Transform.Position);
        Remove();
        return true;
    }

    void Splash(in RayHit hit)
    {
        Template.Named("Spawnables/WebSplashHit").Create(hit.Point).Remove(SplashTime);
        if (!isHarmless) hit.Body?.AddImpulse(Push * Transform.Right);
    }

    void StickTo(in RayHit hit)
    {
        Transform.Up = hit.Normal;
        Transform.Position = hit.Point;
        Transform.SetParent(hit.Object.Transform);
        SpriteRenderer picture = Get<SpriteRenderer>()!;
        (picture.Sprite, picture.FlipX) = (groundSprite, Chance.Happens(0.5f));
    }

    void Wrap(LimbScript limb)
    {
        limb.body.temporarySlowdown += SlowTime;
        if (!isHarmless)
        {
            WebCall call = new() { Web = this, Caught = limb.body };
            CreatureHooks.WebHarm.Run(ref call, static (ref c) => c.Web.Hurt(c.Caught));
        }
        Transform.SetParent(limb.Transform, keepWorld: false);
        Transform.SetLocalPose(new(Chance.Range(-0.1f, 0.1f), Chance.Range(-0.1f, 0.1f)), Chance.Range(0f, 360));
        Transform.LocalScale = new(Chance.Range(0.7f, 1.3f), Chance.Range(0.7f, 1.3f));
        SpriteRenderer picture = Get<SpriteRenderer>()!, skin = limb.Get<SpriteRenderer>()!;
        picture.Sprite = bodySprite;
        (picture.FlipX, picture.FlipY) = (Chance.Happens(0.5f), Chance.Happens(0.5f));
        (picture.SortingLayer, picture.Order) = (skin.SortingLayer, skin.Order + 1);
        Owner.Remove(TimeOnBody);
    }

    void Hurt(BodyScript caught)
    {
        caught.Hurt(new(Damage));
        caught.ShowDamage(Transform.Position, Damage);
    }
}
