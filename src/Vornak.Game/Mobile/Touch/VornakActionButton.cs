namespace Vornak.Mobile;

/// <summary>Marks a button of a scene as one that acts in play.</summary>
public sealed class VornakActionButton : Component;
