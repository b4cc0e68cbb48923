/*
 * Turns the local player's keys into carry requests and shows him the matching prompt. Frame calls
 * PlayOwn after expired pairs are gone; it then either offers the end of his pair or looks for
 * somebody to pick up. On the host a request goes straight to Decide, on a client it is sent to
 * the host. The hooks read the shared list of pairs to limit weapon changes and turning, while
 * putAway keeps his weapon until no pair holds him.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Input;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Online;

// What the own player can do: pick somebody up, throw him, jump off.
public sealed partial class PlayerCarrySystem
{
    /// <summary>From the middle of a limb to the pointer.</summary>
    const float PointerReach = 0.38f;

    /// <summary>Degrees that the arms reach back, under whoever lies there.</summary>
    const float ArmsBack = 28;

    /// <summary>Seconds for which one goes down on the knees to pick somebody up.</summary>
    const float PickupTime = 0.25f;

    static Label? prompt;

    /// <summary>What the carrier had in his hands.</summary>
    static (BodyScript Body, int Slot)? putAway;

    static bool IsCarrying(BodyScript body) => pairs.Count > 0 && body == NetworkAvatarManager.LocalBody && PairOf(Own) is { } pair && pair.Carrier == Own;

    static bool IsCarried(BodyScript body) => pairs.Count > 0 && body == NetworkAvatarManager.LocalBody && PairOf(Own) is { } pair && pair.Carried == Own;

    /// <summary>
    /// At a speed of 4 this gives 6; Part later cuts it to FastestThrow. Without a body it is zero.
    /// </summary>
    static Vector2 OwnThrow => NetworkAvatarManager.LocalBody is { } body ? ThrowShare * body.rb.Velocity : default;

    internal static void AttachHooks()
    {
        // While this refuses, TakeWeaponBack could not restore anything, so the pair must leave
        // the list before that is called.
        BodyHooks.ChangeWeapon.Attach(HookPlace.Carrying, start: static (ref call, _, ref _) => !IsCarrying(call.Body));
        // Forced turns pass, because PlayerCarryPair turns the carried body that way when its pair
        // is already listed.
        BodyHooks.SwitchDir.Attach(HookPlace.Carrying, start: static (ref call, _, ref _) => call.Force || !IsCarried(call.Body));
        BodyHooks.Frame.Attach(HookPlace.Carrying, end: static (ref call, _, ref _) =>
        {
            if (IsCarrying(call.Body)) call.Body.Arms.Angle = call.Body.mainTorso.Transform.Angle - ArmsBack * call.Body.Facing;
        });
        Camera.WillDraw += static () =>
        {
            foreach (PlayerCarryPair pair in pairs) pair.Show();
        };
    }

    static void PlayOwn()
    {
        // Only the prompt goes here: a pair lasts through a pause, and the weapon stays put away.
        if (NetworkAvatarManager.LocalBody is not { } body || GameManager.main is { paused: true } || MissionManager.main is { finished: true }) Prompt("");
        else if (PairOf(Own) is { } pair)
        {
            bool carries = pair.Carrier == Own;
            if (carries) FreeHands(body);
            Prompt((carries, TouchScreen.IsUsed) switch
            {
                (true, false) => "Press C to stop carrying player",
                (true, true) => "Tap CARRY to stop carrying player",
                (false, false) => "Press SPACE to jump off",
                (false, true) => "Tap JUMP to jump off",
            });
            if (QVInput.GetKeyDown(carries ? Key.C : Key.Space)) AskForEnd(pair);
        }
        else
        {
            TakeWeaponBack(body);
            ushort near = FindNear(body);
            Prompt(near == 0 ? "" : TouchScreen.IsUsed ? "Tap CARRY to carry player" : "Press C to carry player");
            if (near != 0 && QVInput.GetKeyDown(Key.C)) PickUp(near);
        }
    }

    static void PickUp(ushort peer)
    {
        PlayerCarryPacket wish = new(true, Own, peer);
        if (MultiplayerSession.IsHosting) Decide(Own, wish);
        else
        {
            // Shown before the host agrees. His news extends the time, his refusal ends the pair,
            // and silence ends it after Patience.
            Begin(wish, Time.UnscaledNow + Patience);
            MultiplayerSession.Send(wish, MultiplayerSession.HostPeerId);
        }
    }

    static void AskForEnd(PlayerCarryPair pair)
    {
        // Without a velocity from the carried player, the host asks the carrier, whose Follow
        // comes back here and supplies it.
        PlayerCarryPacket wish = new(false, pair.Carrier, pair.Carried, pair.Carrier == Own ? OwnThrow : null);
        if (MultiplayerSession.IsHosting) Decide(Own, wish);
        else MultiplayerSession.Send(wish, MultiplayerSession.HostPeerId);
    }

    /// <summary>Whom the player points at and could pick up; 0 for nobody. Fingers need not point.</summary>
    static ushort FindNear(BodyScript body)
    {
        if (!body.CanMove() || PropHuntSystem.IsProp(Own)) return 0;
        Vector2 pointer = PlayerScript.PointerInWorld;
        // Takes the first match in the list, not the nearest. The host measures again with
        // LineAllowance, so 2.4 here may be up to 4.4 there.
        foreach (NetworkAvatarReplication other in NetworkAvatarManager.RemotePlayers)
            if (other.remoteBody is { isAlive: true, inVehicle: false } near && Vector2.Distance(near.Transform.Position, body.Transform.Position) <= Range
                && (TouchScreen.IsUsed || PointerOverBody(near, pointer))
                && PairOf(other.remotePeerId) == null && !PropHuntSystem.IsProp(other.remotePeerId)) return other.remotePeerId;
        return 0;
    }

    /// <summary>Or next to it: limbs are thin.</summary>
    public static bool PointerOverBody(BodyScript body, Vector2 point)
    {
        foreach (LimbScript limb in body.limbs)
            if (Vector2.Distance(limb.Transform.Position, point) <= PointerReach || limb.Get<Collider>()?.Contains(point) == true) return true;
        return body.coll.Contains(point);
    }

    // ---- His hands ----

    static void FreeHands(BodyScript body)
    {
        // Runs every frame of carrying, but notes the weapon once per body, before the hands are
        // emptied; later it would note -1.
        if (putAway?.Body != body)
        {
            putAway = (body, body.unarmed ? -1 : body.currentWeapon);
            body.forcedCrouchTime = Math.Max(body.forcedCrouchTime, PickupTime);
        }
        if (!body.unarmed) body.ChangeToUnarmed();
    }

    static void TakeWeaponBack(BodyScript body)
    {
        // A dead or replaced body gets nothing back, yet the note is cleared, so the next carry
        // starts afresh.
        if (putAway is { } weapon && weapon.Body == body && body.isAlive) body.ChangeWeapon(weapon.Slot);
        putAway = null;
    }

    static void Prompt(string text)
    {
        if (prompt == null || prompt.IsRemoved)
        {
            // With no display yet nothing is made; PlayOwn asks again next frame.
            if (text == "" || MultiplayerHud.Instance is not { } hud) return;
            // Above the buttons, where there are some.
            prompt = hud.Ui.CreateText(new(0.5f, 0), new(0, TouchScreen.IsUsed ? 290 : 190), new(600, 40), 22, HorizontalAlignment.Center);
        }
        if (prompt.Text != text) prompt.Text = text;
    }
}
