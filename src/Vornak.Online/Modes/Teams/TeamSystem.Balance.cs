/*
 * Evens out the teams on a local copy of who belongs where, and passes each change through Set,
 * which records it, tells the others and plans the repeat.
 */
namespace Vornak.Online;

public sealed partial class TeamSystem
{
    /// <summary>On the host: whoever has no team gets one, then players change sides until no team has two more than another.</summary>
    public static void BalanceTeams()
    {
        if (!MultiplayerSession.IsHosting || !Enabled) return;
        List<ushort> players = [.. MultiplayerSession.PeerIds()];
        if (!HeadlessLobbyService.IsHeadlessServer) players.Add(MultiplayerSession.LocalPeerId);
        (string Name, List<ushort> Players)[] sides = [.. Names().Distinct().Select(name => (name, players.FindAll(id => Name(id) == name)))];
        // Enabled means there is at least one side to find; of equally small ones the first is
        // taken.
        foreach (ushort id in players)
            if (Name(id) == "") Join(id, sides.MinBy(static side => side.Players.Count));
        while (true)
        {
            (string Name, List<ushort> Players) smallest = sides.MinBy(static side => side.Players.Count);
            (string Name, List<ushort> Players) largest = sides.Reverse().MaxBy(static side => side.Players.Count);
            // Sizes 5 and 2 become 4 and 3, then it ends; moving at a difference of one would go
            // on forever.
            if (largest.Players.Count - smallest.Players.Count < 2) return;
            ushort last = largest.Players[^1];
            largest.Players.Remove(last);
            Join(last, smallest);
        }

        static void Join(ushort id, (string Name, List<ushort> Players) side)
        {
            side.Players.Add(id);
            Set(id, side.Name);
        }
    }
}
