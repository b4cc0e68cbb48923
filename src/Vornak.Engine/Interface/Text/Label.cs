namespace Vornak.Engine.Interface;

/// <summary>A text with tags and fallback fonts: what the player reads in menus and in play.</summary>
public sealed class Label : TextGraphic
{
    public Label() => Tags = true;

    /// <summary>Raised for every change of any label's text, also for one that a listener makes.</summary>
    public static event Action<Label>? AnyTextChanged;

    private protected override void TextChanged() => AnyTextChanged?.Invoke(this);
}

/// <summary>A text in a single font, for labels made by code.</summary>
public sealed class PlainLabel : TextGraphic;
