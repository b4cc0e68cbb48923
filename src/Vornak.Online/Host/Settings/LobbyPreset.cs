namespace Vornak.Online;

/// <summary>Lobby settings under a name, for another time.</summary>
public sealed class LobbyPreset
{
    public string name = "";
    public LobbySettings settings = new();
}
