namespace Vornak.Engine.Interface;

/// <summary>A text with tags and fallback fonts: what the player reads in menus, in play and in the world.</summary>
public interface IStyledText
{
    string Text { get; set; }
    Font Font { get; set; }

    /// <summary>Raised for every change of such a text, also for one that a listener makes.</summary>
    static event Action<IStyledText>? AnyChanged;

    internal static void TellChange(IStyledText text) => AnyChanged?.Invoke(text);
}

/// <summary>A styled text on a canvas.</summary>
public sealed class Label : TextGraphic, IStyledText
{
    public Label() => Tags = true;

    private protected override void TextChanged() => IStyledText.TellChange(this);
}

/// <summary>A text in a single font, for labels made by code.</summary>
public sealed class PlainLabel : TextGraphic;
