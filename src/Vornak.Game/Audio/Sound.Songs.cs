/*
 * Moves songs between two sources: ChangeSongByType takes a request, picks a clip of that type and
 * starts the ChangeSong routine, which exchanges the roles of the sources and crosses their
 * volumes. Frame lets a fight calm down or turn to its low-health song, judging by the time since
 * the last request and the player's health.
 */
namespace Vornak.Audio;

/// <summary>As a component: two sources that fade from one song into the next.</summary>
public sealed partial class Sound
{
    public enum SongType { Ambience, Fight, FightLow, AmbienceLow, Menu, Dead }

    /// <summary>Volume at which a song stops rising.</summary>
    const float FullVolume = 0.3f;

    /// <summary>Seconds without a new request after which the music calms down.</summary>
    const float CalmsAfter = 10;

    const float LowHealth = 0.33f;

    public static Sound? gameSound;

    public AudioSource Source1 = null!, Source2 = null!;

    /// <summary>The one that fades in, and the one that fades out.</summary>
    [PlayOnly] public AudioSource currentSource = null!, otherSource = null!;
    public AudioClip[] Ambience = [], Fight = [], FightLow = [], AmbienceLow = [], Menu = [], Dead = [];
    public SongType currentPlayingSong;
    public float timeFromChanged;
    public bool isInMenu;

    protected override void Created()
    {
        (currentSource, otherSource) = (Source1, Source2);
        gameSound = this;
        if (!isInMenu) ChangeSongByType(SongType.Ambience);
    }

    public void ChangeSongByType(SongType type)
    {
        // Set back even when the type is playing already, so repeated requests for Fight keep the
        // calm from coming.
        timeFromChanged = 0;
        if (type == currentPlayingSong || !Enum.IsDefined(type)) return;
        currentPlayingSong = type;
        AudioClip[] songs = type switch
        {
            SongType.Ambience => Ambience,
            SongType.Fight => Fight,
            SongType.FightLow => FightLow,
            SongType.AmbienceLow => AmbienceLow,
            SongType.Menu => Menu,
            _ => Dead,
        };
        // Without clips of this type the old song plays on, though currentPlayingSong already
        // names the new type.
        if (songs.Length > 0) StartRoutine(ChangeSong(Chance.Of(songs)));
    }

    public bool IsChanging() => Source1.IsPlaying && Source2.IsPlaying;

    public IEnumerator<Wait> ChangeSong(AudioClip song)
    {
        timeFromChanged = 0;
        (currentSource, otherSource) = currentSource == Source1 ? (Source2, Source1) : (Source1, Source2);
        currentSource.Clip = song;
        currentSource.Play();
        yield return Wait.EndOfFrame;
        // Ends once the old song has faded and stopped. Volumes move by 1 a second, so a fall from
        // 0.3 takes about 0.3 seconds.
        while (IsChanging())
        {
            if (currentSource.Volume < FullVolume) currentSource.Volume += Time.Delta;
            otherSource.Volume -= Time.Delta;
            if (otherSource.Volume <= 0) otherSource.Stop();
            yield return Wait.EndOfFrame;
        }
    }

    protected override void Frame()
    {
        timeFromChanged += Time.Delta;
        BodyScript body = PlayerScript.player!.bodyScript;
        float health = body.health / body.maxHealth;
        bool hasCalmed = timeFromChanged > CalmsAfter;
        // Turning to FightLow needs no wait, only health at 0.33 or less, say 30 of 100; both ways
        // back to calm need more than 10 seconds without a request. At exactly 0.33 after that
        // time this first branch wins. AmbienceLow isn't left from here.
        if (currentPlayingSong == SongType.Fight && hasCalmed && health >= LowHealth) ChangeSongByType(SongType.Ambience);
        else if (currentPlayingSong == SongType.Fight && health <= LowHealth) ChangeSongByType(SongType.FightLow);
        else if (currentPlayingSong == SongType.FightLow && hasCalmed) ChangeSongByType(SongType.AmbienceLow);
    }
}
