using Vornak.Player;
using Vornak.World;

namespace Vornak.Online;

// Only the host presses buttons and opens locks. One that works once in play can be used again in a lobby, after a while.
public sealed partial class WorldEnvironmentReplication
{
    /// <summary>How far away from a button a player may be on the host's screen.</summary>
    const float ButtonReach = 5;

    /// <summary>Seconds until a button can be pressed again; the first for those that work once.</summary>
    const double OnceCooldown = 1, ButtonCooldown = 0.15;

    /// <summary>In the record of a level's button.</summary>
    const int PermanentMode = 2;

    sealed class WorldButton(ulong id, ButtonScript button)
    {
        public ulong Id => id;
        public ButtonScript Button => button;

        /// <summary>In this session: counted by the host, told to clients.</summary>
        public uint Activations;
        public double NextActivation;

        public bool IsUsed => button.activateOnce && Activations > 0;
    }

    sealed record WorldLock(ulong Id, QDoorOpen Opener);

    readonly WorldRegistry<ButtonScript, WorldButton> buttons = new(static (id, button) => new(id, button));
    readonly WorldRegistry<QDoorOpen, WorldLock> locks = new(static (id, opener) => new(id, opener));

    /// <summary>The player has pressed one and would not be offered it any more.</summary>
    bool offersAgain;

    static WorldEnvironmentReplication Environment => WorldReplication.Instance!.environment;

    static void AttachButtons()
    {
        TriggerHooks.ButtonMode.Wrap(setMode => (button, mode) =>
        {
            setMode(button, mode);
            if (mode == PermanentMode) button.Owner.Add<PermanentOneTimeButton>();
        });
        TriggerHooks.ButtonPressed.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (!MultiplayerSession.IsInLobby || Environment.buttons.Find(call.Button) is not { } known) return true;
            Environment.offersAgain = true;
            if (WorldReplication.IsClient) Ask(new(InteractionType.ButtonActivate, known.Id));
            else if (!known.IsUsed || Time.UnscaledNow >= known.NextActivation) Press(known);
            return false;
        });
        DoorHooks.OpenerFrame.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            if (!WorldReplication.IsClient) return true;
            if (QDoorOpen.IsKeyTurned && NetworkAvatarManager.LocalBody is { isAlive: true } body && call.Opener.IsInReach(body) && Environment.locks.Find(call.Opener) is { } known)
                Ask(new(InteractionType.DoorActivate, known.Id));
            return false;
        });
    }

    static void Ask(WorldInteractionPacket packet) => MultiplayerSession.Send(packet, MultiplayerSession.HostPeerId);

    void FillButtons()
    {
        buttons.Fill(world, Find.All<ButtonScript>(includeInactive: true));
        locks.Fill(world, Find.All<QDoorOpen>(includeInactive: true));
    }

    /// <summary>Whoever plays alone has used them up.</summary>
    void RestoreButtons()
    {
        foreach (WorldButton known in buttons.All)
        {
            if (known.Button != null && known.IsUsed) UseUp(known.Button);
            (known.Activations, known.NextActivation) = (0, 0);
        }
    }

    static void UseUp(ButtonScript button)
    {
        button.UseUp();
        PlayerScript.player?.buttons = null;
    }

    /// <summary>The button at that place.</summary>
    bool IsUsed(Vector2 place)
    {
        foreach (WorldButton known in buttons.All)
            if (known.IsUsed && known.Button != null && Vector2.DistanceSquared(known.Button.Transform.Position, place) < 0.01f) return true;
        return false;
    }

    // ---- On the host ----

    static void Press(WorldButton known)
    {
        known.NextActivation = Time.UnscaledNow + (known.Button.activateOnce ? OnceCooldown : ButtonCooldown);
        known.Activations++;
        known.Button.Act();
        if (known.Button.Get<PermanentOneTimeButton>() != null) UseUp(known.Button);
        else if (known.IsUsed) known.Button.ShowUsed();
    }

    internal void ApplyButtonActivation(ulong id, ushort peer)
    {
        if (buttons.Find(id) is not { } known || known.Button == null || Time.UnscaledNow < known.NextActivation) return;
        if (WorldReplication.Asking(peer) is { } body && Vector2.Distance(body.Transform.Position, known.Button.Transform.Position) <= ButtonReach) Press(known);
    }

    internal void ApplyDoorActivation(ulong id, ushort peer)
    {
        if (locks.Find(id)?.Opener is { IsRemoved: false } opener && WorldReplication.Asking(peer) is { } body && opener.IsInReach(body)) opener.Open();
    }

    /// <summary>Among the buttons are told locks, which are there or not, zones that somebody has set off, and timers that run or not.</summary>
    EnvironmentButtonState[] CaptureButtons() =>
    [
        .. buttons.All.Select(static known => new EnvironmentButtonState(known.Id, known.Button != null, known.Activations)),
        .. locks.All.Select(static known => new EnvironmentButtonState(known.Id, known.Opener != null, 0)),
        .. zones.All.Where(static known => known.WasActivated).Select(static known => new EnvironmentButtonState(known.Id, false, 1)),
        .. timers.All.Select(static known => new EnvironmentButtonState(known.Id, known.Runs, 0))
    ];

    // ---- On a client ----

    void ApplyButtonState(in EnvironmentButtonState state)
    {
        if (locks.Find(state.Id) is { } known && known.Opener != null && !state.Active) known.Opener.PutAway();
        zones.Find(state.Id)?.WasActivated = true;
        if (timers.Find(state.Id) is { } timer) ApplyTimer(timer.Timer, state.Active);
        if (buttons.Find(state.Id) is not { } pressed || pressed.Button == null) return;
        if (IsKnown && state.Activations > pressed.Activations) pressed.Button.Click();
        pressed.Activations = state.Activations;
        if (!state.Active) UseUp(pressed.Button);
        else if (pressed.IsUsed) pressed.Button.ShowUsed();
    }
}
