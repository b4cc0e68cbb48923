using Vornak.Npc;
using Vornak.Player;

namespace Vornak.Online;

// Where the game asks who is responsible for an NPC: how it thinks, is shown, speaks and dies.
public sealed partial class NpcReplication
{
    /// <summary>NPCs turn to the nearest player whom they see within so many units, or feel so close.</summary>
    const float Sight = 40, CloseDistance = 3.5f;

    /// <summary>The NPC that dies just now was killed by a client: only he sees more of it.</summary>
    static bool isKilledByOther;

    /// <summary>A line of the host's.</summary>
    static bool applyingRemoteSpeech;

    /// <summary>Before the first scene.</summary>
    internal static void AttachHooks()
    {
        BodyHooks.Started.Attach(HookPlace.Npcs, end: static (ref call, _, ref _) => Instance?.newBodies.Add(call.Body));
        LimbHooks.Pose.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) => IsEvaluatingAuthoritativePose || !IsHostNpc(call.Limb.body));
        LimbHooks.MayPose.Wrap(may => () => IsEvaluatingAuthoritativePose || may());
        GameHooks.SetAiActive.Wrap(set => (character, active) =>
        {
            if (character == null || WorldReplication.IsClient) return;
            // In a lobby not only the camera of one player decides.
            if (WorldReplication.IsShared) active = IsNearAnyPlayer(character);
            set(character, active);
        });
        GameHooks.IsOnscreen.Attach(HookPlace.Npcs, end: static (ref call, _, ref _) => call.IsOnscreen |= IsHostNpc(call.Body));
        NpcHooks.Step.Attach(HookPlace.Npcs, start: static (ref call, _, ref _) =>
        {
            if (Instance is { role: Role.Host } && call.Brain.timeUntilCheck < Time.Delta) ChooseTarget(call.Brain);
            return true;
        });
        // While players may hurt each other, the host's friends don't take sides. Whoever hides is a thing to everybody.
        NpcHooks.TeamsDiffer.Wrap(differ => (candidate, own) => differ(candidate, own) && !(candidate.isPlayer && own.team == BodyScript.PlayersTeam) && !PropHuntSystem.IsProp(candidate));
        WeaponHooks.Wound.Attach(HookPlace.NpcNews, end: static (ref call, _, ref _) => Instance?.hostNpcs.GetValueOrDefault(GetNpcId(call.Limb.body))?.HasNewHoles = true);
        AttachBlows();
        AttachDeaths();
        AttachSpeech();
    }

    /// <summary>Whoever woke as soon as the things below him would fall through them.</summary>
    static bool IsNearAnyPlayer(SceneObject character) => character.GetInChildren<BodyScript>(includeInactive: true) is not { isPlayer: false } body
        || LoadDistanceSystem.IsNearAnyPlayer(body.Transform.Position, LoadDistanceSystem.TickDistance - World.ObjectUnloader.StillBand);

    /// <summary>Before it looks around. Whoever fights another NPC goes on with that.</summary>
    static void ChooseTarget(AIScript brain)
    {
        if (brain.followPlayer || brain.targetBody is not { isPlayer: true }) return;
        BodyScript? nearest = null;
        float least = Sight;
        foreach (BodyScript player in NetworkAvatarManager.AllPlayers())
        {
            float distance = Vector2.Distance(brain.body.Transform.Position, player.Transform.Position);
            if (!player.isAlive || player.team == brain.body.team || PropHuntSystem.IsProp(player) || distance >= least || distance > CloseDistance && !brain.SeesHeadOf(player)) continue;
            (nearest, least) = (player, distance);
        }
        if (nearest != null || brain.targetBody.team == brain.body.team || PropHuntSystem.IsProp(brain.targetBody)) brain.targetBody = nearest;
    }

    static void AttachDeaths()
    {
        BodyHooks.Death.Attach(HookPlace.NpcNews,
            start: static (ref call, refused, ref _) =>
            {
                if (!refused && call.Body.isAlive && IsHostNpc(call.Body)) Die(call.Body);
                return true;
            },
            end: static (ref call, ran, ref _) =>
            {
                if (!ran || call.Body.isAlive || !IsHostNpc(call.Body) || !DamageRecord.Of(call.Body).BeginDeathAnnouncement()) return;
                MultiplayerSession.TellParts(0, new PlayerKillPacket(DamageRecord.Of(call.Body).SourcePeerId));
                NetworkAvatarManager.AnnounceDeath(call.Body);
            },
            finalizer: static (ref _, error, ref _) =>
            {
                isKilledByOther = false;
                return error;
            });
        CameraHooks.ScreenKill.Attach(HookPlace.Npcs, start: static (ref _, _, ref _) => !isKilledByOther);
    }

    static void Die(BodyScript npc)
    {
        npc.dropWeapon |= !npc.unarmed;
        ushort killer = DamageRecord.Of(npc).SourcePeerId;
        isKilledByOther = killer != 0 && killer != MultiplayerSession.LocalPeerId;
        if (isKilledByOther) MultiplayerSession.Send(new KillScreenEffectPacket(), killer);
    }

    // ---- Speech ----

    static void AttachSpeech() => NpcHooks.Say.Attach(HookPlace.Npcs,
        start: static (ref call, _, ref willShow) =>
        {
            willShow = call.Priority > call.Speaker.curPriority || call.Speaker.curShowTime < 0 ? call.Speaker : null;
            return Instance is not { role: Role.Client } || applyingRemoteSpeech;
        },
        end: static (ref call, ran, ref willShow) =>
        {
            if (ran && willShow != null && IsHostNpc(call.Speaker.body))
                MultiplayerSession.Send(new NpcSpeechPacket(GetNpcId(call.Speaker.body), call.Text, call.Priority, call.Time), 0);
        });

    void TakeSpeeches() => MultiplayerSession.TakeAll<NpcSpeechPacket>((_, line) =>
    {
        if (proxies.GetValueOrDefault(line.NpcId)?.Root is not { IsActive: true } speaker || speaker.GetInChildren<Chatter>() is not { text: not null } chatter) return;
        applyingRemoteSpeech = true;
        try { chatter.Say(line.Text, line.Priority, line.Duration); }
        finally { applyingRemoteSpeech = false; }
    });
}
