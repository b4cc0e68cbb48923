using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>
/// Still pictures with a sound, over a game that stands still. They begin once the machine keeps pace, show one after the other
/// whatever it does then, and nothing ends them early.
/// </summary>
public sealed class QVPostSplashIntro : Component
{
    const float FramesPerSecond = 15;

    /// <summary>Seconds of a frame, and so many of them in a row: the machine keeps pace.</summary>
    const float SteadyFrame = 0.08f;
    const int SteadyFrames = 3;

    /// <summary>Seconds after which the intro begins all the same.</summary>
    const float LongestHold = 4;

    /// <summary>What the pictures are painted on: no edge shows beside them in a window of another shape.</summary>
    static readonly Color ground = new(11 / 255f, 14 / 255f, 20 / 255f);

    /// <summary>Pictures are read so many before they are shown.</summary>
    const int ReadAhead = 4;

    static bool playedThisLaunch;

    Image picture = null!;
    AudioSource audioSource = null!;
    float previousTimeScale;
    bool previousAudioPause;

    public static bool IsPlaying { get; private set; }

    /// <summary>Before the first scene, once a run, and only for somebody who sees it.</summary>
    public static void Install()
    {
        if (playedThisLaunch || !GameWindow.IsOpen) return;
        playedThisLaunch = true;
        EngineCalls.NewObject.Call("QV Post Splash Intro", typeof(QVPostSplashIntro)).Keep();
    }

    protected override void Created()
    {
        IsPlaying = Camera.IsCovered = true;
        (previousTimeScale, previousAudioPause) = (Time.Scale, AudioListener.IsPaused);
        HoldGame();
        BuildOverlay();
        StartRoutine(RunIntro());
    }

    /// <summary>The scenes that begin meanwhile want their time to run.</summary>
    protected override void AfterFrame()
    {
        if (IsPlaying) HoldGame();
    }

    static void HoldGame() => (Time.Scale, AudioListener.IsPaused) = (0, true);

    void BuildOverlay()
    {
        Canvas canvas = Box.Make("QV Intro Canvas", Transform).Owner.Add<Canvas>();
        canvas.Order = short.MaxValue;
        Box backdrop = Box.Make("Backdrop", canvas.Transform).Fill();
        backdrop.Owner.Add<Image>().Color = ground;
        picture = Box.Make("Video", backdrop.Transform).Fill().Owner.Add<Image>();
        (picture.KeepAspect, picture.Color) = (true, Color.Black);
        audioSource = Owner.Add<AudioSource>();
        audioSource.PlaysThroughPause = true;
    }

    IEnumerator<Wait> RunIntro()
    {
        try
        {
            string[] frames = [.. Resources.PathsOf<Sprite>("QVIntroFrames")];
            if (frames.Length == 0) yield break;
            Show(frames, 0);
            audioSource.Clip = Resources.Load<AudioClip>("intro");
            double holdUntil = Time.RealNow + LongestHold;
            for (int steady = 0; steady < SteadyFrames && Time.RealNow < holdUntil; steady = Time.UnscaledDelta < SteadyFrame ? steady + 1 : 0)
                yield return Wait.Frame;

            audioSource.Play();
            for (float elapsed = 0; elapsed < frames.Length / FramesPerSecond; elapsed += Math.Min(Time.UnscaledDelta, 1 / FramesPerSecond))
            {
                Show(frames, (int)(elapsed * FramesPerSecond));
                yield return Wait.Frame;
            }
            while (audioSource.IsPlaying) yield return Wait.Frame;
        }
        finally { Owner.Remove(); }
    }

    void Show(string[] frames, int index)
    {
        Sprite? now = Resources.Load<Sprite>(frames[index]);
        if (now == picture.Sprite) return;
        picture.Sprite?.Free();
        (picture.Sprite, picture.Color) = (now, Color.White);
        for (int next = index + 1; next <= index + ReadAhead && next < frames.Length; next++) Resources.Load<Sprite>(frames[next]);
    }

    protected override void Removed()
    {
        picture.Sprite?.Free();
        IsPlaying = Camera.IsCovered = false;
        (Time.Scale, AudioListener.IsPaused) = (previousTimeScale, previousAudioPause);
    }
}
