namespace Vornak.Engine.Interface;

/// <summary>A text with tags on a canvas.</summary>
public sealed class Label : TextGraphic
{
    public Label() => Tags = true;
}

/// <summary>A text without tags, for labels made by code.</summary>
public sealed class PlainLabel : TextGraphic;
