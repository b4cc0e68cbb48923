using Vornak.Engine.Interface;

namespace Vornak.Input;

/// <summary>
/// The one place where the game reads keys, mouse and movement. It answers from the real devices and from what on-screen
/// controls press, so that no reader needs to know of touch. Virtual edges show in the frame after the press, for one
/// whole frame to every reader.
/// </summary>
public static class QVInput
{
    /// <summary>Unscaled seconds during which the real mouse buttons stay ignored after an on-screen control.</summary>
    const float UiBlockTime = 0.25f;

    /// <summary>How far a stick must lean to press a movement key.</summary>
    const float StickThreshold = 0.24f;

    const float LeastAxis = 0.001f;

    static readonly HashSet<Key> VirtualHeld = [];
    static readonly Dictionary<Key, int> VirtualDownFrame = [], VirtualUpFrame = [];
    static readonly HashSet<int> UiPointerIds = [];

    static Vector2 virtualMousePosition, virtualMove, mouseBefore;
    static bool hasVirtualMouse;
    static double uiBlockUntil;

    /// <summary>A key for which it answers true reads as not pressed: it belongs to a <see cref="Window"/> or to the text being typed.</summary>
    public static readonly Replaceable<Func<Key, bool>> KeyFilter = new(static key => Window.Have(key) || InputField.HasKeys && !IsMouseKey(key));

    // ---- Reading ----

    public static bool GetKey(Key key) => !IsFiltered(key) && IsHeld(key);

    public static bool GetKeyDown(Key key) => !IsFiltered(key) && WentDown(key);

    public static bool GetKeyUp(Key key) =>
        !IsFiltered(key) && (IsNow(VirtualUpFrame, key) || !IsBlocked(key) && Keyboard.WentUp(key));

    /// <summary>Some real key or mouse button went down, whatever filters say.</summary>
    public static bool AnyKeyDown => Keyboard.AnyWentDown;

    public static bool GetMouseButton(int button) => GetKey(MouseKey(button));
    public static bool GetMouseButtonDown(int button) => GetKeyDown(MouseKey(button));
    public static bool GetMouseButtonUp(int button) => GetKeyUp(MouseKey(button));

    /// <summary>-1 to 1. An unknown axis reads 0.</summary>
    public static float GetAxisRaw(string axisName)
    {
        float value = 0;
        if (axisName.Equals("Horizontal", StringComparison.OrdinalIgnoreCase))
            value = VirtualAxis(virtualMove.X, Key.A, Key.LeftArrow, Key.D, Key.RightArrow);
        else if (axisName.Equals("Vertical", StringComparison.OrdinalIgnoreCase))
            value = VirtualAxis(virtualMove.Y, Key.S, Key.DownArrow, Key.W, Key.UpArrow);
        return value != 0 ? value : Axes.Exists(axisName) ? Axes.Raw(axisName) : 0;
    }

    /// <summary>The same, but keys take their time.</summary>
    public static float GetAxis(string axisName)
    {
        float raw = GetAxisRaw(axisName);
        return MathF.Abs(raw) > LeastAxis || !Axes.Exists(axisName) ? raw : Axes.Smooth(axisName);
    }

    /// <summary>In pixels from the lower left corner; the middle of the screen while nothing points.</summary>
    public static Vector2 mousePosition =>
        hasVirtualMouse ? virtualMousePosition : !Device.IsMobile && Mouse.IsPresent ? Mouse.Position : GameWindow.Size / 2;

    public static Vector2 VirtualMove => virtualMove;
    public static bool IsVirtualKeyHeld(Key key) => VirtualHeld.Contains(key);
    public static bool IsUiPointer(int pointerId) => UiPointerIds.Contains(pointerId);
    public static bool IsMouseKey(Key key) => key is Key.Mouse0 or Key.Mouse1 or Key.Mouse2;

    /// <summary>A finger on a control must not count as a click on the game as well.</summary>
    public static bool IsUiPointerBlocked => UiPointerIds.Count > 0 || Time.UnscaledNow < uiBlockUntil || IsFingerOverUi();

    static bool IsFingerOverUi()
    {
        foreach (Touch touch in Touches.All)
            if (Pointer.IsOver(touch.Finger)) return true;
        return false;
    }

    internal static bool IsHeld(Key key)
    {
        bool heldVirtually = VirtualHeld.Contains(key)
            && (!VirtualDownFrame.TryGetValue(key, out int frame) || Time.FrameNumber >= frame);
        return heldVirtually || !IsBlocked(key) && Keyboard.Held(key);
    }

    internal static bool WentDown(Key key) => IsNow(VirtualDownFrame, key) || !IsBlocked(key) && Keyboard.WentDown(key);
    static bool IsNow(Dictionary<Key, int> edges, Key key) => edges.TryGetValue(key, out int frame) && frame == Time.FrameNumber;
    static bool IsBlocked(Key key) => IsMouseKey(key) && IsUiPointerBlocked;

    static Key MouseKey(int button) => button switch { 0 => Key.Mouse0, 1 => Key.Mouse1, 2 => Key.Mouse2, _ => Key.None };

    static bool IsFiltered(Key key)
    {
        try { return KeyFilter.Call(key); }
        catch (Exception) { return false; }
    }

    static float VirtualAxis(float move, Key low, Key otherLow, Key high, Key otherHigh)
    {
        if (MathF.Abs(move) > LeastAxis) return move;
        return (VirtualHeld.Contains(high) || VirtualHeld.Contains(otherHigh) ? 1 : 0)
            - (VirtualHeld.Contains(low) || VirtualHeld.Contains(otherLow) ? 1 : 0);
    }

    // ---- What on-screen controls write ----

    public static void SetVirtualKey(Key key, bool pressed)
    {
        if (key == Key.None) return;
        if (pressed && VirtualHeld.Add(key)) VirtualDownFrame[key] = Time.FrameNumber + 1;
        if (!pressed && VirtualHeld.Remove(key)) VirtualUpFrame[key] = Time.FrameNumber + 1;
    }

    /// <summary>Presses the key for so many frames, at least one.</summary>
    public static void PulseVirtualKey(Key key, int frames) => QVInputDriver.Pulse(key, Math.Max(1, frames));

    /// <summary>Holds the player's movement keys that way as well.</summary>
    public static void SetVirtualMove(float x, float y)
    {
        virtualMove = new(x, y);
        if (virtualMove.Length() > 1) virtualMove = Vector2.Normalize(virtualMove);
        SetVirtualKey(KeyBindings.Of("MoveLeft"), virtualMove.X < -StickThreshold);
        SetVirtualKey(KeyBindings.Of("MoveRight"), virtualMove.X > StickThreshold);
        SetVirtualKey(KeyBindings.Of("MoveDown"), virtualMove.Y < -StickThreshold);
        SetVirtualKey(KeyBindings.Of("MoveUp"), virtualMove.Y > StickThreshold);
    }

    public static void SetVirtualMousePosition(float x, float y)
    {
        virtualMousePosition = Vector2.Clamp(new(x, y), Vector2.Zero, Vector2.Max(Vector2.Zero, GameWindow.Size));
        hasVirtualMouse = true;
    }

    public static void BeginUiPointer(int pointerId)
    {
        UiPointerIds.Add(pointerId);
        BlockMouse();
    }

    public static void EndUiPointer(int pointerId)
    {
        UiPointerIds.Remove(pointerId);
        BlockMouse();
    }

    public static void CancelAllUiPointers()
    {
        UiPointerIds.Clear();
        BlockMouse();
    }

    /// <summary>Lets go of everything virtual.</summary>
    public static void ReleaseAll()
    {
        virtualMove = Vector2.Zero;
        foreach (Key key in VirtualHeld.ToArray()) SetVirtualKey(key, false);
        CancelAllUiPointers();
    }

    public static void PruneOldEdges()
    {
        Prune(VirtualDownFrame);
        Prune(VirtualUpFrame);
    }

    static void Prune(Dictionary<Key, int> edges)
    {
        // A dictionary may lose entries while it is walked through.
        foreach ((Key key, int frame) in edges)
            if (frame < Time.FrameNumber - 1) edges.Remove(key);
    }

    static void BlockMouse() => uiBlockUntil = Math.Max(uiBlockUntil, Time.UnscaledNow + UiBlockTime);

    /// <summary>On a machine with a mouse, a touch keeps the aim only until the mouse is moved.</summary>
    internal static void GiveAimBackToMouse()
    {
        if (Mouse.Position != mouseBefore && Mouse.IsPresent && !Device.IsMobile && Touches.All.Length == 0) hasVirtualMouse = false;
        mouseBefore = Mouse.Position;
    }

    /// <summary>A player aims with the crosshair.</summary>
    internal static void ShowPointer() => Mouse.CursorIsShown = Window.IsAnyOpen || PlayerScript.player == null;

    /// <summary>Before the first scene.</summary>
    public static void Bootstrap()
    {
        if (Find.First<QVInputDriver>(includeInactive: true) == null) EngineCalls.NewObject.Call("QV Android Input Driver", typeof(QVInputDriver));
    }
}
