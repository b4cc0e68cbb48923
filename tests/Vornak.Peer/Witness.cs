/*
 * Gathers what the helpers, the session and the game know into one JSON object, the answer to the
 * order "state". The constructor gets the same helpers that Orders drives and begins to listen for
 * loaded scenes and log lines. Those two records only grow, from the program's start on; the rest
 * is asked for when Report runs.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;

namespace Vornak.Peer;

/// <summary>Tells the test what this player sees.</summary>
sealed class Witness
{
    readonly Numbers numbers;
    readonly Watcher watcher;
    readonly Fighter fighter;
    readonly Surveyor surveyor;
    readonly Caretaker caretaker;
    readonly Hunter hunter;
    /// <summary>
    /// A scene that loads again is listed again, so the count shows a restart: LevelSelect, a level
    /// and the same level once more make three.
    /// </summary>
    readonly List<string> scenes = [];
    int errors;

    public Witness(Numbers numbers, Watcher watcher, Fighter fighter, Surveyor surveyor, Caretaker caretaker, Hunter hunter)
    {
        (this.numbers, this.watcher, this.fighter, this.surveyor, this.caretaker, this.hunter) =
            (numbers, watcher, fighter, surveyor, caretaker, hunter);
        SceneList.Loaded += scene => scenes.Add(scene.Name);
        // Counts by exclusion: a kind of line that is neither Information nor Warning is an error.
        Log.Written += line => errors += line.Kind is LogKind.Information or LogKind.Warning ? 0 : 1;
    }

    /// <summary>
    /// Without indentation, and with line breaks in strings escaped, the report is a single line,
    /// as the test reads it. Level is a hash, so that long levels compare by a short text, and
    /// empty outside the "LevelLoader" scene. Chat and Plaza are null while there is no instance to
    /// ask. The shift by 20 divides by 1048576: 209715200 bytes are 200.
    /// </summary>
    public string Report() => JsonSerializer.Serialize(new
    {
        Status = VornakMultiplayerPlugin.Instance!.status,
        Numbers = numbers.Report(),
        MultiplayerSession.IsHosting,
        MultiplayerSession.IsInLobby,
        MultiplayerSession.ActiveTransport,
        Id = MultiplayerSession.LocalPeerId,
        Names = MultiplayerSession.PeerIds().Append(MultiplayerSession.LocalPeerId).Order().ToDictionary(static id => id, MultiplayerSession.PlayerName),
        Pings = MultiplayerSession.PeerIds().ToDictionary(static id => id, MultiplayerSession.PeerPing),
        Chat = MultiplayerHud.Instance?.ChatHistory.Select(static line => $"{line.Sender}: {line.Message}"),
        Scores = MultiplayerSession.PeerIds().Append(MultiplayerSession.LocalPeerId).Order().ToDictionary(static id => id, ScoreboardSystem.ForPlayer),
        Scenes = scenes,
        IsLoading = SceneLoader.main is { isLoading: true },
        Level = SceneList.Current.Name == "LevelLoader" ? Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(SceneLoader.main!.levelEditString))) : "",
        Bodies = watcher.Bodies(),
        Speeds = watcher.Speeds(),
        watcher.Halts,
        Settings = MultiplayerSession.CreateSettingsPacket().ToString(),
        Errors = errors,
        Fight = fighter.Report(),
        World = surveyor.Report(),
        Place = caretaker.Report(),
        Hunt = hunter.Report(),
        Editor = Builder.Report(),
        Plaza = QVPlazaLink.Instance?.Others.ToDictionary(static other => other.Name, static other => other.Place.X),
        ProcessorSeconds = Environment.CpuUsage.TotalTime.TotalSeconds,
        Line = MultiplayerSession.DebugStats(),
        Megabytes = Environment.WorkingSet >> 20
    });
}
