/*
 * Watches the keys for two sequences and starts a hidden mode when one is complete. ReadSequences
 * passes each sequence with its own index to IsComplete, so the two advance independently.
 * StartPlazmaBurst then swaps music, pictures and sounds on the objects it finds by tag at that
 * moment, and ends by adding shadows behind the solid ones. Reading stops while
 * plazmaBurstActivated or observed is set.
 */
using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>Keys typed one after the other during play open hidden modes. The first dresses the level as an old game.</summary>
public sealed partial class PlayerScript
{
    /// <summary>
    /// AddTileShadow counts this twice in each direction, once for each side.
    /// </summary>
    const float ShadowEdge = 0.75f;

    /// <summary>
    /// Each needs at least one key, because IsComplete reads the key at the index before it
    /// compares the index with the length.
    /// </summary>
    public Key[] konamisequence = [Key.None], observersequence = [Key.None];
    /// <summary>The keys of each that were typed in order so far.</summary>
    public int sequenceIndex, sequence2Index;

    public bool plazmaBurstActivated;
    public Sprite? plazmaGroundSprite, plazmaWallSprite, plazmaDot, plazmaLine;
    public List<AudioClip> pbPainSounds = [], pbDeathSounds = [], pbAlienSounds = [], pbAlienDeaths = [];
    public AudioClip? pbDoorStart, pbDoorLoop, pbDoorStop, pbButton;

    void ReadSequences()
    {
        if (plazmaBurstActivated || observed) return;
        if (IsComplete(konamisequence, ref sequenceIndex)) StartPlazmaBurst();
        if (IsComplete(observersequence, ref sequence2Index)) Observify();
    }

    /// <summary>
    /// Moves at most one key forward per call. For A, B, C, typing A and B brings the index to 2;
    /// then C completes it, while another key sets it back to 0. A frame without a new key leaves
    /// it alone. A wrong key only resets and is not tried as the first key of a new attempt.
    /// </summary>
    static bool IsComplete(Key[] sequence, ref int index)
    {
        if (QVInput.GetKeyDown(sequence[index])) index++;
        else if (QVInput.AnyKeyDown) index = 0;
        if (index < sequence.Length) return false;
        index = 0;
        return true;
    }

    void StartPlazmaBurst()
    {
        // Set first, so that later calls of ReadSequences return at once and the level is not
        // dressed twice from there.
        plazmaBurstActivated = true;
        if (MusicManager.main is { } music) ChangeMusic(music);
        Reskin("Replacable", plazmaGroundSprite);
        Reskin("Backwall", plazmaWallSprite);
        Camera.Main?.Get<PostEffects>()?.WhiteBalance = false;
        foreach (Box spread in crossHairLines) spread.Get<Image>()!.Sprite = plazmaLine;
        ChangeVoices();
        crossDot.Get<Image>()!.Sprite = plazmaDot;
        crossLine.Gradient = levitBlockedGradient;
        foreach (SceneObject thing in AllTagged("Activateable")) ChangeSounds(thing);
        AddTileShadows();
    }

    static void ChangeMusic(MusicManager music)
    {
        MusicClip calm = Resources.Load<MusicClip>("MusicPref/PbAmbience")!;
        // The lists are replaced before SwitchMusic is called, so picks made from them afterwards
        // find the new clips. One calm clip serves both the ambient and the dead list.
        music.ambientClips = [calm];
        music.deadClips = [calm];
        music.fightClips = [Resources.Load<MusicClip>("MusicPref/PbFight")!];
        music.dyingClips = [];
        music.cantChangeToIntense = true;
        Sound.Play(Resources.Load<AudioClip>("Sounds/pbStart"), Vector2.Zero, twoDimensional: true, pitchShift: false);
        music.SwitchMusic(calm, MusicManager.None);
        music.simpleMusic = false;
    }

    /// <summary>A tile is drawn in layers of one picture.</summary>
    static void Reskin(string tag, Sprite? picture)
    {
        foreach (SceneObject thing in AllTagged(tag))
        {
            // The thing's own picture tells which layers to change; layers that show something
            // else keep it. It is read before the loop, which may overwrite it.
            Sprite? old = thing.Get<SpriteRenderer>()?.Sprite;
            foreach (SpriteRenderer layer in thing.GetAllInChildren<SpriteRenderer>())
                if (layer.Sprite == old) layer.Sprite = picture;
        }
    }

    void ChangeVoices()
    {
        // The player's body comes last, because it may carry the tag too and would otherwise be
        // left with the alien voices.
        foreach (SceneObject character in AllTagged("Body"))
            if (character.Get<BodyScript>() is { } body) (body.painNoises, body.deathNoises) = (pbAlienSounds, pbAlienDeaths);
        (bodyScript.painNoises, bodyScript.deathNoises) = (pbPainSounds, pbDeathSounds);
    }

    void ChangeSounds(SceneObject thing)
    {
        if (thing.Get<DoorScript>() is { } door)
        {
            (door.startSound, door.endSound) = (pbDoorStart, pbDoorStop);
            // The loop sound is the clip of the door's audio source, unlike the start and end
            // sounds, which are fields of the door.
            door.source.Clip = pbDoorLoop;
        }
        else if (thing.Get<ButtonScript>() is { } button) button.activateSound = pbButton;
    }

    /// <summary>Everything solid glows on the wall behind it, and nothing is painted there any more.</summary>
    public void AddTileShadows()
    {
        foreach (SceneObject tile in AllTagged("Replacable")) AddTileShadow(tile);
        foreach (SceneObject decal in AllTagged("DecalBack")) decal.Remove();
        // Shadows of solid things that can be activated become their children, so that they move
        // along with them, as a door's must.
        foreach (SceneObject thing in AllTagged("Activateable"))
            if (thing.Layer == Layers.Ground && thing.Get<Collider>() != null) AddTileShadow(thing)?.Transform.SetParent(thing.Transform);
    }

    /// <summary>
    /// Returns null for a solid without a picture, which callers have to allow for.
    /// </summary>
    static SpriteRenderer? AddTileShadow(SceneObject solid)
    {
        if (solid.Get<SpriteRenderer>() is not { } picture) return null;
        SpriteRenderer shadow = Template.Named("Building/TileShadow").Create(solid.Transform.Position, solid.Transform.Angle).Get<SpriteRenderer>()!;
        // A picture of 1 by 1 gets a shadow of 2.5 by 2.5.
        shadow.Size = picture.Size + new Vector2(2 * ShadowEdge);
        return shadow;
    }

    /// <summary>
    /// Fills a list of its own before the caller loops over it, so AddTileShadows can remove decals
    /// while it walks through the result.
    /// </summary>
    static List<SceneObject> AllTagged(string tag)
    {
        List<SceneObject> found = [];
        Find.AllWithTag(tag, found);
        return found;
    }
}
