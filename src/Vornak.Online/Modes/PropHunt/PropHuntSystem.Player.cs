using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Input;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

// The own player: what he may do in his part, and what the host tells him of it.
public sealed partial class PropHuntSystem
{
    const float StunTime = 5;
    const double RevealTime = 3, LongestCooldown = 3600;
    const float MostDamage = 999_999;

    /// <summary>When he may use them again.</summary>
    static double changeAt, stunAt, pushAt, locatorAt;

    /// <summary>Until then all see the props.</summary>
    static double locatorUntil;

    /// <summary>The host has not answered yet.</summary>
    static bool isChangePending;

    /// <summary>Seconds for which a hunter has held an ordinary thing, not paid for yet.</summary>
    static double gravityPenaltyTime;

    static void Play(BodyScript body)
    {
        // Whoever comes in the middle of a round waits for the next one.
        if (phase != PropHuntPhase.Waiting && body.isAlive && !alive.Contains(Own)) body.Death();
        if ((IsProp(Own) || IsHunter(Own)) && PlayerScript.player!.Get<PropHuntHud>() == null) PlayerScript.player.Owner.Add<PropHuntHud>();
        if (!body.isAlive || GameManager.main.paused) return;
        Equip(body);
        if (LocatorVisible && LocatorCooldown <= 0 && QVInput.GetKeyDown(Key.J))
        {
            locatorAt = Time.UnscaledNow + MultiplayerSession.PropHuntLocatorCooldown;
            Request(new(PropHuntAction.Locator));
        }
        if (!AbilitiesVisible || !IsProp(Own)) return;
        if (!isChangePending && ChangeCooldown <= 0 && QVInput.GetKeyDown(Key.J))
        {
            isChangePending = true;
            // The host's answer to himself comes at once.
            if (!Request(new(PropHuntAction.Change))) isChangePending = false;
        }
        if (QVInput.GetMouseButtonDown(0) && StunTarget() is var hunter and not 0)
        {
            stunAt = Time.UnscaledNow + MultiplayerSession.PropHuntStunCooldown;
            Request(new(PropHuntAction.Stun, hunter));
        }
    }

    public static ushort StunTarget() => StunTarget(out _);

    /// <summary>The hunter whom this prop would stun now; 0 for nobody. Fingers need not point at him.</summary>
    /// <param name="isTooFar">He points at one whom he does not reach.</param>
    public static ushort StunTarget(out bool isTooFar)
    {
        isTooFar = false;
        if (!AbilitiesVisible || !IsProp(Own) || StunCooldown > 0 || NetworkAvatarManager.LocalBody is not { isAlive: true } body) return 0;
        Vector2 pointer = PlayerScript.PointerInWorld;
        foreach (ushort hunter in hunters)
        {
            if (!alive.Contains(hunter) || NetworkAvatarManager.BodyOf(hunter) is not { isAlive: true } other) continue;
            if (!TouchScreen.IsUsed && !PlayerCarrySystem.PointerOverBody(other, pointer)) continue;
            isTooFar = Vector2.Distance(other.Transform.Position, body.Transform.Position) > PropHuntRound.StunReach;
            if (!isTooFar) return hunter;
        }
        return 0;
    }

    // ---- What hunters do to things ----

    /// <summary>He runs against a prop.</summary>
    internal static void Push(ushort prop, int direction)
    {
        if (Time.UnscaledNow < pushAt || !CanUseGravity(NetworkAvatarManager.LocalBody)) return;
        pushAt = Time.UnscaledNow + PropHuntRound.PushPause;
        Request(new(PropHuntAction.Push, prop, direction));
    }

    /// <param name="prop">0 when it was an ordinary thing.</param>
    internal static void TellOfShot(ushort prop, float distance) => Request(new(prop == 0 ? PropHuntAction.Miss : PropHuntAction.Hit, prop, distance));

    internal static void TellOfKick(RigidBody kicked)
    {
        if (IsOrdinaryThing(kicked) && CanUseGravity(NetworkAvatarManager.LocalBody)) Request(new(PropHuntAction.KickMiss));
    }

    /// <summary>Somebody could have been it.</summary>
    internal static bool IsOrdinaryThing(Component part) => part.GetInParents<CrateScript>() != null || part.GetInParents<SoundOnJointBreak>() != null;

    /// <summary>In each step of his telekinesis.</summary>
    internal static void PayForHolding(LevitatorScript levitator)
    {
        bool isOrdinary = levitator.currentlyLevitating is { } held && held != null && held.Get<PropHuntHitbox>() == null && held.GetInParents<BodyScript>() == null;
        if (!isOrdinary || !CanUseGravity(levitator.refBody) || !levitator.refBody.isAlive)
        {
            gravityPenaltyTime = 0;
            return;
        }
        gravityPenaltyTime += Time.StepLength;
        int due = (int)(gravityPenaltyTime / MultiplayerSession.PropHuntTelekinesisInterval);
        if (due == 0) return;
        gravityPenaltyTime -= due * MultiplayerSession.PropHuntTelekinesisInterval;
        Pay(levitator.refBody, due * MultiplayerSession.PropHuntTelekinesisPenalty);
    }

    static void Pay(BodyScript body, float percent) => body.Hurt(new(body.maxHealth * percent / 100));

    // ---- What the host tells ----

    static void Feel(in PropHuntPacket effect)
    {
        bool isOwn = effect.Player == Own;
        switch (effect.Action)
        {
            case PropHuntAction.Located:
                locatorUntil = Time.UnscaledNow + RevealTime;
                if (isOwn) locatorAt = Time.UnscaledNow + MultiplayerSession.PropHuntLocatorCooldown;
                if (!HeadlessLobbyService.IsHeadlessServer) Sound.Play(EmbeddedAudioLoader.LocatorSound, default, twoDimensional: true, pitchShift: false);
                break;
            case PropHuntAction.ChangeResult:
                if (!isOwn || !isChangePending || effect.Value is not (>= 0 and <= (float)LongestCooldown)) break;
                (changeAt, isChangePending) = (Time.UnscaledNow + effect.Value, false);
                break;
            default:
                if (NetworkAvatarManager.BodyOf(effect.Player) is not { isAlive: true } body) break;
                if (effect.Action == PropHuntAction.Shock) Sound.Play(EmbeddedAudioLoader.StunSound, body.Transform.Position, pitchShift: false);
                if (isOwn) Feel(effect, body);
                break;
        }
    }

    static void Feel(in PropHuntPacket effect, BodyScript body)
    {
        switch (effect.Action)
        {
            case PropHuntAction.Damage when effect.Value is > 0 and <= MostDamage:
                ushort hunter = effect.Hunters.FirstOrDefault();
                // Whoever is hit tires as of any other shot, and may lie still for the next one.
                body.stamina -= NetworkAvatarManager.StaminaShare * effect.Value;
                NetworkAvatarManager.TakeBlow(body, new(effect.Value, false, true, hunter, MultiplayerSession.PlayerName(hunter), Magnum.name));
                break;
            case PropHuntAction.Penalty: Pay(body, MultiplayerSession.PropHuntShotPenalty); break;
            case PropHuntAction.Reward:
                healthCeiling = body.health = Math.Min(body.maxHealth, body.health + body.maxHealth * MultiplayerSession.PropHuntShotHealing / 100);
                break;
            case PropHuntAction.Shock: body.KnockDown(StunTime); break;
            case PropHuntAction.Push when effect.Value is 1 or -1: body.Get<PropHuntDisguise>()?.FeelPush((int)effect.Value); break;
        }
    }
}
