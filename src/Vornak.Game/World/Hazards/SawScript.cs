/*
 * Turns a blade and harms what it touches in two ways. A contact that begins goes through Hit to
 * DoHit, which strikes one limb, and cool then holds back the next strike. A contact that lasts
 * goes through Cut, which sends damage bit by bit and notes the place with ShowCut. Spin counts
 * the timers down and turns that note into sound and sparks. Frames and contacts run through
 * HazardHooks, where other layers can step in.
 */
namespace Vornak.World;

/// <summary>A spinning blade, or anything else that hurts whatever touches it. Its first child holds the sparks.</summary>
public sealed class SawScript : Component
{
    /// <summary>Seconds between two hits, and how long it goes on sounding like cutting.</summary>
    const float HitPause = 0.3f, CuttingTime = 0.1f;

    const float IdleVolume = 0.5f, ActiveVolume = 0.75f;

    public float damage, shockTime, knockBack;

    /// <summary>Degrees per second.</summary>
    public float rotSpeed;
    public AudioClip? hitSound;
    /// <summary>
    /// Seconds left until the next hit. Only a value below zero lets one through, so from its start
    /// at zero a frame has to pass first.
    /// </summary>
    public float cool;
    public bool dontDealLimbDamage;

    /// <summary>Hits draw blood.</summary>
    public bool doSplat = true;

    /// <summary>Shows on the blade from the first of them on.</summary>
    public SceneObject? blood;
    public bool doSawSound;
    public AudioClip? idleSound, activeSound;
    public AudioSource? s1, s2;
    public float sawingtime;
    public ParticleSystem? p;

    /// <summary>Where it last cut.</summary>
    public Vector2 lastPos;

    protected override void Started()
    {
        // Without the flag s1, s2 and p stay null. Spin checks the same flag before using them, so
        // it has to be set before this runs.
        if (!doSawSound) return;
        s1 = AddSource(idleSound, IdleVolume);
        s1.Play();
        s2 = AddSource(activeSound, 0);
        p = Transform.Child(0).Owner.Get<ParticleSystem>();
    }

    AudioSource AddSource(AudioClip? clip, float volume)
    {
        AudioSource source = Sound.AddLoop(Owner, clip);
        (source.Volume, source.MinDistance, source.MaxDistance, source.LinearRolloff) = (volume, 1, 11, true);
        return source;
    }

    protected override void Frame()
    {
        SawCall call = new() { Saw = this };
        HazardHooks.SawFrame.Run(ref call, static (ref c) => c.Saw.Spin());
    }

    void Spin()
    {
        Transform.Angle += rotSpeed * Time.Delta;
        cool -= Time.Delta;
        if (!doSawSound) return;
        sawingtime -= Time.Delta;
        bool isCutting = sawingtime > 0;
        if (isCutting && !s2!.IsPlaying) s2.Play();
        float change = 15 * Time.Delta;
        // In a frame of 0.02 seconds the change is 0.3, so a beginning cut takes the idle sound
        // from 0.5 to 0.35.
        s1!.Volume = Maths.Lerp(s1.Volume, isCutting ? 0 : IdleVolume, change);
        s2!.Volume = Maths.Lerp(s2.Volume, isCutting ? ActiveVolume : 0, change);
        if (isCutting) ThrowSparks();
        else if (p is { IsPlaying: true }) p.Stop();
    }

    /// <summary>From the cut, the way the teeth run.</summary>
    void ThrowSparks()
    {
        if (p == null) return;
        float outwards = Angles.Of(lastPos - Transform.Position);
        // The rim moves at a right angle to its radius: from a cut at 0 degrees sparks fly at 90
        // if rotSpeed is positive, at -90 if it is negative.
        p.Transform.SetPose(lastPos, outwards + (rotSpeed < 0 ? -90 : 90));
        if (!p.IsPlaying) p.Play();
    }

    protected override void ContactBegan(in Contact contact)
    {
        SawContactCall call = new() { Saw = this, Contact = contact };
        HazardHooks.SawBegan.Run(ref call, static (ref c) => c.Saw.Hit(c.Contact));
    }

    void Hit(in Contact contact)
    {
        if (cool >= 0) return;
        LimbScript? limb = contact.Other.Get<BodyScript>() is { } body ? body.GetClosestLimb(contact.Point) : contact.Other.Get<LimbScript>();
        if (limb == null) return;
        cool = HitPause;
        DoHit(limb);
    }

    /// <summary>
    /// It neither checks nor sets cool, so a caller other than Hit has to space the hits itself.
    /// </summary>
    public void DoHit(LimbScript limb)
    {
        if (limb.dismembered) return;
        BodyScript body = limb.body;
        body.KnockDown(body.shockTime + shockTime);
        Vector2 place = limb.Transform.Position, away = Maths.Normal(place - Transform.Position);
        limb.rb.AddImpulse(knockBack * away);
        if (doSplat) limb.DoWallDrop(away);
        body.Hurt(new(damage, damage));
        body.DropFur();
        ShowHit();
        // A damage of 40 adds 50 here. The flag spares only this count, not the body's health.
        if (!dontDealLimbDamage && limb.passer is { } passer) passer.relevantDismember.currentDamage += 1.25f * damage;
        body.ShowDamage(place, damage);
    }

    protected override void ContactLasts(in Contact contact)
    {
        SawContactCall call = new() { Saw = this, Contact = contact };
        HazardHooks.SawLasts.Run(ref call, static (ref c) => c.Saw.Cut(c.Contact));
    }

    void Cut(in Contact contact)
    {
        // Goes to whatever is touched, limb or not, in proportion to the time passed; cool does
        // not hold it back.
        contact.Other.Owner.Send("Damage", damage * Time.Delta);
        ShowCut(contact.Point);
    }

    void ShowHit()
    {
        if (doSplat) blood?.Active = true;
        Sound.Play(hitSound, Transform.Position);
    }

    /// <summary>
    /// Each call starts the 0.1 seconds anew, so the cutting look outlasts the final contact by
    /// that long.
    /// </summary>
    public void ShowCut(Vector2 point) => (sawingtime, lastPos) = (CuttingTime, point);

    /// <summary>It cuts somebody whom another device hurts.</summary>
    public void ShowCutting(Vector2 point)
    {
        ShowCut(point);
        if (cool >= 0) return;
        cool = HitPause;
        ShowHit();
    }
}
