namespace Vornak.Online;

/// <summary>On whatever shows a player as a thing. Who asks a collider looks above it.</summary>
public sealed class PropHuntHitbox : Component
{
    public ushort Peer;
}
