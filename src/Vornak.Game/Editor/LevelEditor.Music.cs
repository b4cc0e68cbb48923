/*
 * Fades the editor's music in and out and starts another song after lasting silence. StartMusic
 * resumes the saved song and position at volume 0, KeepMusicPlaying then moves the volume and
 * counts silent frames, and RememberSong saves both for the next start.
 */
namespace Vornak.Editor;

/// <summary>Songs to build by. They go on where they were after a test.</summary>
public sealed partial class LevelEditor
{
    const string SongSetting = "lastEditorClip", TimeSetting = "lastEditorTime";

    /// <summary>Frames of silence after which the next song begins.</summary>
    const int MostSilentFrames = 10;

    public AudioSource musicSource = null!;
    public AudioClip[] musicClips = [];
    public int framesHasntPlayed, lastClip;
    public float desiredVol;

    /// <summary>The editor is being left.</summary>
    public bool fadingOut;

    void StartMusic()
    {
        musicSource.Volume = 0;
        desiredVol = 0.35f * Settings.GetFloat("musicVol");
        // The saved index may lie outside the list, so it is clamped. There must be at least one
        // clip, or Math.Clamp throws.
        PlaySong(Math.Clamp(Settings.GetInt(SongSetting), 0, musicClips.Length - 1), Settings.GetFloat(TimeSetting));
    }

    void PlaySong(int clip, float time)
    {
        lastClip = clip;
        framesHasntPlayed = 0;
        musicSource.Clip = musicClips[clip];
        musicSource.Play();
        musicSource.Time = time;
    }

    public void PlayAnotherSong()
    {
        PlaySong(Chance.Range(0, musicClips.Length - 1), 0);
        Settings.SetFloat(TimeSetting, 0);
    }

    void KeepMusicPlaying()
    {
        // Even when Delta is almost 0 the fade goes on, by 0.01 a call.
        if (fadingOut) musicSource.Volume -= Time.Delta < 0.001f ? 0.01f : Math.Min(Time.Delta, 0.05f);
        else musicSource.Volume = Math.Min(desiredVol, musicSource.Volume + Math.Clamp(0.25f * Time.Delta, 0.001f, 0.05f));
        // One playing frame resets the count, so only the eleventh silent one in a row changes the
        // song.
        framesHasntPlayed = musicSource.IsPlaying ? 0 : framesHasntPlayed + 1;
        if (framesHasntPlayed > MostSilentFrames) PlayAnotherSong();
    }

    void RememberSong()
    {
        Settings.SetInt(SongSetting, lastClip);
        Settings.SetFloat(TimeSetting, musicSource.Time);
    }
}
