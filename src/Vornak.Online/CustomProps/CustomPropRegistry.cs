/*
 * Holds the catalogue that ties the type id in a level's text to a kind of prop: its data record,
 * its runtime, its palette entry and the fields of its panel. The editor walks the list to build a
 * model of each kind and offer it under its category, while reading a part looks its definition up
 * by id. Both views hold the same definition objects, built once when the class is first
 * initialised. Gates and memory cells come from two helpers, since their kinds differ only in
 * name, runtime and, for memory, inputs and description.
 */
using static Vornak.Levels.LevelEditType.Category;

namespace Vornak.Online;

/// <summary>All kinds of props, in the order of the palette.</summary>
public static class CustomPropRegistry
{
    /// <summary>
    /// The names are appended directly, so the slash at the end is needed: Folder + "hub" gives
    /// "world/editor/hub". Being a constant, it has its value before any static initialiser runs,
    /// and the list below and the helpers it calls can use it. The arsenal, the medical station and
    /// the ammo box have pictures outside this folder and pass their whole path.
    /// </summary>
    const string Folder = "world/editor/";

    /// <summary>
    /// The order of a chain decides where the panel puts each field. The first three get a row
    /// each, the fourth and fifth share one, and so do the sixth and seventh; further ones would
    /// not be shown. The NPC spawner fills all seven, and its empty labels let "Interval / Limit"
    /// name two inputs. A kind with AreaColor has room for five, because the last row stays the
    /// size of the area. Type ids are written into levels: after a rename, old parts count as
    /// unknown. "MP/PlayerDetector" is also spelled out in CustomPropInstance.Read, which maps an
    /// older id to it.
    /// </summary>
    public static IReadOnlyList<CustomPropDefinition> All { get; } =
    [
        new CustomPropDefinition<NpcSpawnerData, NpcSpawnerRuntime>("MP/NpcSpawner", "NPC Spawner", "Spawns configured NPCs during play.", Enemy, Folder + "npc-spawner")
            .Whole("Activation ID", "Signal ID", static d => ref d.activationId)
            .Text("Species", "Random or species name", static d => ref d.species)
            .Text("Weapon", "None, Random or weapon name", static d => ref d.weapon)
            .Number("Interval / Limit", "Seconds", static d => ref d.interval)
            .Whole("", "Limit count", static d => ref d.aliveLimit)
            .Whole("Mode / Team", "0 off / 1 on / 2 on enable", static d => ref d.mode, 0, 2)
            .Text("", "NPC team", static d => ref d.team),
        new CustomPropDefinition<RandomIdRouterData, RandomIdRouterRuntime>(
            "MP/RND", "RND", "Receives an activation signal and forwards it to one random ID from the list.", Trigger, Folder + "rnd")
            .Whole("Activation ID", "Input signal ID", static d => ref d.activationId)
            .Text("Random IDs", "3,4,5", static d => ref d.outputIds),
        new CustomPropDefinition<HubData, HubRuntime>(
            "MP/Hub", "Hub", "Copies every input signal to all output IDs, separated by commas or semicolons.", Trigger, Folder + "hub")
            .Whole("Activation ID", "Input signal ID", static d => ref d.activationId)
            .Text("Output IDs", "3,4,5 or 3;4;5", static d => ref d.outputIds),
        new CustomPropDefinition<ArsenalData, ArsenalRuntime>("MP/Arsenal", "Arsenal", "Lets players choose a weapon.", Misc, "world/arsenal")
            .Number("Radius", "Units", static d => ref d.radius, 0.5f)
            .Text("Weapons", "All or comma-separated weapon names", static d => ref d.weapons)
            .Text("Ammo", "Pistol;rifle;heavy;grenades", static d => ref d.ammo),
        new CustomPropDefinition<MedicalStationData, MedicalStationRuntime>(
            "MP/MedicalStation", "Medical Station", "Fully heals and extinguishes a player. One time use 1 - on, 0 - off; cooldown in seconds", Misc, "world/medical-station")
            .Switch("One time use", static d => ref d.oneTimeUse, "0 - off, 1 - on")
            .Whole("Cooldown", "Seconds", static d => ref d.cooldown),
        new CustomPropDefinition<AmmoBoxData, AmmoBoxRuntime>(
            "MP/AmmoBox", "Ammo Box", "Refills reserve ammo. 0 = pistol, 1 = rifle, 2 = heavy, 3 = grenades", Misc, "world/ammo-box")
            .Whole("Ammo type", "0 = pistol, 1 = rifle, 2 = heavy, 3 = grenades", static d => ref d.ammoType, 0, 3)
            .Whole("Amount", "Rounds per use", static d => ref d.amount, 1, AmmoBoxRuntime.MostAmount)
            .Switch("One time use", static d => ref d.oneTimeUse, "0 - off, 1 - on per player")
            .Whole("Cooldown", "Seconds", static d => ref d.cooldown),
        new CustomPropDefinition<NoPvpZoneData, NoPvpZoneRuntime>(
            "MP/NoPvpZone", "No PvP Zone",
            "Blocks PvP damage in this area. Empty team protects everyone. Otherwise use a team ID, color or name. Can be disabled.", Trigger, Folder + "area") { AreaColor = new(0.2f, 0.8f, 1) }
            .Text("Team", "Empty = everyone; ID, color or name", static d => ref d.team)
            .Whole("Activation ID", "0 = no activation", static d => ref d.activationId),
        new CustomPropDefinition<PlayerDetectorData, PlayerDetectorRuntime>(
            "MP/PlayerDetector", "Player Detector",
            "Mode 0: pulse for each player entering/leaving. Mode 1: pulse for first entry / last exit. Mode 2: Out Enter HIGH while occupied, Out Leave HIGH while empty. Empty team = everyone; otherwise team ID, color or name.",
            Trigger, Folder + "area") { AreaColor = new(1, 0.55f, 0.15f) }
            .Id("Out Enter", static d => ref d.outAdd, "Activation ID; -1 = disabled")
            .Id("Out Leave", static d => ref d.outRemove, "Activation ID; -1 = disabled")
            .Text("Team", "Empty = everyone; ID, color or name", static d => ref d.team)
            .Whole("Mode", "0 = each; 1 = first/last; 2 = HIGH", static d => ref d.mode, 0, 2),
        new CustomPropDefinition<ActivateOnStartData, ActivateOnStartRuntime>(
            "MP/ActivateOnStart", "Activate On Start", "Sends one activation pulse to Output ID when the level starts.", Trigger, Folder + "activate-on-start")
            .Id("Output ID", static d => ref d.output, "Activation ID; -1 = disabled"),
        new CustomPropDefinition<RestartLevelData, RestartLevelRuntime>(
            "MP/RestartLevel", "Restart Level", "Restarts the level on activation. Mode 0 resets player scores; mode 1 keeps player scores.", Trigger, Folder + "restart-level")
            .Whole("Activation ID", "Input signal ID", static d => ref d.activationId)
            .Switch("Mode", static d => ref d.mode, "0 = reset scores; 1 = keep scores"),
        new CustomPropDefinition<MessageData, MessageRuntime>(
            "MP/Message", "Message", "Sends the specified message to chat as SYSTEM on activation. Supports &lt;color=red&gt;text&lt;/color&gt; tags.", Trigger, Folder + "message")
            .Whole("Activation ID", "Input signal ID", static d => ref d.activationId)
            .Text("Message", "System message text", static d => ref d.message),
        new CustomPropDefinition<ConstantGateData, ConstantGateRuntime>(
            "MP/Logic/CONST", "CONST", "Constant logical level. Value 1 emits Output every logic tick; 0 stays LOW.", Trigger, Folder + "logic-const")
            .Id("Output", static d => ref d.output)
            .Switch("Value", static d => ref d.value),
        new CustomPropDefinition<ClockSignalData, ClockSignalRuntime>(
            "MP/Logic/CLOCK", "CLOCK", "Square-wave clock. Period is a full LOW+HIGH cycle in seconds.", Trigger, Folder + "logic-clock")
            .Id("Output", static d => ref d.output)
            .Number("Period", "Seconds", static d => ref d.period, 0.04f)
            .Switch("Initial HIGH", static d => ref d.initialHigh),
        new CustomPropDefinition<NotGateData, NotGateRuntime>(
            "MP/Logic/NOT", "NOT", "Logical inverter. Emits Output every logic tick while Input is LOW.", Trigger, Folder + "logic-not")
            .Id("Input", static d => ref d.input)
            .Id("Output", static d => ref d.output),
        Gate<AndGateRuntime>("AND"),
        Gate<OrGateRuntime>("OR"),
        Gate<XorGateRuntime>("XOR"),
        Gate<XnorGateRuntime>("XNOR"),
        Gate<NandGateRuntime>("NAND"),
        Gate<NorGateRuntime>("NOR"),
        new CustomPropDefinition<EdgeDetectorData, EdgeDetectorRuntime>(
            "MP/Logic/EDGE", "EDGE", "Converts a logical level into one Activation pulse. Mode: 0 rising, 1 falling, 2 both.", Trigger, Folder + "logic-edge")
            .Id("Input", static d => ref d.input)
            .Id("Output", static d => ref d.output)
            .Whole("Mode", "0 rise / 1 fall / 2 both", static d => ref d.mode, 0, 2),
        Memory<DFlipFlopData, DFlipFlopRuntime>("DFF", "D FLIP-FLOP", "Rising-edge D flip-flop. Q samples D when CLK changes LOW to HIGH.",
            static memory => memory.Id("D", static d => ref d.d).Id("CLK", static d => ref d.clock)),
        Memory<TFlipFlopData, TFlipFlopRuntime>("TFF", "T FLIP-FLOP", "Rising-edge T flip-flop. Toggles Q on a CLK edge while T is HIGH.",
            static memory => memory.Id("T", static d => ref d.t).Id("CLK", static d => ref d.clock)),
        Memory<SrLatchData, SrLatchRuntime>("SR", "SR LATCH",
            "SR memory latch. S sets Q, R resets Q. If both are HIGH, the previous state is kept.\nTo remember that a button was pressed: S = the button's ID, Q = an ID that nothing else uses.",
            static memory => memory.Id("S", static d => ref d.set).Id("R", static d => ref d.reset)),
        Memory<JkFlipFlopData, JkFlipFlopRuntime>("JK", "JK FLIP-FLOP", "Rising-edge JK flip-flop: 00 hold, 01 reset, 10 set, 11 toggle.",
            static memory => memory.Id("J", static d => ref d.j).Id("K", static d => ref d.k).Id("CLK", static d => ref d.clock)),
        new CustomPropDefinition<LampColorChangerData, LampColorChangerRuntime>(
            "MP/LampColorChanger", "Lamp Color Changer", "Changes the color of all lamps with the specified ID when activated.", Trigger, Folder + "lamp-color-changer")
            .Whole("Activation ID", "Signal ID", static d => ref d.activationId)
            .Whole("Lamp ID", "Level lamp ID", static d => ref d.lampId)
            .Text("Color", "#RRGGBB or #RRGGBBAA", static d => ref d.color)
            .Number("Delay", "Seconds", static d => ref d.delay),
        new CustomPropDefinition<LampIntensityChangerData, LampIntensityChangerRuntime>(
            "MP/LampIntensityChanger", "Lamp Intensity Changer", "Changes the intensity of all lamps with the specified ID when activated.", Trigger, Folder + "lamp-intensity-changer")
            .Whole("Activation ID", "Signal ID", static d => ref d.activationId)
            .Whole("Lamp ID", "Level lamp ID", static d => ref d.lampId)
            .Number("Intensity", "Brightness", static d => ref d.intensity)
            .Number("Delay", "Seconds", static d => ref d.delay),
    ];

    /// <summary>Whatever the letter case.</summary>
    public static CustomPropDefinition? Find(string typeId) => byId.GetValueOrDefault(typeId);

    /// <summary>
    /// Must stay below All, because static initialisers run from top to bottom and this one reads
    /// the finished list. While All is being built, this field is still null, so nothing called
    /// from there may use Find. Ids that differ only in letter case count as the same: "mp/hub"
    /// finds "MP/Hub", and adding both to the list would make ToDictionary throw, which fails the
    /// initialisation of the whole class. An id that is not in the list gives null, on which
    /// CustomPropInstance keeps the text as it was read.
    /// </summary>
    static readonly Dictionary<string, CustomPropDefinition> byId = All.ToDictionary(static d => d.TypeId, StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// The name serves as the label and also makes up the id and the picture: "XOR" gives
    /// "MP/Logic/XOR" and "world/editor/logic-xor". Giving a gate another name therefore changes
    /// the id that levels refer to. The gates share one data record, so only the id and the runtime
    /// tell them apart. Each accessor returns a reference to the field itself rather than a copy of
    /// its value, which is why it must point at a real field and not at an ordinary property.
    /// </summary>
    static CustomPropDefinition<BinaryLogicGateData, TRuntime> Gate<TRuntime>(string name) where TRuntime : BinaryLogicGateRuntime, new() =>
        new CustomPropDefinition<BinaryLogicGateData, TRuntime>(
            $"MP/Logic/{name}", name,
            $"{name} logic gate. HIGH means its Activation ID is received every logic tick.\nA button is HIGH only for a moment: give each button an SR LATCH, and type the latch's Q here.",
            Trigger, $"{Folder}logic-{name.ToLowerInvariant()}")
            .Id("Input A", static d => ref d.inputA)
            .Id("Input B", static d => ref d.inputB)
            .Id("Output", static d => ref d.output);

    /// <summary>
    /// Here the id and the picture come from the type, not from the name: "DFF" gives
    /// "MP/Logic/DFF" and "world/editor/logic-dff", while "D FLIP-FLOP" is only shown. The inputs
    /// are added before the common outputs, so they stand first in the panel, and withInputs has to
    /// return the definition for the chain to go on. With two inputs, Q takes the third row, and /Q
    /// shares the next with Initial Q. The three inputs of JK push Q and /Q into the shared row and
    /// leave Initial Q alone in the last, six fields of the seven that fit.
    /// </summary>
    static CustomPropDefinition<TData, TRuntime> Memory<TData, TRuntime>(
        string type, string name, string description, Func<CustomPropDefinition<TData, TRuntime>, CustomPropDefinition<TData, TRuntime>> withInputs)
        where TData : MemoryData, new() where TRuntime : MemoryRuntime<TData>, new() =>
        withInputs(new($"MP/Logic/{type}", name, description, Trigger, $"{Folder}logic-{type.ToLowerInvariant()}"))
            .Id("Q", static d => ref d.q)
            .Id("/Q", static d => ref d.notQ)
            .Switch("Initial Q", static d => ref d.initialQ);
}
