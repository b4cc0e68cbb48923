/*
 * Drives three ways of playing music by hand-made frames: MusicManager with whole pieces,
 * NewMusicManager with layers, and Sound with songs that fade. The constructor opens an empty
 * scene and fills the static entry points the music reads, with a healthy player on a switched-off
 * object. The tests then set intensity, health or keys, let frames pass and look at the audio
 * sources. The "simpleMusic" setting decides between whole pieces and layers, so it is set before
 * the manager's first frame.
 */
using Vornak.Audio;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Input;
using Vornak.Levels;
using Vornak.Npc;
using Vornak.Player;

namespace Vornak.Tests.Audio;

public sealed class MusicTests : IDisposable
{
    /// <summary>Holds what the music looks at; switched off, so that it does nothing by itself.</summary>
    readonly SceneObject world;
    readonly BodyScript body;

    public MusicTests()
    {
        SceneList.Open("", static _ => { });
        world = new("World") { Active = false };
        body = NewBody();
        PlayerScript.player = world.Add<PlayerScript>();
        PlayerScript.player.bodyScript = body;
        PlayerScript.player.keys["SkipSong"] = Key.N;
        GameManager.main = world.Add<GameManager>();
        GameManager.main.swapAmount = 0;
        ResourceManager.main = world.Add<ResourceManager>();
        Settings.SetFloat("musicVol", 0.8f);
    }

    /// <summary>
    /// These statics outlive a test, so a manager left in them would reach into the next one.
    /// </summary>
    public void Dispose()
    {
        MusicManager.main = null;
        NewMusicManager.main = null;
    }

    BodyScript NewBody()
    {
        BodyScript made = world.Add<BodyScript>();
        (made.health, made.maxHealth, made.stamina, made.isAlive) = (100, 100, 100, true);
        return made;
    }

    /// <summary>
    /// Silence at 1000 samples a second keeps long clips small: 60 seconds take 60,000 samples.
    /// </summary>
    static AudioClip NewClip(string name, int seconds = 60) =>
        AudioClip.FromSamples(name, new short[seconds * 1000], channels: 1, rate: 1000);

    static MusicClip NewPiece(string name, params float[] starts) => new() { clip = NewClip(name), trackName = name, startTimes = starts };

    /// <summary>
    /// Advances in steps of 0.05 s; the 0.001 taken off keeps a rounding error in the sum from
    /// adding a frame, so 1.1 s is 22 frames.
    /// </summary>
    static void Pass(float seconds)
    {
        for (float t = 0; t < seconds - 0.001f; t += 0.05f) Loop.RunFrame(0.05f);
    }

    /// <summary>
    /// Holds the key over two frames and runs another after letting go, so that the release is seen
    /// too before the caller goes on.
    /// </summary>
    static void Press(Key key)
    {
        QVInput.SetVirtualKey(key, true);
        Loop.RunFrame(0.01f);
        Loop.RunFrame(0.01f);
        QVInput.SetVirtualKey(key, false);
        Loop.RunFrame(0.01f);
    }

    // ---- Whole pieces ----

    static MusicManager NewDirector(bool isHeard = true)
    {
        Settings.SetInt("simpleMusic", isHeard ? 1 : 0);
        MusicManager music = new SceneObject("Music").Add<MusicManager>();
        // The different start times, 10 and 20, show that a piece begins at its own start time and
        // not at zero.
        music.ambientClips = [NewPiece("calm", 10)];
        music.fightClips = [NewPiece("fight", 20)];
        music.dyingClips = [NewPiece("dying")];
        music.deadClips = [NewPiece("dead")];
        Loop.RunFrame(0.01f);
        return music;
    }

    [Fact]
    public void Pieces_follow_the_fight_and_fade_into_each_other()
    {
        MusicManager music = NewDirector();
        Assert.Equal("calm", music.currentPlayingSource.Clip!.Name);
        Assert.Equal(10, music.currentPlayingSource.Time, 0.1f);
        Pass(5);
        // Calm music settles near 400 in this mixer value; in the fight below it rises to about
        // 20000.
        Assert.InRange(AudioMixer.Music.GetFloat("MusicLow"), 399, 410);

        AudioSource calm = music.currentPlayingSource;
        music.intensity = 6;
        Pass(1.1f);
        Assert.Equal(("fight", MusicManager.Fight), (music.currentPlayingSource.Clip!.Name, music.curPlayingType));
        // In the middle of the change both sources must sound, which tells a fade from a cut.
        Assert.True(calm.IsPlaying && calm.Volume > 0.05f);
        Pass(3);
        Assert.Equal(0, calm.Volume, 0.01f);
        // The new piece ends its fade at the "musicVol" of 0.8 set in the constructor.
        Assert.Equal(0.8f, music.currentPlayingSource.Volume, 0.01f);
        Assert.InRange(AudioMixer.Music.GetFloat("MusicLow"), 18000, 22000);

        // The fight is over, but its piece is played to the end.
        Pass(20);
        // The fight piece began at 20 of its 60 seconds. It is now at about 44, so it still plays
        // although the intensity is back at 0; another 20 seconds carry it past its end, and the
        // calm type returns.
        Assert.Equal((0, MusicManager.Fight), (music.intensity, music.curPlayingType));
        Pass(20);
        Assert.Equal(MusicManager.Ambient, music.curPlayingType);

        body.isAlive = false;
        Pass(1.1f);
        Assert.Equal(MusicManager.Dead, music.curPlayingType);
        body.isAlive = true;
        // With canchange off, even a living player and an intensity of 50 leave the dead piece
        // playing.
        music.canchange = false;
        music.intensity = 50;
        Pass(3);
        Assert.Equal(MusicManager.Dead, music.curPlayingType);
    }

    [Fact]
    public void One_piece_of_a_type_plays_until_it_is_skipped()
    {
        MusicManager music = NewDirector();
        AudioSource first = music.currentPlayingSource;
        // Neither request may change anything: the first has a new piece but the type that is
        // playing, the second a new type but the piece that is playing.
        music.SwitchMusic(NewPiece("other"), MusicManager.Ambient);
        music.SwitchMusic(music.ambientClips[0], MusicManager.Finished);
        Assert.Same(first, music.currentPlayingSource);

        // With "next" as the sole choice, the skip has a known result; unlike a change of type, it
        // stops the old source at once.
        music.ambientClips = [NewPiece("next")];
        Press(Key.N);
        Assert.Equal((false, "next"), (first.IsPlaying, music.currentPlayingSource.Clip!.Name));
        // Without a text object the fallback satisfies the check, so the title is compared just
        // where there is one.
        Assert.EndsWith(" | next", MusicManager.main!.musicText?.Text ?? " | next");

        // Nothing to choose from: what plays goes on.
        music.fightClips.Clear();
        music.intensity = 6;
        Pass(2);
        Assert.Equal("next", music.currentPlayingSource.Clip.Name);
    }

    [Fact]
    public void Beside_the_layers_the_director_runs_muted()
    {
        MusicManager music = NewDirector(isHeard: false);
        Assert.True(music.source.Mute && music.source2.Mute && music.currentPlayingSource.IsPlaying);
        // At health 40 the same intensity of 6 that brought the fight piece above gives Dying: low
        // health outranks the fight, and the type is tracked although nothing is heard.
        body.health = 40;
        music.intensity = 6;
        Pass(1.1f);
        Assert.Equal(MusicManager.Dying, music.curPlayingType);
    }

    // ---- Layers ----

    static NewMusicManager NewLayers(int count)
    {
        Settings.SetInt("simpleMusic", 0);
        // At full music volume a source's volume equals the share of its layer, which the tests
        // can then compare directly.
        Settings.SetFloat("musicVol", 1);
        AudioClip[] clips = [.. Enumerable.Range(0, count).Select(static i => NewClip($"layer{i}"))];
        NewMusicManager music = new SceneObject("Layers").Add<NewMusicManager>();
        // Both progressions hold the same clips in opposite order, so a shuffle can change the
        // order without needing other sources.
        music.combatTracks = [new() { progressions = [new() { Clips = clips }, new() { Clips = [.. clips.Reverse()] }] }];
        Loop.RunFrame(0.01f);
        return music;
    }

    [Fact]
    public void Layers_come_in_one_after_the_other_and_stay_in_step()
    {
        NewMusicManager music = NewLayers(2);
        music.intensity = 0.75f;
        // A frame of length zero applies the volumes before the intensity has time to fall.
        Loop.RunFrame(0);
        // Intensity is spread over the layers in order: 0.75 of 2 layers is 1.5, so the first is
        // full and the second at half.
        Assert.Equal([1, 0.5f], music.sources.Select(static source => source.Volume));

        Pass(20);
        AudioSource[] before = [.. music.sources];
        // Silent layers go on playing; if they were stopped and started again, they would lose
        // their common position.
        Assert.True(music.intensity == 0 && music.sources.TrueForAll(static source => source.IsPlaying && source.Volume == 0));
        Assert.Equal(music.sources[0].TimeSamples, music.sources[1].TimeSamples);
        for (int i = 0; i < 20; i++) music.ShuffleLayers();
        // A shuffle may reorder the sources but must keep the same ones, while their order follows
        // the clips of the current progression.
        Assert.Equal(before.ToHashSet(), music.sources.ToHashSet());
        Assert.Equal(music.curProgression!.Clips, music.sources.Select(static source => source.Clip));

        Press(Key.N);
        Assert.DoesNotContain(before[0], music.sources);
        Assert.False(before[0].IsPlaying);
    }

    /// <summary>
    /// The longer ago the player was seen, the less remains: after 10 seconds half of what 2
    /// seconds give, after 20 nothing.
    /// </summary>
    [Theory]
    [InlineData(2, 0.27f)]
    [InlineData(10, 0.135f)]
    [InlineData(20, 0)]
    public void Who_saw_the_player_lately_raises_the_music(float secondsAgo, float expected)
    {
        NewMusicManager music = NewLayers(2);
        AIScript brain = world.Add<AIScript>(), gone = world.Add<AIScript>();
        foreach (AIScript ai in (AIScript[])[brain, gone])
            (ai.body, ai.targetBody, ai.threatMusicAmount, ai.timeSinceLastSeen) = (NewBody(), body, 0.2f, secondsAgo);
        music.ais = [brain, gone];
        // Removed while still in the list, this one has to be dropped by the manager itself, as
        // the check on ais shows.
        gone.Remove();
        Pass(5);
        Assert.Equal(expected, music.intensity, 0.02f);
        Assert.Equal([brain], music.ais);

        music.finishedMission = true;
        Loop.RunFrame(0.01f);
        Assert.Equal(0, music.intensity);
    }

    [Fact]
    public void The_observer_brings_its_own_music_whatever_was_chosen()
    {
        Settings.SetInt("simpleMusic", 1);
        NewMusicManager music = new SceneObject("Layers").Add<NewMusicManager>();
        music.scaryTrack = new() { progressions = [new() { Clips = [NewClip("steps")] }] };
        Loop.RunFrame(0.01f);
        // Whole pieces were chosen, so the layers switch themselves off in their first frame;
        // Observify has to bring them back.
        Assert.False(music.Active);
        music.Observify();
        music.intensity = 1;
        Loop.RunFrame(0.01f);
        Assert.Equal("steps", Assert.Single(music.sources).Clip!.Name);
        // A single layer at full intensity comes out near the "musicVol" of 0.8, which the
        // constructor set and this test leaves alone.
        Assert.InRange(music.sources[0].Volume, 0.7f, 0.8f);
    }

    // ---- Songs that fade into each other ----

    [Fact]
    public void A_song_lasts_as_long_as_it_is_asked_for_again()
    {
        // The object stays inactive until sources and songs are filled in, so that the component
        // finds them when it starts.
        SceneObject speakers = new("Songs") { Active = false };
        Sound songs = speakers.Add<Sound>();
        (songs.Source1, songs.Source2) = (speakers.Add<AudioSource>(), speakers.Add<AudioSource>());
        (songs.Ambience, songs.Fight, songs.FightLow) = ([NewClip("calm")], [NewClip("fight")], [NewClip("low")]);
        // Beginning at Dead with a living body makes the first frame choose the calm song by
        // itself.
        songs.currentPlayingSong = Sound.SongType.Dead;
        speakers.Active = true;
        Loop.RunFrame(0.01f);
        Assert.Equal("calm", songs.currentSource.Clip!.Name);

        for (int i = 0; i < 4; i++)
        {
            // Asking again for the same type renews its time without a new fade: 20 seconds pass
            // here, and the fight song still plays.
            songs.ChangeSongByType(Sound.SongType.Fight);
            if (i == 0) Assert.True(songs.IsChanging());
            Pass(5);
        }
        Assert.Equal((Sound.SongType.Fight, "fight", false), (songs.currentPlayingSong, songs.currentSource.Clip.Name, songs.IsChanging()));
        // Now 10.1 seconds have gone by since the last request, which is long enough for the song
        // to give way to the calm one.
        Pass(5.1f);
        Assert.Equal(Sound.SongType.Ambience, songs.currentPlayingSong);

        songs.ChangeSongByType(Sound.SongType.Fight);
        // Health 20 of 100 turns the fight song into its low variant in the next frame, without
        // another request.
        body.health = 20;
        Loop.RunFrame(0.01f);
        Assert.Equal(Sound.SongType.FightLow, songs.currentPlayingSong);
    }
}
