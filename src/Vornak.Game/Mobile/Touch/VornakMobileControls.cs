using Vornak.Engine.Interface;
using static Vornak.Mobile.TouchParts;

namespace Vornak.Mobile;

/// <summary>
/// The controls that make the game playable on a touch screen, and which of them show. They are built once and outlive all
/// scenes. The settings panel and the list of bodies stand in files beside this one.
/// </summary>
public sealed partial class VornakMobileControls : Component
{
    const int Order = 32000;

    const float StickSize = 300, StickRadius = 105, KnobSize = 108;

    /// <summary>Opacity of the base of a stick in use: what happens behind it can be seen.</summary>
    const float HeldStick = 0.22f;

    static readonly List<QDoorOpen> locks = [];

    Box safeArea = null!, gameplayPanel = null!;

    /// <summary>All that a living body is led with.</summary>
    Box bodyControls = null!;
    SceneObject menuSettingsButton = null!, focusButton = null!;
    bool wasAlive;

    protected override void Created()
    {
        safeArea = MakeCanvas("QV Mobile Canvas", Transform, Order);
        gameplayPanel = FullRect("Gameplay Controls", safeArea.Transform);
        bodyControls = FullRect("Body Controls", gameplayPanel.Transform);
        BuildSticks();
        BuildButtons();
        menuSettingsButton = CreateSettingsButton("SETTINGS", safeArea.Transform, new(-30, -116), new(178, 64), TopRight);
        BuildSettingsPanel();
        BuildSwapUi();
        // Whoever tries the controls without a touch screen presses them with the mouse.
        if (TouchScreen.IsUsed && !Device.IsMobile) Touches.Source ??= new MouseFinger();
        Show();
    }

    protected override void Frame()
    {
        if (TouchScreen.IsUsed || safeArea.Owner.IsActive) Show();
    }

    void Show()
    {
        bool mobile = TouchScreen.IsUsed, inPlay = PlayerScript.player != null, hasRoom = !settingsOpen && !Window.IsScreenFilled;
        safeArea.Owner.Active = mobile;
        gameplayPanel.Owner.Active = inPlay && hasRoom;
        bodyControls.Owner.Active = CanLeadBody();
        focusButton.Active = PlayerHooks.MaySlowTime.Call() || IsAtLock();
        menuSettingsButton.Active = !inPlay && hasRoom;
        settingsPanel.Owner.Active = settingsOpen;
        UpdateSwapUi(mobile);
        if (settingsOpen) RefreshSettingsText();
    }

    /// <summary>Not where menus, windows and results lie, nor while the dead tap on another body. In the moment of death everything is let go.</summary>
    bool CanLeadBody()
    {
        bool isAlive = PlayerScript.player?.bodyScript is { isAlive: true }, hasDied = wasAlive && !isAlive;
        wasAlive = isAlive;
        return !hasDied && PlayerScript.player is { missFinished: false } && GameManager.main is { paused: false } && !Window.HaveKeys && !IsWaitingForSwap();
    }

    /// <summary>The key of slow motion opens it.</summary>
    static bool IsAtLock()
    {
        locks.Clear();
        Find.All(locks);
        foreach (QDoorOpen door in locks)
            if (PlayerScript.player?.bodyScript is { isAlive: true } body && door.IsInReach(body)) return true;
        return false;
    }

    // ---- Building ----

    void BuildSticks()
    {
        CreateStick<QVVornakJoystick>("Move", BottomLeft, new(300, 260), new(0.18f, 0.82f, 1, 0.88f), new(0.68f, 0.96f, 1));
        QVVornakControlVisual fire = CreateStick<QVVornakFireStick>("Fire", BottomRight, new(-300, 260), new(1, 0.2f, 0.16f, 0.9f), new(1, 0.72f, 0.68f)).visual;
        (fire.idleColor, fire.pressedColor) = (new(0.18f, 0.025f, 0.025f, 0.48f), new(1, 0.14f, 0.1f, HeldStick));
        (fire.idleOutlineColor, fire.pressedOutlineColor) = (new(1, 0.35f, 0.3f, 0.55f), new(1, 0.78f, 0.74f));
    }

    T CreateStick<T>(string name, Vector2 corner, Vector2 middle, Color knobColor, Color knobLine) where T : TouchStick
    {
        T stick = MakeControl<T>(name + " Stick", bodyControls.Transform, isStick: true);
        Box box = stick.Get<Box>()!;
        (box.AnchorMin, box.AnchorMax, box.Pivot, box.Size, box.AnchoredPosition) = (corner, corner, Centre, new(StickSize), middle);
        Image knob = MakeShape(name + " Knob", box.Transform, "hud/disc", "hud/ring", knobColor, knobLine);
        knob.TakesHits = false;
        knob.Box.Pin(Centre, Vector2.Zero, new(KnobSize));
        (stick.knob, stick.radius) = (knob.Box, StickRadius);
        stick.visual.pressedColor = stick.visual.pressedColor.WithAlpha(HeldStick);
        return stick;
    }

    void BuildButtons()
    {
        Vector2 size = new(132, 82);
        QVVornakKeyButton jump = CreateControl<QVVornakKeyButton>("JUMP", "jump", new(-470, 104), size, 22);
        (jump.key, jump.action) = (Key.Space, "Jump");
        CreateControl<QVVornakKickButton>("KICK", "kick", new(-616, 104), size, 21);
        CreateControl<QVVornakUseButton>("USE", "use", new(-470, 200), size, 21);
        CreateControl<QVVornakTkButton>("TK", "telekinesis", new(-616, 200), size, 24, new(0.75f, 0.92f, 1));
        focusButton = CreateControl<QVVornakFocusButton>("FOCUS", "slow-motion", new(-150, 430), new(146, 78), 19).Owner;
        QVVornakKeyButton fall = CreateControl<QVVornakKeyButton>("RAG", "ragdoll", new(-762, 104), new(122, 82), 19);
        (fall.key, fall.action) = (Key.X, "Ragdoll");

        QVVornakKeyButton pause = MakeControl<QVVornakKeyButton>("II", gameplayPanel.Transform);
        pause.key = Key.Escape;
        pause.Get<Box>()!.Pin(TopLeft, new(330, -16), new(84, 64));
        MakeLabel(pause.Transform, "II", 30);
        CreateSettingsButton("SET", gameplayPanel.Transform, new(426, -16), new(84, 64), TopLeft);
    }

    T CreateControl<T>(string word, string icon, Vector2 position, Vector2 size, float fontSize, Color? color = null) where T : TouchControl
    {
        T control = MakeControl<T>(word, bodyControls.Transform);
        control.Get<Box>()!.Pin(BottomRight, position, size);
        MakeLabel(control.Transform, word, fontSize, color, icon);
        return control;
    }
}
