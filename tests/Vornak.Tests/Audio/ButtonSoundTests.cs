/*
 * Checks when a control with a ButtonSound is heard, by running frames by hand and counting audio
 * sources. The constructor stops the world's time and sets the game's pitch to 0, so a sound that
 * followed either would fail the tests.
 */
using Vornak.Audio;
using Vornak.Engine.Audio;
using Vornak.Engine.Interface;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Audio;

public sealed class ButtonSoundTests
{
    readonly SceneObject control;

    public ButtonSoundTests()
    {
        SceneList.Open("", static _ => { });
        control = new("Control");
        Time.Scale = 0;
        AudioMixer.Game.SetFloat("Pitch", 0);
    }

    /// <summary>
    /// A twentieth of a second in one channel: still playing right after the click, over once a
    /// frame of 0.06 has passed.
    /// </summary>
    void AddSound() =>
        control.Add<ButtonSound>().sound = AudioClip.FromSamples("click", new short[AudioMixer.Rate / 20], channels: 1);

    static int Playing => Find.All<AudioSource>().Count(static source => source.IsPlaying);

    [Fact]
    public void A_button_clicks_at_once_also_while_the_world_stands_still()
    {
        Button button = control.Add<Button>();
        AddSound();
        Loop.RunFrame(0.01f);
        button.Clicked.Raise(button, button);
        Assert.Equal(1, Playing);
        Loop.RunFrame(0.06f);
        Assert.Equal(0, Playing);
    }

    [Fact]
    public void A_slider_is_silent_while_its_menu_opens_then_ticks_a_few_times_a_second()
    {
        Slider slider = control.Add<Slider>();
        AddSound();
        int heard = 0;
        for (int frame = 1; frame <= 100; frame++)
        {
            Loop.RunFrame(0.01f);
            // Counted after the frame, so only sources that the new value brings are added.
            // Nothing may sound in the first 49 frames.
            int before = Find.All<AudioSource>().Length;
            slider.Value = frame / 100f;
            heard += Find.All<AudioSource>().Length - before;
            if (frame == 49) Assert.Equal(0, heard);
        }
        Assert.InRange(heard, 6, 7);
    }
}
