using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Interface;

/// <summary>
/// A text that the player can change while the field is selected. Its label lies in a box that clips, and is moved so that
/// the caret shows. Keys that act on the game must rest while a field <see cref="HasKeys"/>.
/// </summary>
public sealed class InputField : Control
{
    const double BlinkTime = 0.5;

    readonly TextEdit edit = new();
    double caretMovedAt;
    Vector2 labelAt, pressedAt;
    int selectedInFrame;
    static int leftInFrame = -1;

    /// <summary>The field that is being edited, or null.</summary>
    public static InputField? Focused => Pointer.Selected as InputField;

    /// <summary>A field is being edited, or was until this frame: the key that ended the edit means nothing else.</summary>
    public static bool HasKeys => Focused != null || leftInFrame == Time.FrameNumber;

    public TextGraphic? Label
    {
        get;
        set
        {
            field = value;
            if (value != null) value.Verbatim = true;
        }
    }

    /// <summary>Shown while the field is empty.</summary>
    public SceneObject? Placeholder { get; set; }
    public bool ReadOnly { get; set; }
    public InputKind Accepts { get => edit.Kind; set => edit.Kind = value; }
    public bool ManyLines { get => edit.ManyLines; set => edit.ManyLines = value; }

    /// <summary>Most characters; 0 for any number.</summary>
    public int Limit { get => edit.Limit; set => edit.Limit = value; }
    public Color CaretColor { get; set; } = Color.White;
    public Color SelectionColor { get; set; } = new(1, 1, 1, 0.25f);

    /// <summary>Shows a dot for each character, and gives none of them to the clipboard.</summary>
    public bool IsSecret
    {
        get;
        set
        {
            field = value;
            ShowText();
        }
    }

    /// <summary>The character before which the next one is typed. A new place leaves nothing selected.</summary>
    public int Caret
    {
        get => edit.Caret;
        set
        {
            edit.MoveTo(value);
            ShowCaret();
        }
    }

    public Signal<string> Changed { get; set; } = new();

    /// <summary>Once for each edit: the field was submitted or left.</summary>
    public Signal<string> Ended { get; set; } = new();

    /// <summary>Return was pressed in a field of one line. <see cref="Ended"/> has come before.</summary>
    public Signal<string> Submitted { get; set; } = new();

    /// <summary>Setting it by code raises the same event as typing.</summary>
    public string Text
    {
        get => edit.Text;
        set
        {
            if (value == edit.Text) return;
            SetQuietly(value);
            if (wasCreated) Changed.Raise(value, this);
        }
    }

    public void SetQuietly(string text)
    {
        edit.Replace(text);
        ShowText();
    }

    public bool IsFocused => Focused == this;
    private protected override bool LooksPressed => IsFocused;
    public void Focus() => Pointer.Selected = this;

    /// <summary>Ends the edit.</summary>
    public void Leave()
    {
        if (IsFocused) Pointer.Selected = null;
    }

    protected internal override void Created()
    {
        if (Label != null) labelAt = Label.Box.AnchoredPosition;
        ShowText();
    }

    protected internal override void Selected()
    {
        base.Selected();
        selectedInFrame = Time.FrameNumber;
        if (!Interactive) Leave();
        else if (!ReadOnly) edit.SelectAll();
        ShowCaret();
    }

    protected internal override void Deselected()
    {
        base.Deselected();
        leftInFrame = Time.FrameNumber;
        if (Label != null) Label.Marks = null;
        ShowBeginning();
        if (Interactive) Ended.Raise(Text, this);
    }

    // ---- Mouse ----

    /// <summary>The press that selects the field leaves all of its text selected, to be typed over.</summary>
    protected internal override void PointerWentDown(PointerEvent e)
    {
        base.PointerWentDown(e);
        pressedAt = e.Position;
        if (selectedInFrame != Time.FrameNumber) MoveCaret(pressedAt, keepMark: false);
    }

    protected internal override void DragBegan(PointerEvent e) => MoveCaret(pressedAt, keepMark: false);
    protected internal override void Dragged(PointerEvent e) => MoveCaret(e.Position, keepMark: true);

    void MoveCaret(Vector2 screen, bool keepMark)
    {
        if (!IsFocused || Label == null) return;
        edit.MoveTo(Label.CharacterAt(screen), keepMark);
        ShowCaret();
    }

    // ---- Keys ----

    protected internal override void Frame()
    {
        base.Frame();
        if (!IsFocused) return;
        string before = edit.Text;
        (int caret, int mark) = (edit.Caret, edit.Mark);
        bool isOver = ReadKeys(out bool isSubmitted);
        if (edit.Text != before)
        {
            ShowText();
            Changed.Raise(edit.Text, this);
        }
        if (isOver) Leave();
        else if (edit.Text != before || edit.Caret != caret || edit.Mark != mark) ShowCaret();
        else Blink();
        if (isSubmitted) Submitted.Raise(edit.Text, this);
    }

    /// <summary>Returns true when the player is done.</summary>
    bool ReadKeys(out bool isSubmitted)
    {
        isSubmitted = false;
        bool shift = Keyboard.Held(Key.LeftShift) || Keyboard.Held(Key.RightShift);
        bool command = Keyboard.Held(Key.LeftControl) || Keyboard.Held(Key.RightControl) || Keyboard.Held(Key.LeftMeta) || Keyboard.Held(Key.RightMeta);
        if (Keyboard.Strikes(Key.LeftArrow)) edit.StepLeft(shift);
        if (Keyboard.Strikes(Key.RightArrow)) edit.StepRight(shift);
        if (ManyLines && Keyboard.Strikes(Key.UpArrow)) StepLine(1, shift);
        if (ManyLines && Keyboard.Strikes(Key.DownArrow)) StepLine(-1, shift);
        if (Keyboard.Strikes(Key.Home)) edit.MoveTo(0, shift);
        if (Keyboard.Strikes(Key.End)) edit.MoveTo(edit.Text.Length, shift);
        if (command && Keyboard.WentDown(Key.A)) edit.SelectAll();
        if (command && (Keyboard.WentDown(Key.C) || Keyboard.WentDown(Key.X)) && edit.From != edit.To && !IsSecret) Clipboard.Text = edit.Selected;
        if (Keyboard.WentDown(Key.Escape)) return true;
        if (ReadOnly) return false;

        if (command && Keyboard.WentDown(Key.X) && edit.From != edit.To && !IsSecret) edit.Delete(behind: false);
        if (command && Keyboard.Strikes(Key.V)) edit.Insert(Clipboard.Text);
        if (!command && Keyboard.Typed.Length > 0) edit.Insert(Keyboard.Typed);
        if (Keyboard.Strikes(Key.Backspace)) edit.Delete(behind: false);
        if (Keyboard.Strikes(Key.Delete)) edit.Delete(behind: true);
        if (!Keyboard.Strikes(Key.Return) && !Keyboard.Strikes(Key.KeypadEnter)) return false;
        if (ManyLines) edit.Insert("\n");
        return isSubmitted = !ManyLines;
    }

    void StepLine(int lines, bool keepMark)
    {
        if (Label == null) return;
        Vector2 caret = Label.PlaceOf(edit.Caret).Centre;
        float lineHeight = Label.FontSize * TextLayout.LineHeight;
        edit.MoveTo(Label.CharacterNear(caret + new Vector2(0, lines * lineHeight)), keepMark);
    }

    // ---- Look ----

    void ShowText()
    {
        if (Label != null) Label.Text = IsSecret ? new('•', edit.Text.Length) : edit.Text;
        if (Placeholder != null) Placeholder.Active = edit.Text.Length == 0;
        if (!IsFocused) ShowBeginning();
    }

    void ShowBeginning()
    {
        if (Label != null && wasCreated) Label.Box.AnchoredPosition = labelAt;
    }

    void ShowCaret()
    {
        if (!IsFocused || Label == null) return;
        caretMovedAt = Time.UnscaledNow;
        Label.Marks = new(edit.Caret, edit.From, edit.To, CaretColor, SelectionColor);
        if (ManyLines) return;

        // The label moves to the left as far as the caret needs it.
        float room = Label.Box.Area.Size.X - Label.Margins.Right - Label.Margins.Left, caret = Label.PlaceOf(edit.Caret).Max.X - Label.Box.Area.Min.X - Label.Margins.Left;
        float hidden = labelAt.X - Label.Box.AnchoredPosition.X;
        hidden = Math.Clamp(hidden, Math.Max(0, caret - room), Math.Max(0, caret));
        Label.Box.AnchoredPosition = labelAt with { X = labelAt.X - hidden };
    }

    void Blink()
    {
        if (Label?.Marks is not { } marks) return;
        bool shows = (Time.UnscaledNow - caretMovedAt) % (2 * BlinkTime) < BlinkTime;
        Label.Marks = marks with { CaretColor = shows && !ReadOnly ? CaretColor : Color.Clear };
    }
}
