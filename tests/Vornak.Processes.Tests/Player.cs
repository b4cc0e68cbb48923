using System.Text.Json;
using System.Text.RegularExpressions;

namespace Vornak.Tests.Processes;

/// <summary>One game without a window that does what the test says.</summary>
public sealed partial class Player(string name, PartyProcess process)
{
    public sealed record Count(int Different, int MoreThanOnce);

    /// <summary>A player in the level.</summary>
    public sealed record Body(string Character, float X, float Y, bool IsRight);

    /// <summary>What the player sees.</summary>
    /// <param name="Speeds">Of the player whom he watches, sideways, in each frame since then.</param>
    /// <param name="Chat">Its last lines, with their speakers.</param>
    /// <param name="Plaza">Who else is there, and where.</param>
    /// <param name="Halts">How often the machine has held up the game, so far.</param>
    public sealed record View(
        string Status, bool IsHosting, bool IsInLobby, string ActiveTransport, ushort Id, Dictionary<ushort, string> Names, Dictionary<ushort, int> Pings,
        List<string> Scenes, bool IsLoading, string Level, string Settings, Dictionary<ushort, Count> Numbers,
        Dictionary<ushort, Body> Bodies, List<float> Speeds, int Halts, Fight? Fight, Survey World, Surroundings Place, Hunt Hunt, Workshop? Editor, Dictionary<string, float>? Plaza, string[] Chat, int Errors, int Megabytes);

    /// <summary>What has happened to the player since the test last said "forget". Wounds are by the place of the limb.</summary>
    /// <param name="OwnWounds">Of this player; the others were made here in somebody else.</param>
    /// <param name="HurtBy">The number of the last player who did.</param>
    public sealed record Fight(
        bool IsAlive, bool Lies, bool Drives, float Health, float MaxHealth, float Lost, string[] Weapons, int[] OwnWounds, int[] MadeWounds, string[] Cracks, ushort HurtBy,
        int Deaths, int Falls, int Kills, int Landings, ushort Watches, string Self);

    /// <summary>A loose thing of the level.</summary>
    /// <param name="Way">Length of all its movements since the test last said "survey".</param>
    /// <param name="IsOwn">It began to move because of this player, who did not wait for the host.</param>
    public sealed record Thing(string Id, float X, float Y, float Angle, bool IsAwake, bool Simulated, float Way, bool IsOwn);

    /// <param name="Snapshots">Sent by this player, and things told of in them.</param>
    public sealed record Survey(Dictionary<ulong, Thing> Things, int Snapshots, int States);

    /// <summary>Doors, lamps and fires by their places.</summary>
    /// <param name="Names">Of all things of the level, as a number.</param>
    /// <param name="Weapons">On the ground, with their cartridges.</param>
    /// <param name="Shatters">Lamps that broke before this player's eyes.</param>
    public sealed record Surroundings(
        string Names, string[] Doors, int UsedButtons, int Locks, string[] Lamps, string[] Fires, string[] Weapons, float Gravity, float Rain, string Kills, bool IsFinished, int Shatters);

    /// <param name="Places">Of all limbs, x and y by turns.</param>
    /// <param name="Lost">Limbs by their places in the list, like the burning ones.</param>
    /// <param name="Wounds">Bullet holes in each limb.</param>
    /// <param name="Parts">Names of all that can be held and pushed, as a number.</param>
    public sealed record Npc(
        string Species, bool IsShown, bool IsAlive, float Health, int State, bool IsThinking, float[] Places, int[] Lost, int[] Burning, string Weapon, int[] Wounds, ulong Parts);

    /// <param name="Npcs">By their names, which all machines find for themselves.</param>
    /// <param name="Bleeding">Fresh wounds.</param>
    public sealed record Hunt(Dictionary<string, Npc> Npcs, int WeaponsOnGround, int Bleeding);

    /// <summary>The level editor, once it is shared.</summary>
    /// <param name="Sum">Of the whole level.</param>
    /// <param name="First">Places and angles of the first parts.</param>
    public sealed record Workshop(int Revision, string Sum, int Parts, bool CanEdit, bool IsConfirmed, string[] First);

    public string Name => name;
    public PartyProcess Process => process;

    public void Does(string order) => process.Say(order);

    public View Sees()
    {
        process.Say("state");
        return JsonSerializer.Deserialize<View>(process.WaitForLine(Report()))!;
    }

    /// <summary>In the chat.</summary>
    public bool HasRead(string text) => Sees().Chat.Any(line => line.Contains(text));

    /// <summary>Gives him time in his own game, which a busy machine slows down. Whatever he was told before has begun by then.</summary>
    public void Plays(int frames)
    {
        Does($"play {frames}");
        Sees();
    }

    [GeneratedRegex("^{\"Status\"")]
    private static partial Regex Report();
}
