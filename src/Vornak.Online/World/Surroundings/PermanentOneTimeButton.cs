namespace Vornak.Online;

/// <summary>Its button does its work once, for everybody together.</summary>
public sealed class PermanentOneTimeButton : Component;
