using Vornak.Engine.Interface;

namespace Vornak.Audio;

/// <summary>
/// Plays whole pieces and changes them with the fierceness of play, which falls by itself and which everybody who
/// threatens the player raises. Calm music sounds from far away. A banner tells what begins.
/// </summary>
[StartOrder(40)]
public sealed class MusicManager : Component
{
    /// <summary>What <see cref="curPlayingType"/> may be.</summary>
    public const int None = -1, Ambient = 0, Fight = 1, Dying = 2, Dead = 5, Finished = 10;

    const string Credit = "The Night Shift | ";
    const float BannerSeconds = 3.5f;

    /// <summary>Low-pass of the music in hertz, calm and fighting.</summary>
    const float Far = 400, Near = AudioGroup.Open;

    public static MusicManager? main;
    public static float desiredVolume = 0.5f;

    [PlayOnly] public AudioSource source = null!, source2 = null!, currentPlayingSource = null!;
    [PlayOnly] public bool source1Playing = true;
    public List<MusicClip> ambientClips = [], fightClips = [], dyingClips = [], deadClips = [], finishClips = [];
    public int curPlayingType = None;

    /// <summary>0 to 100; the level's calm and fight meet at 0.</summary>
    public float intensity;

    /// <summary>Real seconds until the music is chosen anew.</summary>
    public float updateTime;

    /// <summary>Seconds since the piece began.</summary>
    public float trackPlayTime;

    /// <summary>The banner and its text.</summary>
    public Box? musicImageRect;
    public Label? musicText;
    public float musicShowTime;

    public bool simpleMusic;
    public int highestIntensityPlayed;

    /// <summary>The music may follow play. Not after the end of a mission.</summary>
    public bool canchange = true;
    public bool cantChangeToIntense, intensePlayed;
    [PlayOnly] public MusicClip? curPlaying;
    public AudioGroup musicGroup = AudioMixer.Music;
    public float cutoff = 500;

    protected override void Started()
    {
        simpleMusic = Settings.GetInt("simpleMusic") > 0;
        desiredVolume = Settings.GetFloat("musicVol");
        main = this;
        source = NewSource(desiredVolume);
        source2 = NewSource(0);
        currentPlayingSource = source;
        curPlayingType = None;
        SwitchTo(ambientClips, Ambient);
        if (Transform.ChildCount > 0 && Transform.Child(0).Owner.Get<Canvas>() is { } canvas) canvas.Order = 5;
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    AudioSource NewSource(float volume)
    {
        AudioSource made = Owner.Add<AudioSource>();
        made.Volume = volume;
        made.Group = musicGroup;
        // Muted it stays ready for the end of the mission.
        made.Mute = !simpleMusic;
        return made;
    }

    /// <summary>Fades into a piece, unless it or another of its type plays already.</summary>
    public void SwitchMusic(MusicClip clip, int type)
    {
        if (currentPlayingSource.IsPlaying && (currentPlayingSource.Clip == clip.clip || type == curPlayingType)) return;
        source1Playing = !source1Playing;
        currentPlayingSource = source1Playing ? source : source2;
        currentPlayingSource.Clip = clip.clip;
        currentPlayingSource.Play();
        if (clip.startTimes.Length > 0) currentPlayingSource.Time = Chance.Of(clip.startTimes);
        curPlayingType = type;
        musicShowTime = BannerSeconds;
        if (musicText != null) musicText.Text = Credit + clip.trackName;
        trackPlayTime = 0;
        curPlaying = clip;
    }

    /// <summary>Without a piece to choose from the music stays as it is.</summary>
    void SwitchTo(List<MusicClip> clips, int type)
    {
        if (clips.Count > 0) SwitchMusic(Chance.Of(clips), type);
    }

    /// <summary>The mission is over: the music no longer follows play, but says how it went, from 0 to 2.</summary>
    public void PlayFinish(int success)
    {
        source.Mute = source2.Mute = false;
        if (success < finishClips.Count) SwitchMusic(finishClips[success], Finished);
        canchange = false;
    }

    protected override void Frame()
    {
        trackPlayTime += Time.Delta;
        musicShowTime -= Time.Delta;

        bool isNear = intensity > 4 || !canchange;
        cutoff = isNear ? Maths.Lerp(cutoff, Near, 4 * Time.Delta) : Maths.Lerp(cutoff, Far, Time.Delta);
        musicGroup.SetFloat("MusicLow", cutoff);

        AudioSource other = source1Playing ? source2 : source;
        currentPlayingSource.Volume = Maths.Lerp(currentPlayingSource.Volume, desiredVolume, 1.8f * Time.UnscaledDelta);
        other.Volume = Maths.Lerp(other.Volume, 0, 1.8f * Time.UnscaledDelta);

        updateTime -= Time.UnscaledDelta;
        if (updateTime < 0) CheckIntensity();
        MoveBanner();
        if (PlayerScript.player!.Pressed("SkipSong"))
        {
            currentPlayingSource.Stop();
            // The check takes it away again, so the next piece is one of the same kind.
            intensity += 0.5f;
            CheckIntensity();
        }
    }

    void MoveBanner()
    {
        if (musicImageRect == null) return;
        Vector2 place = new(200, musicShowTime > 0 ? 11 : -15);
        musicImageRect.AnchoredPosition = Maths.Lerp(musicImageRect.AnchoredPosition, place, 8 * Time.Delta);
    }

    /// <summary>Chooses the music that fits what happens to the player.</summary>
    public static void CheckIntensity()
    {
        if (main != null && main.canchange) main.Choose();
    }

    void Choose()
    {
        intensity = Math.Clamp(intensity - 0.5f, 0, 100);
        updateTime = 1;
        BodyScript body = PlayerScript.player!.bodyScript;
        if (!body.isAlive && GameManager.main.swapAmount <= 0)
        {
            SwitchTo(deadClips, Dead);
            highestIntensityPlayed = 0;
        }
        else if (intensity <= 0)
        {
            // A fight's piece is played to its end.
            if (highestIntensityPlayed > 0 && currentPlayingSource.IsPlaying && simpleMusic) return;
            intensePlayed = false;
            SwitchTo(ambientClips, Ambient);
        }
        else if (body.health / body.maxHealth > 0.45f)
        {
            if (intensePlayed || highestIntensityPlayed > 1 && simpleMusic) return;
            SwitchTo(fightClips, Fight);
            highestIntensityPlayed = Math.Max(highestIntensityPlayed, 1);
        }
        else if (!simpleMusic && !cantChangeToIntense)
        {
            SwitchTo(dyingClips, Dying);
            intensePlayed = true;
        }
    }
}
