using System.Globalization;

namespace Vornak.Engine.Interface;

/// <summary>What can be typed into a field.</summary>
public enum InputKind { Text, WholeNumber, Decimal }

/// <summary>A text with a caret. What lies between the caret and the mark is selected.</summary>
sealed class TextEdit
{
    public string Text { get; private set; } = "";
    public int Caret { get; private set; }
    public int Mark { get; private set; }

    public InputKind Kind { get; set; }
    public bool ManyLines { get; set; }

    /// <summary>Most characters; 0 for any number.</summary>
    public int Limit { get; set; }

    public int From => Math.Min(Caret, Mark);
    public int To => Math.Max(Caret, Mark);
    public string Selected => Text[From..To];

    public void Replace(string text)
    {
        Text = text;
        (Caret, Mark) = (Math.Min(Caret, text.Length), Math.Min(Mark, text.Length));
    }

    public void MoveTo(int caret, bool keepMark = false)
    {
        Caret = Math.Clamp(caret, 0, Text.Length);
        if (!keepMark) Mark = Caret;
    }

    public void SelectAll() => (Mark, Caret) = (0, Text.Length);

    /// <summary>Each character is taken only if the text stays one of its kind. A field of one line takes the first of several.</summary>
    public void Insert(string typed)
    {
        if (!ManyLines && typed.IndexOfAny(['\r', '\n']) is >= 0 and int end) typed = typed[..end];
        // Half the world writes 0,5.
        if (Kind == InputKind.Decimal) typed = typed.Replace(',', '.');
        TextElementEnumerator characters = StringInfo.GetTextElementEnumerator(typed.Replace("\r\n", "\n"));
        while (characters.MoveNext())
        {
            string character = characters.GetTextElement(), now = Text[..From] + character + Text[To..];
            if (char.IsControl(character[0]) && character != "\n") continue;
            if (Limit > 0 && now.Length > Limit || !IsAllowed(now)) continue;
            int after = From + character.Length;
            Text = now;
            Caret = Mark = after;
        }
    }

    bool IsAllowed(string text)
    {
        if (Kind == InputKind.Text) return true;
        ReadOnlySpan<char> digits = text.AsSpan(text.StartsWith('-') ? 1 : 0);
        int point = Kind == InputKind.Decimal ? digits.IndexOf('.') : -1;
        for (int i = 0; i < digits.Length; i++)
            if (i != point && !char.IsAsciiDigit(digits[i])) return false;
        return true;
    }

    /// <summary>The selection, or else the character before or behind the caret.</summary>
    public void Delete(bool behind)
    {
        if (From == To) Caret = behind ? Next : Previous;
        (int from, int to) = (From, To);
        Text = Text.Remove(from, to - from);
        Caret = Mark = from;
    }

    public void StepLeft(bool keepMark) => MoveTo(From != To && !keepMark ? From : Previous, keepMark);
    public void StepRight(bool keepMark) => MoveTo(From != To && !keepMark ? To : Next, keepMark);

    // A character may take two places in the text.
    int Previous => Caret - (Caret > 1 && char.IsLowSurrogate(Text[Caret - 1]) ? 2 : Math.Min(1, Caret));
    int Next => Caret + (Caret < Text.Length - 1 && char.IsHighSurrogate(Text[Caret]) ? 2 : Math.Min(1, Text.Length - Caret));
}
