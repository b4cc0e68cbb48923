namespace Vornak.Online;

/// <summary>A lobby directory that players may choose. The ping is -1 where none came back.</summary>
public sealed record ServerInfo(string address, string location, int pingMs = -1);
