/*
 * Runs the intro frame by frame at uneven speed and checks its pictures, its length and the state
 * it leaves. While it plays, game time and sound stand still, so the test adds up the seconds
 * itself.
 */
using Vornak.Engine.Audio;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;
using Vornak.Mobile;

namespace Vornak.Tests.Mobile;

public sealed class IntroTests
{
    /// <summary>The first scene wants its time to run meanwhile.</summary>
    [Fact]
    public void The_intro_shows_every_picture_once_the_machine_keeps_pace_and_leaves_time_and_sound_as_they_were()
    {
        new SceneObject("Intro").Add<QVPostSplashIntro>();
        Image picture = Find.Named("Intro")!.GetAllInChildren<Image>()[^1];
        // Loading the next scene would otherwise remove the intro.
        Find.Named("Intro")!.Keep();
        SceneList.Load("LevelSelect");
        double began = Time.Now;

        // Stalls before it begins hold it back, and later ones leave no picture out.
        for (int i = 0; i < 10; i++) Loop.RunFrame(0.2f);
        Assert.EndsWith("000", picture.Sprite!.Name);
        Played.Run(0.1f);
        HashSet<string> seen = [];
        float seconds = 0;
        for (int frame = 0; QVPostSplashIntro.IsPlaying; frame++)
        {
            seen.Add(picture.Sprite!.Name);
            Assert.Equal((0, true), (Time.Scale, AudioListener.IsPaused));
            float length = frame % 20 == 0 ? 0.5f : 0.02f;
            Loop.RunFrame(length);
            // A stall counts for at most 1/15 s, the time of one picture: 0.5 s adds 0.067, so
            // none is skipped, and 45 pictures take about 3 s.
            seconds += Math.Min(length, 1 / 15f);
        }
        Assert.Equal(45, seen.Count);
        Assert.InRange(seconds, 2.9f, 3.2f);
        Assert.Equal(began, Time.Now, 0.05);
        Assert.Equal((1, false), (Time.Scale, AudioListener.IsPaused));
        Assert.Null(Find.Named("Intro"));
    }
}
