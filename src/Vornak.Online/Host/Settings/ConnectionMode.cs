namespace Vornak.Online;

/// <summary>The way that packets take between players.</summary>
public enum ConnectionMode
{
    /// <summary>All through the relay.</summary>
    Relay,

    /// <summary>Straight from player to player, or not at all.</summary>
    P2P,

    /// <summary>Straight where that works, else through the relay.</summary>
    Auto
}
