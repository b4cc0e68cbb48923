using System.Diagnostics;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics.Drawing;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>A file in content/scenes: objects as in a template, side by side in "children".</summary>
sealed record SceneFile(string Name, string File);

/// <summary>
/// A scene on its way. Its objects are made and filled beside the living ones, with all templates that they mention, the
/// templates and sounds in the folders that the scene names in "needs", and the pictures of all of them, so that nothing is
/// read from disk in the middle of play.
/// </summary>
public sealed class SceneLoad
{
    /// <summary>A background load works so long in each frame, in seconds, so that the loading screen keeps moving.</summary>
    internal static double ShareOfFrame = 0.025;

    /// <summary>The same where drawing takes longer than that. The load then works for as long, or it would hardly get on.</summary>
    const double MostOfSlowFrame = 0.1;

    readonly IEnumerator<float> steps;
    readonly bool inBackground;
    SceneObject? top;

    /// <summary>When the work of the last frame was done.</summary>
    long paused = Stopwatch.GetTimestamp();

    internal SceneLoad(SceneFile file, bool inBackground)
    {
        Name = file.Name;
        this.inBackground = inBackground;
        steps = Steps(file);
    }

    public string Name { get; }

    /// <summary>0 to 1.</summary>
    public float Progress { get; private set; }

    /// <summary>The scene is there, or another one was asked for meanwhile.</summary>
    public bool IsDone { get; internal set; }

    /// <summary>True when everything is read.</summary>
    internal bool Advance()
    {
        long began = Stopwatch.GetTimestamp();
        double share = Math.Max(ShareOfFrame, Math.Min(MostOfSlowFrame, Stopwatch.GetElapsedTime(paused, began).TotalSeconds));
        while (steps.MoveNext())
        {
            Progress = Math.Max(Progress, steps.Current);
            if (!inBackground || Stopwatch.GetElapsedTime(began).TotalSeconds <= share) continue;
            paused = Stopwatch.GetTimestamp();
            return false;
        }
        Progress = 1;
        return true;
    }

    IEnumerator<float> Steps(SceneFile file)
    {
        ObjectPlan plan = ObjectPlan.OfScene(file.File);
        foreach (string folder in plan.Needs)
        {
            Resources.LoadAll<Template>(folder);
            foreach (string clip in Resources.PathsOf<AudioClip>(folder))
            {
                Resources.Load<AudioClip>(clip);
                yield return 0;
            }
        }
        List<Action> fills = [];
        top = plan.Build(fills);
        float done = 0;
        foreach (Action fill in fills)
        {
            fill();
            yield return ++done / (fills.Count + Template.Unread.Count) / 2;
        }
        // Templates mention further ones.
        while (Template.Unread.TryDequeue(out Template? template))
        {
            template.Prepare();
            yield return ++done / (done + Template.Unread.Count) / 2;
        }
        if (!GameWindow.IsSeen) yield break;
        foreach (float share in SpritePages.Load()) yield return (1 + share) / 2;
        foreach (float share in Stage.Rehearse()) yield return share;
    }

    internal void MoveInto(Scene scene)
    {
        while (top!.Transform.ChildCount > 0) top.Transform.Child(0).Owner.ComeAlive(scene);
    }
}
