using System.Globalization;
using System.Text;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>
/// What windows and tables show of a player. In tables he has a line whose letters are all equally wide, so that columns stand whatever
/// somebody calls himself.
/// </summary>
/// <param name="Ping">See <see cref="PingOf"/>.</param>
readonly record struct ScoreLine(ushort Id, string Name, int Ping, string Character)
{
    const int NameLetters = 21;

    public bool IsHost => Id == MultiplayerSession.HostPeerId;
    public PlayerPerformance Score => ScoreboardSystem.ForPlayer(Id);

    /// <summary>This player first, then the others by their ids.</summary>
    public static IEnumerable<ScoreLine> All()
    {
        IEnumerable<ushort> others = MultiplayerSession.PeerIds().Order();
        return (HeadlessLobbyService.IsHeadlessServer ? others : others.Prepend(MultiplayerSession.LocalPeerId)).Select(Of);
    }

    public static ScoreLine Of(ushort id) => new(id, MultiplayerSession.PlayerName(id), PingOf(id),
        id == MultiplayerSession.LocalPeerId ? LocalPlayerReplication.CharacterPrefab : MultiplayerSession.PeerCharacterPrefab(id));

    /// <summary>Milliseconds to the host and back, who has none himself; -1 while they are not known.</summary>
    public static int PingOf(ushort id) =>
        id == MultiplayerSession.HostPeerId ? 0 : id == MultiplayerSession.LocalPeerId ? MultiplayerSession.PingMs : MultiplayerSession.PeerPing(id);

    public static string Header(bool hasPing) =>
        Columns(Heading("PLAYER"), hasPing ? Heading("PING") : null, "K", "D", Heading("AIM"), Heading("HS"), Heading("DMG")) + $"     {Heading("RANK"),-4}";

    /// <summary>A word of the table. Korean letters are wider than its columns of letters.</summary>
    public static string Heading(string english) =>
        VornakLocalizationRuntime.IsKorean ? string.Join(' ', VornakLocalizationRuntime.Translate(english).AsEnumerable()) : english;

    /// <summary>Up to the rank.</summary>
    public string Write(bool hasPing) => Columns((ScoreboardSystem.IsMvp(Id) ? "[MVP] " : "") + (IsHost ? "[HOST] " : "") + Name,
        !hasPing ? null : Ping < 0 ? "-" : $"{Ping}", $"{Score.Kills}", $"{Score.Deaths}", Ratio(Score.Accuracy), Ratio(Score.HeadshotRatio), Ratio(Score.DamageRatio)) + "     ";

    public string Role => !PropHuntSystem.Enabled ? "" : $"   {(PropHuntSystem.IsHunter(Id) ? Heading("HUNTER") : PropHuntSystem.IsProp(Id) ? Heading("PROP") : "-"),-6}";

    static string Ratio(float share) => share.ToString("0.00", CultureInfo.InvariantCulture);

    static string Columns(string name, string? ping, string kills, string deaths, string aim, string heads, string damage) =>
        $"{SystemChat.EscapeRichText(Cut(name))}{(ping == null ? "" : $"{ping,4}  ")}{kills,3}  {deaths,3}  {aim,6}  {heads,6}  {damage,6}";

    /// <summary>Half a letter is none.</summary>
    static string Cut(string name)
    {
        StringBuilder cut = new();
        int letters = 0;
        foreach (Rune letter in name.EnumerateRunes())
        {
            if (letters == NameLetters) break;
            cut.Append(letter);
            letters++;
        }
        return cut.Append(' ', NameLetters + 1 - letters).ToString();
    }

    public static string Monospace(string text) => $"<mspace=0.72em>{text}</mspace>";
}
