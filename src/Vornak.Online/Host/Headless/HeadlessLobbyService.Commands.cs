/*
 * Picks commands out of the chat of a headless server and carries them out, at once or after a
 * vote. TryHandleLobbyChatCommand matches the trimmed message without regard to capitals. What
 * changes the level goes through RegisterVote, which holds the action back until enough peers want
 * the same target. Operators, known by peer id once name and code have matched, need no votes and
 * can also stop the server.
 */
using System.Globalization;
using Vornak.Core;

namespace Vornak.Online;

/// <summary>What players may tell the server in the chat.</summary>
public sealed partial class HeadlessLobbyService
{
    internal const string OperatorPrefix = "!operator ";
    const string ChangePrefix = "!vote change";

    /// <summary>
    /// From a target such as "restart" or "change:Foo" to the peers that want it. Capitals don't
    /// matter, so "change:foo" gathers votes with "change:Foo".
    /// </summary>
    readonly Dictionary<string, HashSet<ushort>> votes = new(StringComparer.OrdinalIgnoreCase);
    readonly HashSet<ushort> operators = [];
    /// <summary>
    /// Stays null when the command line names no operator, and then every code is refused.
    /// </summary>
    OperatorCode? operatorCode;

    public bool IsOperator(ushort peer) => IsEnabled && operators.Contains(peer) && MultiplayerSession.HasPeer(peer);

    /// <summary>True for a command, which nobody else needs to read.</summary>
    public bool TryHandleLobbyChatCommand(ushort sender, string message)
    {
        if (!IsHeadlessServer || sender == 0) return false;
        string command = message.Trim();
        if (command.StartsWith(OperatorPrefix, StringComparison.OrdinalIgnoreCase)) BecomeOperator(sender, command[OperatorPrefix.Length..].Trim());
        else if (Is("!help")) MultiplayerSession.SendSystemChat(sender, HelpText);
        else if (Is("!stop")) Stop(sender);
        else if (Is("!tps")) TellSpeed();
        else if (Is("!votedefault")) RegisterVote(sender, "default", "default map", () => StartCustomLevel(defaultMapJson));
        else if (Is("!vote restart")) RegisterVote(sender, "restart", "restart", Restart);
        else if (Is(ChangePrefix)) MultiplayerSession.SendSystemChat(sender, "Usage: !vote change <map name or scene>");
        else if (command.StartsWith(ChangePrefix + " ", StringComparison.OrdinalIgnoreCase))
        {
            // The message was trimmed, so a name is left here; without one, the usage line has
            // already answered. The "change:" below keeps a map called "restart" apart from the
            // vote to restart.
            string name = command[ChangePrefix.Length..].Trim();
            RegisterVote(sender, $"change:{name}", $"change to {name}", () => StartMapChange(name));
        }
        else return false;
        return true;

        bool Is(string known) => command.Equals(known, StringComparison.OrdinalIgnoreCase);
    }

    void BecomeOperator(ushort sender, string code)
    {
        // The name is compared first, so a code is tried, and used up when right, only for a
        // sender with the operator's name.
        if (MultiplayerSession.PlayerName(sender).Equals(operatorName, StringComparison.OrdinalIgnoreCase) && operatorCode?.Accept(code) == true)
        {
            operators.Add(sender);
            MultiplayerSession.SendSystemChat(sender, "You are the lobby operator.");
        }
        else MultiplayerSession.SendSystemChat(sender, "This is not the operator's code.");
    }

    void Stop(ushort sender)
    {
        if (IsOperator(sender)) EngineCalls.Quit.Call();
        else MultiplayerSession.SendSystemChat(sender, "Only the lobby operator can stop the server.");
    }

    void TellSpeed()
    {
        NetworkDebugStats traffic = MultiplayerSession.DebugStats();
        MultiplayerSession.BroadcastSystemChat(string.Create(CultureInfo.InvariantCulture,
            $"{ticks} | RX: {traffic.ReceivedBytesPerSecond / 1024.0:0.0} KiB/s | TX: {traffic.SentBytesPerSecond / 1024.0:0.0} KiB/s"));
    }

    /// <summary>More than half of all players decide, and each has one vote. The operator decides alone.</summary>
    void RegisterVote(ushort sender, string target, string description, Action carryOut)
    {
        if (IsOperator(sender))
        {
            votes.Clear();
            MultiplayerSession.BroadcastInOrder($"Operator: {description}.");
            carryOut();
            return;
        }
        // Takes back the sender's earlier vote and those of peers who have left, so voting twice
        // for one target counts once.
        ushort[] present = MultiplayerSession.PeerIds();
        foreach ((string other, HashSet<ushort> others) in votes)
        {
            others.Remove(sender);
            others.IntersectWith(present);
            if (others.Count == 0) votes.Remove(other);
        }
        if (!votes.TryGetValue(target, out HashSet<ushort>? voters)) votes[target] = voters = [];
        voters.Add(sender);
        // Whole-number division makes this more than half: 4 peers need 3 votes, 5 need 3, and 1
        // alone needs 1.
        int needed = present.Length / 2 + 1;
        MultiplayerSession.BroadcastInOrder($"Vote {description}: {voters.Count}/{needed}.");
        if (voters.Count < needed) return;
        // Emptied before the action runs, so votes for the targets that lost don't carry over.
        votes.Clear();
        MultiplayerSession.BroadcastInOrder($"Vote passed: {description}.");
        carryOut();
    }

    static void Restart()
    {
        if (!SceneLoader.Ensure().LoadScene(SceneList.Current.Name)) MultiplayerSession.BroadcastInOrder("Could not restart level: a scene change is already in progress");
    }
}
