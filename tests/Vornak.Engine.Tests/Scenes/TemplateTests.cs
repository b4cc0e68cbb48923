/*
 * Tests how JSON templates become living objects. A test writes files through ContentFixture,
 * fetches a Template by name, creates copies and inspects their fields, references and tree, along
 * with the warnings in Reports. Part, Habit and Creature offer fields of many kinds to fill:
 * numbers, texts, enums, vectors, colours, references, arrays and nested lists. Wolf is the common
 * base, used directly, extended by variants and nested in another template.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Tests.Scenes;

public sealed class TemplateTests : IDisposable
{
    readonly ContentFixture content = new();

    public void Dispose() => content.Dispose();

    public enum Mood { Calm, Angry }

    public class Habit
    {
        public string name = "";
        public float strength = 1;
        public Part? target;
    }

    public class Part : Component
    {
        public float weight;
        public SceneObject? holder;
    }

    public class Creature : Component
    {
        /// <summary>
        /// The starting value differs from the 80 in Wolf, so a field that was not read would show.
        /// </summary>
        public float health = 50;
        public int lives;
        public bool swims;
        public string cry = "";
        public Mood mood;
        public Vector2 offset;
        public Color color;
        public Part? head;
        public Transform? eye;
        public Part?[] parts = [];
        public List<Habit> habits = [];
        public Template? young;
        /// <summary>
        /// A property, filled from the lower-case key "speed" just as fields are.
        /// </summary>
        public float Speed { get; set; } = 3;

        internal string seenWhenCreated = "";

        /// <summary>
        /// Records what is visible during Created: values, name, position and references must be
        /// ready by then. The last two numbers count the Parts below this object and in the whole
        /// scene.
        /// </summary>
        protected internal override void Created() =>
            seenWhenCreated = $"{health} {Owner.Name} {Transform.Position.X} {head?.weight} {GetAllInChildren<Part>(true).Length} {Find.All<Part>(true).Length}";
    }

    /// <summary>
    /// Paths to other objects start at the component's own object, a leading "/" starts at the top
    /// of the template, and ".." is the parent. "young" names the template itself, which must
    /// resolve to it without creating wolves inside wolves.
    /// </summary>
    const string Wolf = """
        {
          "tag": "Body", "layer": "Entity",
          "components": [
            { "type": "Creature", "health": 80, "lives": 2, "swims": true, "cry": "animals/wolf", "mood": "angry", "offset": [1, -2.5],
              "color": "#ff0000", "head": "Neck/Head", "eye": "/Neck/Head/Eye", "parts": ["Neck/Head", "Tail"], "speed": 7,
              "habits": [{ "name": "bites", "strength": 4, "target": "Neck/Head" }, { "name": "howls" }], "young": "Wolf" }
          ],
          "children": [
            { "name": "Neck", "position": [0, 1], "angle": 30, "children": [
              { "name": "Head", "scale": [-1, 1], "components": [{ "type": "Part", "weight": 5, "holder": ".." }], "children": [{ "name": "Eye" }] }] },
            { "name": "Tail", "active": false, "z": 2, "components": [{ "type": "Part" }] }
          ]
        }
        """;

    [Fact]
    public void A_template_becomes_a_whole_living_object()
    {
        content.Write("templates/Wolf.json", Wolf);
        Template template = Template.Named("wolf");
        SceneObject wolf = template.Create(new(4, 2), 90), other = template.Create(Vector2.Zero);
        Creature creature = wolf.Get<Creature>()!;

        Assert.Empty(content.Reports);
        // Health 80, x 4 and a head weighing 5. Both counts are 2, for Head and the sleeping Tail:
        // the template's own Parts are not in the scene count, and the second copy does not exist
        // yet.
        Assert.Equal("80 Wolf(Clone) 4 5 2 2", creature.seenWhenCreated);
        Assert.Equal((2, true, "animals/wolf", Mood.Angry, new Vector2(1, -2.5f), new Color(1, 0, 0), 7f),
            (creature.lives, creature.swims, creature.cry, creature.mood, creature.offset, creature.color, creature.Speed));
        Assert.Equal((new Vector2(4, 2), 90, "Body", 7), (wolf.Transform.Position, wolf.Transform.Angle, wolf.Tag, wolf.Layer));

        // References stay inside each copy.
        SceneObject head = wolf.Transform.Find("Neck/Head")!.Owner;
        Assert.Same(head.Get<Part>(), creature.head);
        Assert.Same(head.Transform.Child(0), creature.eye);
        Assert.Same(head.Transform.Parent!.Owner, creature.head!.holder);
        Assert.Equal([creature.head, wolf.Transform.Find("Tail")!.Owner.Get<Part>()], creature.parts);
        Assert.Same(creature.head, creature.habits[0].target);
        Assert.NotSame(creature.habits[0], other.Get<Creature>()!.habits[0]);
        Assert.Same(template, creature.young);

        // Switched-off parts stay asleep, and the template itself is found by no search.
        Assert.False(wolf.Transform.Find("Tail")!.Owner.IsActive);
        Assert.Equal([wolf, other], Find.All<Creature>().Select(c => c.Owner));
        Assert.Same(wolf, Find.WithTag("Body"));
        // A search that begins at the template does reach its parts.
        Assert.Equal(5, template.GetInChildren<Part>()!.weight);

        // Below a parent, the copy takes its place and turn.
        SceneObject puppy = template.Create(wolf.Transform);
        Assert.Equal((Vector2.Zero, 0), (puppy.Transform.LocalPosition, puppy.Transform.LocalAngle));
    }

    [Fact]
    public void A_variant_states_only_how_it_differs()
    {
        content.Write("templates/Wolf.json", Wolf);
        // Components are matched by type and children by name. Creature changes its lives to 9 and
        // keeps health 80, while Part is new on the top object. Tail is changed in place, Scarf
        // and Friend are added at the end, and "swap" turns "animals/wolf" into "snow/wolf".
        content.Write("templates/Snow/Fox.json", """
            {
              "extends": "Wolf", "swap": { "animals/": "snow/" },
              "components": [{ "type": "Creature", "lives": 9 }, { "type": "Part", "weight": 1 }],
              "children": [
                { "name": "Tail", "active": true, "components": [{ "type": "Part", "weight": 3 }] },
                { "name": "Scarf" },
                { "name": "Friend", "extends": "Wolf", "position": [7, 0] }
              ]
            }
            """);
        SceneObject fox = Template.Named("Snow/Fox").Create(Vector2.Zero);
        Creature creature = fox.Get<Creature>()!;

        Assert.Empty(content.Reports);
        Assert.Equal(("Fox(Clone)", 80, 9, "snow/wolf"), (fox.Name, creature.health, creature.lives, creature.cry));
        Assert.Equal(["Neck", "Tail", "Scarf", "Friend"], Enumerable.Range(0, 4).Select(i => fox.Transform.Child(i).Owner.Name));
        Assert.Equal(3, fox.Transform.Find("Tail")!.Owner.Get<Part>()!.weight);
        Assert.True(fox.Transform.Find("Tail")!.Owner.IsActive);

        // A variant of a variant: "remove" takes out an inherited child, and the others keep their
        // order.
        content.Write("templates/Snow/Stump.json", """{ "extends": "Snow/Fox", "children": [{ "name": "Tail", "remove": true }] }""");
        Transform stump = Template.Named("Snow/Stump").Create(Vector2.Zero).Transform;
        Assert.Equal(["Neck", "Scarf", "Friend"], Enumerable.Range(0, 3).Select(i => stump.Child(i).Owner.Name));

        // A template inside a template keeps its own paths.
        Creature friend = fox.Transform.Find("Friend")!.Owner.Get<Creature>()!;
        // The swap of Fox does not reach into Friend, and Friend's "/Neck/Head/Eye" starts at
        // Friend, not at the fox.
        Assert.Equal("animals/wolf", friend.cry);
        Assert.Same(fox.Transform.Find("Friend/Neck/Head/Eye"), friend.eye);
    }

    [Fact]
    public void Each_fault_is_one_warning_and_the_rest_is_loaded()
    {
        // Nearly each line holds a fault of another kind. "eye" and "cry" are right and must be
        // filled in spite of the faults around them.
        content.Write("templates/Bad.json", """
            {
              "colour": 1,
              "components": [
                { "type": "Creature", "helth": 5,
                  "lives": "many",
                  "mood": "sleepy",
                  "young": "Cub",
                  "head": "Nose",
                  "eye": "Body",
                  "parts": ["Body"],
                  "cry": "woof" },
                { "type": "Criature" }
              ],
              "children": [{ "name": "Body", "layer": "Sky", "active": "yes", "children": { "name": "Nail" } }]
            }
            """);
        // Worse builds on the faulty file, yet the faults inherited from Bad must not be reported
        // a second time.
        content.Write("templates/Worse.json", """{ "extends": "Bad", "components": [{ "type": "Creature", "health": 1 }] }""");
        // This template contains itself and has to be refused with a warning, since building it
        // would never end.
        content.Write("templates/Round.json", """{ "children": [{ "name": "Part", "extends": "Round" }] }""");
        content.Write("templates/Broken.json", "{\n  \"name\": \n}");
        SceneObject bad = Template.Named("Bad").Create(Vector2.Zero);
        Template.Named("Worse").Create(Vector2.Zero);
        Template.Named("Round").Create(Vector2.Zero);
        Template.Named("Broken").Create(Vector2.Zero);

        Assert.Equal("woof", bad.Get<Creature>()!.cry);
        Assert.Equal("Body", bad.Get<Creature>()!.eye!.Owner.Name);
        Assert.Equal([
            "templates/Bad.json:2: an object has no 'colour'",
            "templates/Bad.json:12: there is no component 'Criature'",
            "templates/Bad.json:14: components and children are written as [ … ]",
            "templates/Bad.json:14: there is no layer 'Sky'",
            "templates/Bad.json:14: 'active' is true or false",
            "templates/Bad.json:4: Creature has no field 'helth'",
            "templates/Bad.json:5: Creature.lives cannot be 'many'",
            "templates/Bad.json:6: Creature.mood cannot be 'sleepy'",
            "templates/Bad.json:7: Creature.young: there is no Template 'Cub'",
            "templates/Bad.json:8: Creature.head: there is no object 'Nose'",
            "templates/Bad.json:10: Creature.parts[0]: 'Body' has no Part",
            "templates/Round.json:1: 'Round' cannot be a part of itself",
        ], content.Reports.SkipLast(1));
        Assert.StartsWith("templates/Broken.json:3: ", content.Reports[^1]);
    }
}
