/*
 * Starts one looping source for each clip of a track's progression and decides by volume alone how
 * many are heard. Each frame the threat from the enemies in ais is summed and smoothed; it lifts
 * an intensity that sinks by itself, and that intensity is spread over the sources in list order.
 * SyncSources runs beside this and keeps the sources in step with the first. With simple music
 * set, the component switches itself off before it chooses a track, and Observify can wake it
 * later.
 */
namespace Vornak.Audio;

/// <summary>
/// Music in layers that all play all the time: the more the player is threatened and hurt, the more of them are heard.
/// Silence changes the order in which they come in.
/// </summary>
[StartOrder(40)]
public sealed class NewMusicManager : Component
{
    const float SecondsBetweenSyncs = 5, SecondsBetweenShuffles = 15;

    /// <summary>Seconds after which an enemy that lost sight of the player counts half, and no longer.</summary>
    const float FreshSight = 5, OldSight = 15;

    public static NewMusicManager? main;

    public ProcTrack[] combatTracks = [];

    /// <summary>For the observer.</summary>
    public ProcTrack? scaryTrack;
    [PlayOnly] public ProcTrack? currentTrack;
    [PlayOnly] public Progression? curProgression;

    /// <summary>0 silence, 1 all layers.</summary>
    public float intensity;

    /// <summary>One for each layer, in the order in which they come in.</summary>
    [PlayOnly] public List<AudioSource> sources = [];
    public float layerAmount;

    /// <summary>The threat, smoothed.</summary>
    public float lowCutoff;
    [PlayOnly] public List<AIScript> ais = [];
    public float desiredVolume;
    public bool simpleMusic;
    public float trackVol = 1;
    public bool finishedMission, hasShuffledLayers;
    public float shuffleTime;

    protected override void Created()
    {
        main = this;
        simpleMusic = Settings.GetInt("simpleMusic") > 0;
        desiredVolume = Settings.GetFloat("musicVol");
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    protected override void Started()
    {
        if (simpleMusic)
        {
            Active = false;
            return;
        }
        SelectSong();
        StartRoutine(SyncSources());
        FindBrains();
    }

    void FindBrains()
    {
        ais.Clear();
        Find.All(ais);
    }

    public void SelectSong()
    {
        if (combatTracks.Length > 0) Play(Chance.Of(combatTracks));
    }

    /// <summary>The observer has come, whatever music was chosen.</summary>
    public void Observify()
    {
        if (scaryTrack != null) Play(scaryTrack);
        // Already awake, it has its SyncSources from Started; starting another would leave two of
        // them looping.
        if (Active) return;
        Active = true;
        StartRoutine(SyncSources());
        GameManager.main.EnableAllAis();
        FindBrains();
    }

    void Play(ProcTrack track)
    {
        foreach (AudioSource source in sources) source.Remove();
        sources = [];
        currentTrack = track;
        curProgression = track.progressions.Length > 0 ? Chance.Of(track.progressions) : new();
        layerAmount = curProgression.Clips.Length;
        trackVol = track.volume;
        hasShuffledLayers = true;
        // Read once, so that all layers get the same start; a reading for each clip could set them
        // apart.
        double now = AudioClock.Time;
        foreach (AudioClip clip in curProgression.Clips)
        {
            AudioSource source = Owner.Add<AudioSource>();
            source.Clip = clip;
            source.Loop = true;
            source.Volume = 0;
            source.Group = ResourceManager.main.mixer;
            source.PlayScheduled(now);
            sources.Add(source);
        }
    }

    protected override void Frame()
    {
        PlayerScript player = PlayerScript.player!;
        BodyScript body = player.bodyScript;
        shuffleTime -= Time.Delta;
        if (!player.observed && player.Pressed("SkipSong")) SelectSong();

        float threat = Threat(body);
        // With a threat of 0.4 and stamina at half of maxHealth this heads for 0.54 + 0.5 = 1.04.
        // Tiredness alone brings no music, as the next step needs a threat.
        lowCutoff = Maths.Lerp(lowCutoff, 1.35f * threat + (1 - body.stamina / body.maxHealth), 2 * Time.Delta);
        if (threat > 0) intensity = Math.Max(intensity, lowCutoff);
        // From 1 it takes 20 seconds to reach silence once nothing lifts it.
        intensity = Maths.Clamp01(intensity - 0.05f * Time.Delta);
        if (finishedMission || !body.isAlive && GameManager.main.swapAmount <= 0) intensity = 0;

        // Layer i opens while layerAmount * intensity goes from i to i + 1. Four layers at 0.6
        // give 2.4: two at full, the third at 0.4, the fourth silent.
        for (int i = 0; i < sources.Count; i++) sources[i].Volume = desiredVolume * trackVol * Maths.Clamp01(layerAmount * intensity - i);

        // Runs once in a lull, when the volumes have just been set to 0, so the new order makes no
        // audible jump. The flag is cleared below only after shuffleTime has run out and intensity
        // is above 0 again.
        if (intensity <= 0 && !hasShuffledLayers)
        {
            hasShuffledLayers = true;
            ShuffleLayers();
            shuffleTime = SecondsBetweenShuffles;
            Log.Information("Shuffling layers");
        }
        if (shuffleTime < 0 && intensity > 0) hasShuffledLayers = false;
    }

    float Threat(BodyScript target)
    {
        float sum = 0;
        // Backwards, so that removing an entry doesn't shift those still to be visited.
        for (int i = ais.Count - 1; i >= 0; i--)
        {
            AIScript ai = ais[i];
            if (ai == null) ais.RemoveAt(i);
            else if (ai.body.IsConsc() && ai.targetBody == target)
                sum += ai.timeSinceLastSeen < FreshSight ? ai.threatMusicAmount : ai.timeSinceLastSeen < OldSight ? ai.threatMusicAmount / 2 : 0;
        }
        return sum;
    }

    /// <summary>The layers play on; only the order in which they come in changes.</summary>
    public void ShuffleLayers()
    {
        if (currentTrack is not { progressions.Length: > 0 }) return;
        curProgression = Chance.Of(currentTrack.progressions);
        // Lines up the existing sources by clip. The progressions must share their clips: a source
        // whose clip isn't in the chosen one would leave the list and no longer get its volume
        // set.
        sources = [.. curProgression.Clips.SelectMany(clip => sources.Where(source => source.Clip == clip))];
    }

    public IEnumerator<Wait> SyncSources()
    {
        while (true)
        {
            for (int i = 1; i < sources.Count; i++) sources[i].Follow(sources[0]);
            yield return Wait.RealSeconds(SecondsBetweenSyncs);
        }
    }
}
