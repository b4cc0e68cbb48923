using System.Reflection;
using Vornak.Engine.Audio;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Xunit.Sdk;

// The game is static, as it has one world.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
[assembly: Vornak.Tests.FreshWorld]

namespace Vornak.Tests;

/// <summary>Every test begins with the world as a launch leaves it, whatever was tested before.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
sealed partial class FreshWorldAttribute : BeforeAfterTestAttribute
{
    /// <summary>Before the first test. The next ones find what is left after another.</summary>
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Begin()
    {
        // Lamps and breath swing by the clock, and no loading screen may last as long as the machine needs.
        Time.Now = 0;
        SceneLoad.ShareOfFrame = double.PositiveInfinity;
        SceneList.Open("", static _ => { });
        foreach (SceneObject kept in SceneList.Kept.Roots.ToArray()) kept.RemoveNow();
        ScriptedInput.Reset();
        Settings.Open(null);
        Time.Scale = 1;
        PhysicsWorld.Gravity = new(0, -25);
        GameWindow.Size = new(1280, 720);
        AudioListener.Volume = 1;
        AudioListener.IsPaused = false;
        foreach (AudioGroup group in (AudioGroup[])[AudioMixer.Game, AudioMixer.Music, AudioMixer.Default])
        {
            group.SetFloat("Pitch", 1);
            group.SetFloat("Cutoff", AudioGroup.Open);
            group.SetFloat("OverallVolume", 0);
        }
        Chance.Seed(1);
        Launch();
    }

    static partial void Launch();

    public override void After(MethodInfo test) => Begin();
}
