/*
 * Takes a test's orders from standard input and carries them out within the game's frames. Read,
 * on a thread of its own, only puts lines into a queue; the component Ears, made when the first
 * scene has loaded, takes them out and has Obey pass them to the plugin or to a helper. Ears also
 * drives the helpers frame by frame, since some orders work on over later frames: "join" leaves a
 * wish for LookForLobby, and "play" holds the queue back.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Text;
using Vornak.Core;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Online;
using Vornak.World;

namespace Vornak.Peer;

/// <summary>What the test wants this player to do, line by line.</summary>
sealed class Orders
{
    const double SecondsBetweenLooks = 1;

    /// <summary>
    /// The meeting point of the two threads: Read puts lines in, Ears takes them out in the same
    /// order.
    /// </summary>
    readonly ConcurrentQueue<string> typed = new();
    readonly string playerName, directory;
    readonly TextWriter answers;
    readonly Numbers numbers = new();
    readonly Watcher watcher = new();
    readonly Fighter fighter = new();
    readonly Surveyor surveyor = new();
    readonly Caretaker caretaker = new();
    readonly Hunter hunter = new();
    readonly Builder builder = new();
    readonly Witness witness;

    /// <summary>The lobby that this player wants into, until it is in the list.</summary>
    (string Name, string Password)? wanted;
    /// <summary>
    /// On the clock of Time.RealNow; from then on the lobby list may be asked for again.
    /// </summary>
    double nextLook;

    /// <summary>Frames until the next order counts.</summary>
    int pause;

    public Orders(string playerName, string directory, TextWriter answers)
    {
        (this.playerName, this.directory, this.answers) = (playerName, directory, answers);
        // The witness subscribes to scenes and log lines in its constructor. Program makes the
        // Orders before it loads the first scene, and so that scene is in the report as well.
        witness = new(numbers, watcher, fighter, surveyor, caretaker, hunter);
        SceneList.Loaded += Begin;
    }

    static VornakMultiplayerPlugin Plugin => VornakMultiplayerPlugin.Instance!;

    void Begin(Scene first)
    {
        // One pair of Ears is enough: a second would count pause down and drive the helpers twice
        // a frame.
        SceneList.Loaded -= Begin;
        SceneObject ears = EngineCalls.NewObject.Call("Orders");
        ears.Keep();
        // Started and Frame read this field unchecked, so it must be set before either of them
        // runs.
        ears.Add<Ears>().Orders = this;
    }

    /// <summary>On a thread of its own. A test that is gone needs no player.</summary>
    public void Read()
    {
        while (Console.ReadLine() is { } line) typed.Enqueue(line);
        // ReadLine gives null when the input has ended. The "quit" waits in the queue like any
        // order, so lines typed before it are obeyed first.
        typed.Enqueue("quit");
    }

    /// <summary>After everybody else, to see what comes of a frame.</summary>
    [Order(1000)]
    sealed class Ears : Component
    {
        public Orders Orders = null!;

        protected override void Started()
        {
            Plugin.playerName = Orders.playerName;
            Plugin.SelectLobbyServer(Orders.directory);
        }

        protected override void Frame()
        {
            // After "play 3" the loop below stops at once; the next three frames count 2, 1, 0,
            // and the third obeys the next line. Everything after the loop runs on meanwhile. The
            // number must not be negative, as lines are taken only at exactly 0.
            if (Orders.pause > 0) Orders.pause--;
            while (Orders.pause == 0 && Orders.typed.TryDequeue(out string? line)) Orders.Obey(line);
            // The helpers come after the orders, so an order already works in the frame that obeys
            // it.
            Orders.LookForLobby();
            Orders.numbers.Send();
            Orders.fighter.Watch();
            Orders.hunter.Watch();
            Orders.builder.Pull();
            Orders.caretaker.Look();
        }

        protected override void AfterFrame()
        {
            Orders.watcher.Look();
            Orders.surveyor.Look();
        }
    }

    void Obey(string line)
    {
        string[] words = line.Split(' ');
        // Keeps the spaces that the split takes away: "ban Big Bob" gives three words, but the
        // rest is "Big Bob".
        string rest = line[words[0].Length..].Trim();
        switch (words[0])
        {
            case "create":
                Plugin.lobbyName = words[1];
                LobbySettingsSchema.ApplyCommandLine(Plugin.lobbySettings, words);
                Plugin.CreateLobby();
                break;
            case "update":
                LobbySettingsSchema.ApplyCommandLine(Plugin.lobbySettings, words);
                Plugin.UpdateHostedLobby();
                break;
            // Cuts the field's name off as well, so that the value may contain spaces.
            case "set": Set(words[1], rest[words[1].Length..].Trim()); break;
            case "join": wanted = (words[1], words.Length > 2 ? words[2] : ""); break;
            case "leave": Plugin.LeaveLobby(); break;
            case "ban":
                // Find gives 0 when no peer bears this name; the ban is then passed on with the
                // name and 0.
                ushort known = Array.Find(MultiplayerSession.PeerIds(), id => MultiplayerSession.PlayerName(id) == rest);
                Plugin.BanPlayerFromCommand(rest, known);
                break;
            case "close": Plugin.CloseHostedLobby(); break;
            case "scene": SceneLoader.Ensure().LoadScene(rest); break;
            case "restart": SceneLoader.Ensure().LoadScene(SceneList.Current.Name); break;
            case "level":
                Plugin.customLevelJson = File.ReadAllText(rest);
                Plugin.customLevelCode = Compression.Compress(Plugin.customLevelJson);
                Plugin.StartCustomLevel();
                break;
            case "body": fighter.Obey(words, rest); break;
            case "npc": hunter.Obey(words); break;
            case "edit": builder.Obey(words); break;
            case "survey": surveyor.Forget(); break;
            case "light": Caretaker.Light(words[1], words[2]); break;
            case "alone": SceneLoader.PlayLevel(File.ReadAllText(rest)); break;
            case "activate": Activation.Send(Number(rest)); break;
            case "say":
                // Only what is no chat command goes out as a message.
                if (!ChatCommandSystem.TryHandle(rest)) MultiplayerSession.SendChat(rest);
                break;
            case "team": TeamSystem.Choose(rest); break;
            case "plaza":
                QVPlazaLink.Ports = [Number(words[1])];
                Settings.SetText(QVPlazaNicknameDialog.NamePref, words[2]);
                QVPlazaLink.Enter();
                break;
            case "presence": (RPCManager.Instance!.ApplicationId, RPCManager.Instance.PublicServers) = (Number(rest), [directory]); break;
            case "hold": ScriptedInput.Hold(Enum.Parse<Key>(rest)); break;
            case "release": ScriptedInput.Release(Enum.Parse<Key>(rest)); break;
            case "watch": watcher.Begin((ushort)Number(rest)); break;
            case "numbers": numbers.Begin(Number(words[1]), Number(words[2]), Number(words[3])); break;
            case "big": MultiplayerSession.Send(new BigPacket(Number(words[2])), (ushort)Number(words[1])); break;
            case "play": pause = Number(rest); break;
            case "state": answers.WriteLine(witness.Report()); break;
            case "quit": EngineCalls.Quit.Call(); break;
            default: throw new ArgumentException($"Nobody knows what \"{line}\" means.");
        }
    }

    /// <summary>Any setting by the name of its field; "\n" begins a line. It holds from the next "create" or "update" on.</summary>
    static void Set(string setting, string value)
    {
        // GetField finds public fields only, and upper and lower case count. The converter belongs
        // to the field's type and reads invariant text, so "1.5" means the same under any regional
        // setting.
        FieldInfo field = typeof(LobbySettings).GetField(setting) ?? throw new ArgumentException($"There is no lobby setting \"{setting}\".");
        field.SetValue(Plugin.lobbySettings, System.ComponentModel.TypeDescriptor.GetConverter(field.FieldType).ConvertFromInvariantString(value.Replace("\\n", "\n")));
    }

    static int Number(string word) => int.Parse(word, CultureInfo.InvariantCulture);

    void LookForLobby()
    {
        if (wanted is not { } wish || !Plugin.CanJoinLobby) return;
        // The known list is searched in each frame, but asked for anew only once in
        // SecondsBetweenLooks.
        if (Plugin.lobbies.Find(l => l.name == wish.Name) is { } lobby)
        {
            // Cleared before joining, or the next frame could join once more.
            wanted = null;
            Plugin.JoinLobby(lobby, wish.Password);
        }
        else if (Time.RealNow >= nextLook)
        {
            nextLook = Time.RealNow + SecondsBetweenLooks;
            Plugin.RefreshLobbies();
        }
    }
}
