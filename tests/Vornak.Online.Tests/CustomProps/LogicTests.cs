using System.Numerics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Online;
using Vornak.World;
using static Vornak.Tests.CustomProps.PropLevels;

namespace Vornak.Tests.CustomProps;

/// <summary>Circuits in levels that are played, step by step.</summary>
public sealed class LogicTests
{
    /// <summary>Notes the steps in which it hears its number, and counts them before anything else acts.</summary>
    [Order(-1000)]
    sealed class Listener : Component, ILogicTickNode
    {
        public int id;
        public readonly List<int> Steps = [];
        public int Now { get; private set; }

        /// <summary>In these steps somebody presses buttons.</summary>
        public readonly Dictionary<int, int[]> Presses = [];

        protected internal override void Step()
        {
            foreach (int pressed in Presses.GetValueOrDefault(++Now, [])) Activation.Send(pressed);
        }

        /// <summary>Only logic hears a number in each step in which it is high.</summary>
        void ILogicTickNode.LogicEvaluate() { }

        public void Activate(int sent)
        {
            if (sent == id) Steps.Add(Now);
        }
    }

    /// <summary>The steps in which the number is heard, in a level that is played for so many.</summary>
    static List<int> Heard(int id, int steps, Dictionary<int, int[]>? presses, params LevelPart[] parts)
    {
        Listener listener = null!;
        LevelHooks.Build.Attach(9, end: (ref _, _, ref _) =>
        {
            SceneObject made = new("Listener") { Tag = Activation.Tag };
            listener = made.Add<Listener>();
            listener.id = id;
            foreach ((int step, int[] pressed) in presses ?? []) listener.Presses[step] = pressed;
        });
        try { Played.Begin(new Level { parts = [new(new(0, -1), 0, "Building/WhiteTile") { size = new(40, 2) }, .. parts] }.Write()); }
        finally { LevelHooks.Build.Detach(9); }
        while (listener.Now < steps) Loop.RunFrame(0.02f);
        return [.. listener.Steps.Where(s => s <= steps)];
    }

    static IEnumerable<int> Steps(int from, int to) => Enumerable.Range(from, to - from + 1);

    /// <summary>One input is high in the second step, the other in the third, both in the fourth.</summary>
    [Theory]
    [InlineData("AND", "4")]
    [InlineData("OR", "234")]
    [InlineData("XOR", "23")]
    [InlineData("XNOR", "145")]
    [InlineData("NAND", "1235")]
    [InlineData("NOR", "15")]
    public void A_gate_answers_what_it_is_called(string gate, string high)
    {
        List<int> heard = Heard(9, 5, new() { [2] = [1], [3] = [2], [4] = [1, 2] }, Prop("Logic/" + gate, ("Input A", 1), ("Input B", 2), ("Output", 9)));
        Assert.Equal(high, string.Concat(heard));
    }

    [Fact]
    public void Each_gate_takes_one_step()
    {
        // A press counts for one; all ten invert it.
        LevelPart[] row = [.. Steps(1, 10).Select(static i => Prop("Logic/NOT", ("Input", i), ("Output", i + 1)))];
        List<int> heard = Heard(11, 60, new() { [30] = [1] }, row);
        Assert.Equal([30 + 9], heard.Where(static step => step > 20));
    }

    [Fact]
    public void A_flip_flop_halves_a_clock_and_a_restart_begins_anew()
    {
        LevelPart[] parts =
        [
            Prop("Logic/CLOCK", ("Output", 1), ("Period", 0.2f)),
            Prop("Logic/CONST", ("Output", 2)),
            Prop("Logic/TFF", ("T", 2), ("CLK", 1), ("Q", 3)),
            Prop("Logic/EDGE", ("Input", 3), ("Output", 4)),
        ];
        List<int> clock = Heard(1, 100, null, parts), halved = Heard(4, 100, null, parts);
        Assert.Equal(Steps(1, 100).Where(static s => s / 5 % 2 == 1), clock);
        Assert.Equal([7, 27, 47, 67, 87], halved);
        Assert.Equal(halved, Heard(4, 100, null, parts));
    }

    /// <summary>Numbers 1 to 3 go to its inputs. It is set in the second step, and Q tells how it goes on.</summary>
    [Theory]
    [InlineData("DFF", "D CLK", "2:12 4:1 6:2", "2345")]
    [InlineData("SR", "S R", "2:1 4:12 6:2 8:12", "2345")]
    [InlineData("JK", "J K CLK", "2:13 3:23 4:3 6:123 8:123 9:2", "234589")]
    public void Memory_changes_when_it_should(string type, string inputs, string presses, string high)
    {
        IEnumerable<(string, object)> values = inputs.Split(' ').Select(static (label, i) => (label, (object)(i + 1)));
        List<int> heard = Heard(9, 9, presses.Split(' ').ToDictionary(static p => p[0] - '0', static p => p[2..].Select(static id => id - '0').ToArray()),
            Prop("Logic/" + type, [.. values, ("Q", 9)]));
        Assert.Equal(high, string.Concat(heard));
    }

    /// <summary>The builder's first machine: each button is kept, and the door opens when both were pressed.</summary>
    [Fact]
    public void A_door_waits_for_both_buttons_and_opens_once()
    {
        LevelPart door = new(new(10, 2), 0, "Building/Door") { id = 5, size = new(1, 4), force = new(10, 6), activId = 5 };
        Heard(5, 20, new() { [10] = [1] }, door,
            Prop("Logic/SR", ("S", 1), ("Q", 3)), Prop("Logic/SR", ("S", 2), ("Q", 4)), Prop("Logic/AND", ("Input A", 3), ("Input B", 4), ("Output", 5)));
        DoorScript opening = Find.First<DoorScript>()!;
        bool isClosed = opening.followingFirstPoint;
        Activation.Send(2);
        Played.Run(1);
        Assert.Equal(!isClosed, opening.followingFirstPoint);
    }

    /// <summary>Strangers build levels too.</summary>
    [Theory]
    [InlineData(5000, "{1}")]
    [InlineData(40, "{1},{2}")]
    public void Hubs_without_end_neither_stop_nor_crash_the_game(int count, string outputs)
    {
        LevelPart[] row =
        [
            .. Steps(1, count).Select(i => Prop("Hub", ("Activation ID", 2 * i), ("Output IDs", string.Format(outputs, 0, 2 * i + 2, 2 * i + 3)))),
            .. Steps(1, outputs.Length > 3 ? count : 0).Select(static i => Prop("Hub", ("Activation ID", 2 * i + 1), ("Output IDs", $"{2 * i + 2},{2 * i + 3}"))),
        ];
        long before = Environment.TickCount64;
        List<int> heard = Heard(2 * count + 2, 10, new() { [5] = [2] }, row);
        if (count > 1000) Assert.Equal([5], heard);
        Assert.InRange(Environment.TickCount64 - before, 0, 10_000);
    }
}
