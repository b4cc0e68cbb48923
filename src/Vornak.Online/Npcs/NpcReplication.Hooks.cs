using Vornak.Engine.Platform;

namespace Vornak.Online;

// Where the game asks who is responsible for an NPC.
public sealed partial class NpcReplication
{
    /// <summary>Before the first scene.</summary>
    internal static void AttachHooks()
    {
        BodyHooks.Started.Attach(10, end: static (ref call, _, ref _) => Instance?.newBodies.Add(call.Body));
        LimbHooks.Pose.Attach(10, start: static (ref call, _, ref _) => IsEvaluatingAuthoritativePose || !IsHostNpc(call.Limb.body));
        LimbHooks.MayPose = static () => IsEvaluatingAuthoritativePose || GameWindow.HasFocus;
        GameHooks.SetAiActive = static (character, active) =>
        {
            // In company the camera of one player does not decide.
            if (character != null && character.Active != active && Instance is null or { role: Role.Alone }) character.Active = active;
        };
        GameHooks.IsOnscreen.Attach(10, end: static (ref call, _, ref _) => call.IsOnscreen |= IsHostNpc(call.Body));
    }
}
