/*
 * Measures how long a level takes to load and what its frames cost afterwards. Play hands the
 * level's text to SceneLoader, runs frames until loading is over, lets 500 more pass and then
 * measures another 500. Town writes a large level as such a text, which the editor and headlamp
 * benches use too.
 */
using System.Diagnostics;
using System.Numerics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;

namespace Vornak.Bench;

/// <summary>The arena, and a town of 2,000 parts with 30 characters near the player, all without a picture.</summary>
static class LevelBench
{
    const int Frames = 500, Houses = 30, HousesInRow = 6, Storey = 12;

    public static void Run()
    {
        Startup.BeforeFirstScene();
        string arena = File.ReadAllText(Path.Combine(Resources.Folder, "levels", "arena.json"));
        Play("The arena, for the first time", arena);
        // The same level again, now without the work that only a first loading has to do.
        Play("The arena", arena);
        Play("The town", Town());
    }

    static void Play(string name, string level)
    {
        Stopwatch watch = Stopwatch.StartNew();
        SceneLoader.PlayLevel(level);
        while (SceneLoader.main!.isLoading) Loop.RunFrame(1 / 60f);
        double loading = watch.Elapsed.TotalSeconds;
        for (int i = 0; i < Frames; i++) Loop.RunFrame(1 / 60f);
        long before = GC.GetAllocatedBytesForCurrentThread();
        // Restarted so that the mean leaves out loading and settling. Each frame is also timed
        // singly, for the longest.
        watch.Restart();
        double longest = 0;
        for (int i = 0; i < Frames; i++)
        {
            long began = Stopwatch.GetTimestamp();
            Loop.RunFrame(1 / 60f);
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(began).TotalMilliseconds);
        }
        double milliseconds = watch.Elapsed.TotalMilliseconds / Frames;
        long allocated = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
        Console.WriteLine($"{name}: {loading:F2} s to load, then {milliseconds:F2} ms, {longest:F1} at most, and {allocated} bytes a frame");
    }

    /// <summary>Rows of houses above each other, one character in each, all of the parts that players build most.</summary>
    public static string Town()
    {
        // Integer division puts the spawn on a floor in the middle: 30 / 6 / 2 * 12 + 1 = 25, one
        // above the floor of the third row, at x = 42.
        List<LevelPart> parts = [new(new(HousesInRow * 7, Houses / HousesInRow / 2 * Storey + 1), 0, "Building/PlayerSpawn") { id = 1 }];
        // Area and Thing read this variable when they are called, so it must be set for a house
        // before its parts are added.
        float floor = 0;
        // Takes the lower left corner, while a part is placed by its middle: x = 0, y = -2, 14
        // wide and 2 high gives (7, -1) on the ground floor.
        void Area(string path, float x, float y, float width, float height) =>
            parts.Add(new(new(x + width / 2, floor + y + height / 2), 0, "Building/" + path) { size = new(width, height) });
        void Thing(string path, float x, float y) => parts.Add(new(new(x, floor + y), 0, "Building/" + path));
        for (int house = 0; house < Houses; house++)
        {
            float x = house % HousesInRow * 14;
            // House 7 is the second in the second row: x = 14, floor = 12.
            floor = house / HousesInRow * Storey;
            Area("WhiteTile", x, -2, 14, 2);
            Area("WhiteTile", x, 4, 10, 0.5f);
            Area("MetalTile", x, 8, 10, 0.5f);
            Area("WhiteTile", x + 12, 0, 0.5f, 2);
            Area("WhiteTileBackground", x, 0, 10, 4);
            Area("WhiteTileBackground", x, 4.5f, 10, 3.5f);
            Area("Platform", x + 10, 2.5f, 2, 0.5f);
            Area("Water", x, -2.5f, 14, 0.5f);
            Area("Text", x + 1, 2, 4, 1);
            // Refers to the text area, so it must directly follow the line that adds it.
            parts[^1].team = "House " + house;
            // Two layers of four, as i / 4 is a whole number: crate 5 stands at x + 2.1 and 1.5
            // above the floor.
            for (int i = 0; i < 8; i++) Thing("Crate", x + 1 + i % 4 * 1.1f, 0.5f + i / 4);
            for (int i = 0; i < 8; i++) Thing("SmallCrate", x + 1 + i % 4, 4.8f + i / 4 * 0.6f);
            for (int i = 0; i < 3; i++) Thing("ExplodingBarrel", x + 6 + i, 5);
            for (int i = 0; i < 4; i++) Thing("Lamp", x + 2 + i % 2 * 5, 3.5f + i / 2 * 4);
            for (int i = 0; i < 30; i++) Thing("Grass", x + i * 0.4f, 0);
            for (int i = 0; i < 2; i++) parts.Add(new(new(x + 5 + i, floor + 9), 0, "Building/Weapon") { id = 12, team = "Pistol" });
            parts.Add(new(new(x + 8, floor + 1), 0, "Enemies/BaseEnemy") { id = 1, activId = 1, team = house % 2 == 0 ? "badguys" : "others" });
        }
        // Each house adds 65 parts, so 30 houses and the spawn make 1,951.
        Console.WriteLine($"{parts.Count} parts");
        return new Level { lightIntensity = 0.7f, lightColor = Vornak.Engine.Graphics.Color.White, hasBackground = true, parts = [.. parts] }.Write();
    }
}
