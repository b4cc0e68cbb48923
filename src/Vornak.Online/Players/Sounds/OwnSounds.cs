/*
 * Sends the other players word of sounds the local body makes, after or while they are made here.
 * Attach hangs handlers on the body, weapon, player and creature hooks. A start handler notes what
 * only holds before the hooked method runs, and an end handler sends a packet once it has run.
 * IsHeard decides whether a body's sound is passed on at all. Sounds of a kick take another path:
 * the kick hooks leave the body in kicking, and PlayPlayerActionSound reads it while the kick is
 * under way.
 */
using Vornak.Engine.Audio;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>Tells the others what the own body lets hear, when it has sounded here.</summary>
static class OwnSounds
{
    /// <summary>Seconds between two words on the hum of telekinesis.</summary>
    const double HumInterval = 0.1;

    /// <summary>
    /// Also the volume of the telekinesis hum while something is held.
    /// </summary>
    const float FootstepVolume = 0.6f;

    /// <summary>Whose kick is under way.</summary>
    static BodyScript? kicking;
    static double nextHum;

    public static void Attach()
    {
        // TellFootstep looks at the state of the body itself, so it needs no note from before the
        // step.
        BodyHooks.StepSound.Attach(HookPlace.Sounds, end: static (ref call, _, ref _) => TellFootstep(call.Body));
        // What keeps a body silent is known before it cries.
        BodyHooks.Grunt.Attach(HookPlace.Sounds, static (ref call, _, ref willCry) => Note(ref willCry, GameManager.main.whinesEnabled && call.Body.screamTime < 0 && call.Body.IsConsc()),
            static (ref call, ran, ref willCry) => TellCry(call.Body, ran && willCry != null, PlayerSoundIds.Pain, call.Body.painNoises));
        BodyHooks.Scream.Attach(HookPlace.Sounds, end: static (ref call, ran, ref _) => TellCry(call.Body, ran, PlayerSoundIds.Death, call.Body.deathNoises));
        // EndKick is the finalizer, so that kicking is also cleared when a kick ends in an
        // exception.
        BodyHooks.Kick.Attach(HookPlace.Sounds, static (ref call, _, ref _) => BeginKick(call.Body), finalizer: EndKick);
        BodyHooks.KickDelayed.Attach(HookPlace.Sounds, static (ref call, _, ref _) => BeginKick(call.Body), finalizer: EndKick);
        // The wrapped function is dropped, not called, so PlayPlayerActionSound has to play the
        // sound here itself.
        BodyHooks.ActionSound.Wrap(_ => PlayPlayerActionSound);
        WeaponHooks.AnimatedSound.Attach(HookPlace.Sounds, end: static (ref call, ran, ref _) =>
        {
            // OfAnimated gives null for a name that no animation event uses, and then nothing is
            // sent.
            if (ran && PlayerSoundIds.OfAnimated(call.Name) is { } id) Tell(call.Animated.body, id);
        });
        WeaponHooks.Eject.Attach(HookPlace.Sounds, static (ref call, _, ref _) =>
        {
            bool isMagazine = call.What == Ejected.Magazine;
            // A magazine counts only during a reload; whatever else is ejected is told without
            // that condition.
            if (IsHeard(call.Animated.body) && (!isMagazine || call.Animated.body.weapon.isReloading)) MultiplayerSession.Send(new ReloadEffectPacket(isMagazine), 0);
            return true;
        });
        WeaponHooks.DroppedPickup.Attach(HookPlace.Sounds, end: static (ref call, _, ref _) => Tell(call.Body, PlayerSoundIds.WeaponPickup));
        PlayerHooks.LevitatorStep.Attach(HookPlace.Sounds, end: static (ref call, _, ref _) => TellHum(call.Levitator));
        CreatureHooks.Spit.Attach(HookPlace.Sounds, static (ref call, _, ref willSpit) => Note(ref willSpit, call.Spitter.cooldown < 0),
            static (ref call, ran, ref willSpit) =>
            {
                // Webs are told for the own body and also for NPCs of the host.
                if (ran && willSpit != null && (IsHeard(call.Spitter.body) || NpcReplication.IsHostNpc(call.Spitter.body))) TellWeb();
            });
    }

    /// <summary>
    /// Hands a yes or no to the end handler as an object or null, which is why that one only
    /// compares with null. Returning true lets the hooked method run.
    /// </summary>
    static bool Note(ref object? handed, bool isSo)
    {
        handed = isSo ? true : null;
        return true;
    }

    static bool IsHeard(BodyScript? body) => body != null && body == NetworkAvatarManager.LocalBody && MultiplayerSession.IsConnected;

    static void Tell(BodyScript? body, uint id, float volume = 1, float pitch = 1)
    {
        if (IsHeard(body)) Tell(id, body!.Transform.Position, volume, pitch);
    }

    static void Tell(uint id, Vector2 place, float volume, float pitch) =>
        MultiplayerSession.Send(new PlayerSoundPacket(id, place, PlayerSoundPacket.Share(volume), PlayerSoundPacket.Share(pitch)), 0);

    static void TellFootstep(BodyScript body)
    {
        if (body.controlState == RagdollState.FullControl && !body.inVehicle && !PropHuntSystem.IsProp(body)) Tell(body, PlayerSoundIds.Footstep | (uint)body.currentSurface, FootstepVolume);
    }

    static void TellCry(BodyScript body, bool cried, uint kind, List<AudioClip> cries)
    {
        // The cry is drawn here by index, and the receiver looks it up in its own list for that
        // body. The third cry of pain is 0x1000_0000 | 2 = 0x1000_0002. An empty list is ruled out
        // first, as there would be nothing to point at.
        if (cried && cries.Count > 0 && IsHeard(body))
            Tell(kind | (uint)Random.Shared.Next(cries.Count), body.headTransform.Position, 1, body.voicePitch);
    }

    /// <summary>Again and again, so that no lost word leaves a hum behind.</summary>
    static void TellHum(LevitatorScript levitator)
    {
        if (Time.UnscaledNow < nextHum) return;
        nextHum = Time.UnscaledNow + HumInterval;
        // With nothing held, volume and pitch are both 0, and this is sent too: it is what
        // silences the hum for the others. With something held they are 0.6 and 1.
        float strength = levitator.currentlyLevitating != null ? 1 : 0;
        Tell(levitator.refBody, PlayerSoundIds.Telekinesis, FootstepVolume * strength, strength);
    }

    static void TellWeb()
    {
        // Indexing from the end needs at least one web to exist, so this is called only after a
        // spit that ran.
        Transform web = Find.All<WebScript>()[^1].Transform;
        MultiplayerSession.Send(new VelvetWebPacket(web.Position, web.Right), 0);
    }

    static bool BeginKick(BodyScript body)
    {
        kicking = body;
        return true;
    }

    static Exception? EndKick(ref BodyCall call, Exception? error, ref object? handed)
    {
        kicking = null;
        return error;
    }

    static float PlayPlayerActionSound(AudioClip? clip, Vector2 place, bool twoDimensional, bool pitchShift, Transform? follow, float volume, float pitch)
    {
        // Outside a kick kicking is null, IsHeard says no, and the sound is only played here.
        if (clip != null && IsHeard(kicking)) Tell(PlayerSoundIds.OfClip(clip.Name), place, volume, pitch);
        return Sound.Play(clip, place, twoDimensional, pitchShift, follow, volume, pitch);
    }
}
