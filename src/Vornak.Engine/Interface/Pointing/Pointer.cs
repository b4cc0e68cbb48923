using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// Tells the interface what mouse and fingers do, before the game asks for any button in the frame, and knows the selected
/// element.
/// </summary>
public static class Pointer
{
    /// <summary>In pixels. Less is a click by an unsteady hand.</summary>
    const float LeastDrag = 10;

    static readonly (Key Button, int Pointer)[] buttons =
        [(Key.Mouse0, PointerEvent.LeftButton), (Key.Mouse1, PointerEvent.RightButton), (Key.Mouse2, PointerEvent.MiddleButton)];

    static readonly Dictionary<int, Contact> contacts = [];
    static readonly List<Graphic> hits = [];

    /// <summary>The control that was pressed last, unless something else was pressed since.</summary>
    public static Control? Selected
    {
        // One that was removed meanwhile is none.
        get => field == null ? null : field;
        set
        {
            if (value == field) return;
            Control? before = field;
            field = value;
            if (before != null) before.Deselected();
            if (field == value && value != null) value.Selected();
        }
    }

    /// <summary>The mouse is over something that takes hits.</summary>
    public static bool IsOverInterface => IsOver(PointerEvent.LeftButton);

    public static bool IsOver(int pointer) => contacts.TryGetValue(pointer, out Contact? contact) && contact.IsOverSomething;

    /// <summary>Everything under a point of the screen that takes hits, topmost first.</summary>
    public static void FindHits(Vector2 screen, List<Graphic> into)
    {
        into.Clear();
        Canvas.FindHits(screen, into);
    }

    internal static void Dispatch()
    {
        bool fingersPress = Touches.AreSupported;
        SceneObject? hit = TopHit(Mouse.Position);
        foreach ((Key button, int pointer) in buttons)
        {
            Contact contact = ContactOf(pointer);
            bool wentDown = Keyboard.WentDown(button), wentUp = Keyboard.WentUp(button);
            // In a long frame a press may end before the pointer goes on, and the next one begin elsewhere.
            if (wentUp && contact.IsPressed && (wentDown || contact.MayClick)) contact.Release();
            contact.MoveTo(Mouse.Position, hit);
            if (fingersPress && button == Key.Mouse0) continue;
            if (wentDown) contact.Press();
            if (wentUp && !Keyboard.Held(button)) contact.Release();
        }
        if (Mouse.Wheel != Vector2.Zero) ContactOf(PointerEvent.LeftButton).TurnWheel(Mouse.Wheel);
        foreach (Touch touch in Touches.All) Follow(touch);
    }

    static void Follow(Touch touch)
    {
        Contact contact = ContactOf(touch.Finger);
        contact.MoveTo(touch.Position, TopHit(touch.Position));
        if (touch.Phase == TouchPhase.Began) contact.Press();
        if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Cancelled)) return;
        if (touch.Phase == TouchPhase.Ended) contact.Release();
        else contact.Cancel();
        contact.Leave();
        contacts.Remove(touch.Finger);
    }

    static Contact ContactOf(int pointer)
    {
        if (!contacts.TryGetValue(pointer, out Contact? contact)) contacts[pointer] = contact = new(pointer);
        return contact;
    }

    static SceneObject? TopHit(Vector2 screen)
    {
        FindHits(screen, hits);
        return hits.Count > 0 ? hits[0].Owner : null;
    }

    /// <summary>One pointer: what it is over, and what it holds.</summary>
    sealed class Contact(int pointer)
    {
        readonly PointerEvent told = new() { Pointer = pointer };
        SceneObject? over, entered, pressed, clickable, draggable;
        Vector2 pressedAt;

        public bool IsOverSomething => over != null;
        public bool IsPressed { get; private set; }

        /// <summary>It holds what is there to be clicked and not to be dragged.</summary>
        public bool MayClick => clickable != null && clickable != draggable;

        public void MoveTo(Vector2 position, SceneObject? hit)
        {
            (told.Movement, told.Position, told.Wheel, told.IsUsed) = (position - told.Position, position, Vector2.Zero, false);
            over = hit;
            // The buttons of a mouse are over the same thing; only one of them tells it.
            if (pointer is PointerEvent.LeftButton or >= 0) Enter(hit);
            if (draggable == null || told.Movement == Vector2.Zero) return;
            if (!told.IsDragging && Vector2.Distance(position, pressedAt) >= LeastDrag) BeginDrag();
            if (told.IsDragging) Tell(draggable, nameof(PointerTarget.Dragged), static (t, e) => t.Dragged(e));
        }

        void Enter(SceneObject? hit)
        {
            SceneObject? next = Receiver(hit, nameof(PointerTarget.PointerEntered)) ?? Receiver(hit, nameof(PointerTarget.PointerLeft));
            if (next == entered) return;
            Tell(entered, nameof(PointerTarget.PointerLeft), static (t, e) => t.PointerLeft(e));
            entered = next;
            Tell(entered, nameof(PointerTarget.PointerEntered), static (t, e) => t.PointerEntered(e));
        }

        public void Leave() => Enter(null);

        public void Press()
        {
            Selected = over?.GetInParents<Control>();
            pressedAt = told.Position;
            IsPressed = true;
            told.IsDragging = false;
            pressed = Receiver(over, nameof(PointerTarget.PointerWentDown)) ?? Receiver(over, nameof(PointerTarget.PointerWentUp));
            clickable = Receiver(over, nameof(PointerTarget.PointerClicked));
            draggable = Receiver(over, nameof(PointerTarget.Dragged));
            Tell(pressed, nameof(PointerTarget.PointerWentDown), static (t, e) => t.PointerWentDown(e));
        }

        void BeginDrag()
        {
            // A list that is dragged by one of its buttons takes the pointer away from the button.
            if (pressed != draggable)
            {
                Tell(pressed, nameof(PointerTarget.PointerWentUp), static (t, e) => t.PointerWentUp(e));
                pressed = clickable = null;
            }
            told.IsDragging = true;
            Tell(draggable, nameof(PointerTarget.DragBegan), static (t, e) => t.DragBegan(e));
        }

        public void Release()
        {
            Tell(pressed, nameof(PointerTarget.PointerWentUp), static (t, e) => t.PointerWentUp(e));
            if (clickable != null && clickable == Receiver(over, nameof(PointerTarget.PointerClicked)))
                Tell(clickable, nameof(PointerTarget.PointerClicked), static (t, e) => t.PointerClicked(e));
            LetGo();
        }

        public void Cancel()
        {
            Tell(pressed, nameof(PointerTarget.PointerCancelled), static (t, e) => t.PointerCancelled(e));
            LetGo();
        }

        void LetGo()
        {
            if (told.IsDragging) Tell(draggable, nameof(PointerTarget.DragEnded), static (t, e) => t.DragEnded(e));
            told.IsDragging = IsPressed = false;
            pressed = clickable = draggable = null;
        }

        public void TurnWheel(Vector2 notches)
        {
            told.Wheel = notches;
            Tell(Receiver(over, nameof(PointerTarget.WheelTurned)), nameof(PointerTarget.WheelTurned), static (t, e) => t.WheelTurned(e));
        }

        /// <summary>The object itself or the nearest above it with a component that overrides the method.</summary>
        static SceneObject? Receiver(SceneObject? from, string method)
        {
            for (Transform? t = from?.Transform; t != null; t = t.Parent)
                for (int i = 0; i < t.Owner.Components.Count; i++)
                    if (t.Owner.Components[i] is PointerTarget { IsActive: true } target && target.Handles(method)) return t.Owner;
            return null;
        }

        void Tell(SceneObject? receiver, string method, Action<PointerTarget, PointerEvent> call)
        {
            if (receiver == null) return;
            for (int i = 0; i < receiver.Components.Count; i++)
            {
                if (receiver.Components[i] is not PointerTarget { IsActive: true } target || !target.Handles(method)) continue;
                try { call(target, told); }
                catch (Exception error) { Log.Exception(error); }
            }
        }
    }
}
