using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Where the pixels of a sprite are on the graphics device: 0,0 of the texture is its upper left corner.</summary>
readonly record struct PagePlace(uint Texture, Vector2 Min, Vector2 Max);

/// <summary>
/// Brings pictures to the graphics device. Small ones share a few large pages, so that many sprites are drawn at once;
/// large ones have a texture of their own, which repeats. All that content has mentioned is read together, on all
/// processors, once nothing more is mentioned or something of it is drawn: a scene has its pictures when it is first seen.
/// </summary>
static class SpritePages
{
    /// <summary>The pictures of a place leave the device when they were not drawn for so many frames: another one is played.</summary>
    const int FramesToKeepPlace = 3600;

    static readonly List<Sprite> wanted = [], placed = [];
    static readonly List<SpritePage> pages = [];
    static int wantedBefore;

    /// <summary>The sprite will probably be drawn soon.</summary>
    public static void Want(Sprite sprite)
    {
        if (sprite.place.Texture == 0) wanted.Add(sprite);
    }

    public static ref readonly PagePlace Find(Sprite sprite)
    {
        if (sprite.place.Texture == 0)
        {
            wanted.Add(sprite);
            LoadWanted();
        }
        sprite.lastDrawn = Time.FrameNumber;
        return ref sprite.place;
    }

    /// <summary>Once a frame.</summary>
    public static void LoadWhenQuiet()
    {
        if (wanted.Count > 0 && wanted.Count == wantedBefore) LoadWanted();
        wantedBefore = wanted.Count;
    }

    static void LoadWanted()
    {
        // High ones first: they fill the pages best.
        Sprite[] sprites = [.. wanted.Distinct().Where(static s => s.place.Texture == 0).OrderByDescending(static s => s.PixelSize.Y)];
        wanted.Clear();
        Picture[] pictures = new Picture[sprites.Length];
        Parallel.For(0, sprites.Length, i => pictures[i] = new(sprites[i]));
        for (int i = 0; i < sprites.Length; i++)
        {
            sprites[i].place = pictures[i].IsLarge ? new(pictures[i].ToTexture(), Vector2.Zero, Vector2.One) : PlaceOnPage(sprites[i], pictures[i]);
            sprites[i].lastDrawn = Time.FrameNumber;
            pictures[i].Dispose();
        }
        placed.AddRange(sprites);
        FreeOtherPlaces();
        foreach (SpritePage page in pages) page.FinishChanges();
    }

    static PagePlace PlaceOnPage(Sprite sprite, Picture picture)
    {
        bool repeats = sprite.Border == default;
        foreach (SpritePage page in pages)
            if (page.TryPut(picture, repeats, out PagePlace place)) return place;
        pages.Add(new());
        pages[^1].TryPut(picture, repeats, out PagePlace onNewPage);
        return onNewPage;
    }

    static void FreeOtherPlaces()
    {
        for (int i = placed.Count - 1; i >= 0; i--)
        {
            Sprite sprite = placed[i];
            if (!sprite.Name.StartsWith("places/far-") || Time.FrameNumber - sprite.lastDrawn < FramesToKeepPlace) continue;
            Rlgl.UnloadTexture(sprite.place.Texture);
            sprite.place = default;
            placed.RemoveAt(i);
        }
    }

    public static void ForgetDevice()
    {
        foreach (Sprite sprite in placed) sprite.place = default;
        placed.Clear();
        pages.Clear();
    }
}
