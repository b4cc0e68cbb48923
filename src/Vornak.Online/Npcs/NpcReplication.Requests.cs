namespace Vornak.Online;

// What clients do to the host's NPCs.
public sealed partial class NpcReplication
{
    void TakeRequests()
    {
    }
}
