namespace Vornak.Body;

/// <summary>Shows on the head how the body is, and blinks.</summary>
public sealed class FacialExpression : Component
{
    /// <summary>Seconds before the end of <see cref="blinkTime"/> at which the eyes begin to close, are shut and open again.</summary>
    const float Closing = 0.15f, Shut = 0.12f, Opening = 0.03f;

    /// <summary>Ringing ears with which eyes don't blink, and with which they close.</summary>
    const float Dazed = 0.2f, Stunned = 0.15f;

    /// <summary>Seconds after an enemy was seen.</summary>
    const float FightTime = 5;

    /// <summary>Seconds that the special picture stays. Spitting and eating set it.</summary>
    public float specialSpriteTime;
    public Sprite? normalFace, worriedFace, deadFace, halfClosedFace, sadFace, alertFace, fightFace, specialSprite;
    public BodyScript body = null!;
    public SpriteRenderer head = null!;
    public AIScript? ai;
    /// <summary>Seconds to the next blink.</summary>
    public float blinkTime = 2;
    /// <summary>Some die with their eyes half open.</summary>
    public bool dontCloseOnDeath;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        dontCloseOnDeath = Chance.Happens(0.1f);
    }

    protected override void Frame()
    {
        specialSpriteTime -= Time.Delta;
        if (body.deHeaded) return;
        blinkTime -= Time.Delta;
        if (blinkTime < 0) blinkTime = Chance.Range(1.5f, 5);
        if (specialSpriteTime > 0) head.Sprite = specialSprite;
        else if (!IsBlinking()) head.Sprite = Expression();
        else if (!body.isPlayer || Ringing <= Dazed) head.Sprite = blinkTime is >= Opening and < Shut ? deadFace : halfClosedFace;
    }

    static float Ringing => PlayerScript.player is { } player ? player.tinnitusAmount : 0;

    bool IsBlinking() => blinkTime < Closing && body.IsConsc() && body.health > body.dyingStateTreshold && body.oxygen > 15;

    /// <summary>The first that holds.</summary>
    Sprite? Expression()
    {
        bool hasBrain = ai != null;
        if (!body.IsConsc() || body.oxygen < 15 || !hasBrain && Ringing > Stunned) return dontCloseOnDeath ? halfClosedFace : deadFace;
        if (body.health < body.dyingStateTreshold || body.shockTime > 1.4f) return sadFace;
        if (body.controlState != RagdollState.FullControl && body.rb.Velocity.Length() > 5) return halfClosedFace;
        if (body.isInWater || body.temporarySlowdown > 0.1f || body.oxygen < 22) return halfClosedFace;
        if (body.weapon.isReloading || body.stamina < body.maxHealth / 2) return worriedFace;
        if (!hasBrain) return normalFace;
        return ai!.timeSinceLastSeen < FightTime ? fightFace : ai.alerted ? alertFace : normalFace;
    }
}
