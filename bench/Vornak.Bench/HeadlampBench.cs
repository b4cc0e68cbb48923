/*
 * Times the shadow search for eight lamps in two loaded levels. The game loop runs only until the
 * level is loaded; during the measurement the world stands still and only Shadows works, so the
 * figure holds nothing else of a frame.
 */
using System.Numerics;
using Vornak.Engine.Graphics;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Player;

namespace Vornak.Bench;

/// <summary>What walls and crates leave of the light of eight headlamps whose wearers look around, in the arena and in the town.</summary>
static class HeadlampBench
{
    const int Lamps = 8;

    public static void Run()
    {
        Startup.BeforeFirstScene();
        Measure("arena", File.ReadAllText(Path.Combine(Resources.Folder, "levels", "arena.json")));
        Measure("town", LevelBench.Town());
    }

    static void Measure(string name, string level)
    {
        SceneLoader.PlayLevel(level);
        while (SceneLoader.main!.isLoading) Loop.RunFrame(1 / 60f);
        PointLight[] lamps = new PointLight[Lamps];
        for (int i = 0; i < Lamps; i++)
        {
            lamps[i] = new SceneObject("Headlamp").Add<PointLight>();
            (lamps[i].Radius, lamps[i].Angle, lamps[i].StopsAt) = (12, 64, 1 << Layers.Ground);
            // The lamps hang in a row one unit apart, from 4 left of the player to 3 right of him.
            lamps[i].Transform.Position = PlayerScript.player!.bodyScript.Transform.Position + new Vector2(i - Lamps / 2, 0.9f);
        }
        Shadows shadows = new();
        float angle = 0;
        double time = GraphicsBench.Measure(() =>
        {
            // All lamps turn by 3 a frame, so successive searches meet different walls.
            angle += 3;
            foreach (PointLight lamp in lamps)
            {
                // Reach is not told which lamp it is for, so Find must come first for each lamp
                // that shares this object.
                shadows.Find(lamp, Angles.Direction(angle), lamp.Angle / 2);
                for (int bulb = 0; bulb < Shadows.Bulbs; bulb++) shadows.Reach(lamp.Transform.Position + new Vector2(Shadows.BesideMiddle(bulb), 0));
            }
        }, static time => time);
        Table.Line($"Shadows of {Lamps} headlamps in the {name}, a frame", $"{time:0.00} ms", "below 1 ms");
    }
}
