using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Player;
using Vornak.World;

namespace Vornak.Tools.Levels;

/// <summary>Plays levels in the window of the game and takes a picture of each room, and one of the whole level.</summary>
sealed class Painting : Component
{
    /// <summary>Until things lie where they fall and the picture has its resting colours.</summary>
    const float SecondsToSettle = 2;

    IReadOnlyList<(Level Level, Mission Mission)> levels = [];
    string folder = "";

    public static void Make(IReadOnlyList<(Level, Mission)> levels, string folder)
    {
        GameWindow.Open("Levels");
        Painting painting = new SceneObject("Painting").Add<Painting>();
        painting.Owner.Keep();
        (painting.levels, painting.folder) = (levels, folder);
        // Pictures look the same all year round.
        Settings.SetInt("seasonalHats", 0);
        painting.StartRoutine(painting.PaintAll());
        GameRun.Play();
    }

    IEnumerator<Wait> PaintAll()
    {
        foreach ((Level level, Mission mission) in levels)
        {
            SceneLoader.Ensure().LoadScene(mission.Scene);
            yield return Wait.Until(static () => !SceneLoader.main!.isLoading && SceneLoader.main.fadeAmount == 0);
            // Nothing rests, however far the camera goes, and nobody acts.
            ResourceManager.maxDistance = ObjectUnloader.dist = ObjectUnloader.distTwo = float.PositiveInfinity;
            foreach (ObjectUnloader thing in Find.All<ObjectUnloader>()) thing.CheckDistance();
            foreach (AIScript brain in Find.All<AIScript>(includeInactive: true)) brain.Active = false;
            yield return Wait.Seconds(SecondsToSettle);
            foreach (Canvas canvas in Find.All<Canvas>()) canvas.Active = false;
            CameraFollow.cam!.active = false;
            Camera camera = Camera.Main!;
            foreach (Frame frame in mission.Frames)
            {
                camera.Transform.Position = frame.Pos;
                yield return Wait.Frame;
                yield return Wait.EndOfFrame;
                Pixels.OfWindow()!.Save(Path.Combine(folder, $"{mission.Scene}-{frame.Name}.png"));
            }
            Box all = level.Whole;
            camera.Transform.Position = all.Middle;
            camera.ViewHeight = MathF.Max(all.Height, all.Width / camera.Aspect) / 2 + 1;
            yield return Wait.Frame;
            yield return Wait.EndOfFrame;
            Pixels.OfWindow()!.Save(Path.Combine(folder, $"{mission.Scene}.png"));
        }
        GameRun.End();
    }
}
