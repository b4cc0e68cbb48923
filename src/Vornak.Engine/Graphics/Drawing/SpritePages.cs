using System.Numerics;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Where the pixels of a sprite are on the graphics device: 0,0 of the texture is its upper left corner.</summary>
readonly record struct PagePlace(uint Texture, Vector2 Min, Vector2 Max);

/// <summary>
/// Brings pictures to the graphics device. Small ones share a few large pages, so that many sprites are drawn at once;
/// large ones have a texture of their own, which repeats. All that content has mentioned is read together, on all
/// processors: while its scene is being loaded, else once nothing more is mentioned or something of it is drawn.
/// </summary>
static class SpritePages
{
    /// <summary>The pictures of a place leave the device when they were not drawn for so many frames: another one is played.</summary>
    const int FramesToKeepPlace = 3600;

    const int MillisecondsToWait = 5;

    static readonly List<Sprite> wanted = [], placed = [];
    static readonly List<SpritePage> pages = [];
    static int wantedBefore;

    /// <summary>The sprite will probably be drawn soon.</summary>
    public static void Want(Sprite sprite)
    {
        if (sprite.place.Texture != 0) return;
        wanted.Add(sprite);
        if (GameWindow.IsSeen) sprite.reading = Read(sprite);
    }

    static Task<Picture> Read(Sprite sprite) => Task.Run(() => new Picture(sprite));

    public static ref readonly PagePlace Find(Sprite sprite)
    {
        if (sprite.place.Texture == 0)
        {
            wanted.Add(sprite);
            LoadAtOnce();
        }
        sprite.lastDrawn = Time.FrameNumber;
        return ref sprite.place;
    }

    /// <summary>One texture of each kind: a page, and one that a picture has for itself.</summary>
    public static IEnumerable<uint> Examples => placed.Select(static sprite => sprite.place).DistinctBy(static place => place.Max == Vector2.One).Select(static place => place.Texture);

    /// <summary>Once a frame.</summary>
    public static void LoadWhenQuiet()
    {
        if (wanted.Count > 0 && wanted.Count == wantedBefore) LoadAtOnce();
        wantedBefore = wanted.Count;
    }

    static void LoadAtOnce()
    {
        foreach (float _ in Load()) { }
    }

    /// <summary>All that is wanted, in steps between which other pictures can be drawn. Tells the share that is done.</summary>
    public static IEnumerable<float> Load()
    {
        foreach (Sprite sprite in wanted) sprite.reading ??= Read(sprite);
        // High ones first, from the end of the list: they fill the pages best.
        wanted.Sort(static (a, b) => a.PixelSize.Y.CompareTo(b.PixelSize.Y));
        for (float all = wanted.Count; wanted.Count > 0;)
        {
            if (wanted[^1].place.Texture != 0 || TryPlace(wanted[^1])) wanted.RemoveAt(wanted.Count - 1);
            // Somebody is at it: not quiet.
            wantedBefore = 0;
            yield return 1 - wanted.Count / all;
        }
        FreeOtherPlaces();
        for (int i = 0; i < pages.Count; i++)
        {
            pages[i].FinishChanges();
            yield return 1;
        }
    }

    /// <summary>False while it is still being read.</summary>
    static bool TryPlace(Sprite sprite)
    {
        Task<Picture> reading = sprite.reading ??= Read(sprite);
        if (!reading.Wait(MillisecondsToWait)) return false;
        using Picture picture = reading.Result;
        sprite.reading = null;
        sprite.place = picture.IsLarge ? new(picture.ToTexture(), Vector2.Zero, Vector2.One) : PlaceOnPage(sprite, picture);
        sprite.lastDrawn = Time.FrameNumber;
        placed.Add(sprite);
        return true;
    }

    static PagePlace PlaceOnPage(Sprite sprite, Picture picture)
    {
        bool repeats = sprite.Border == default;
        foreach (SpritePage page in pages)
            if (page.IsForSmall == picture.IsSmall && page.TryPut(picture, repeats, out PagePlace place)) return place;
        pages.Add(new(picture.IsSmall));
        pages[^1].TryPut(picture, repeats, out PagePlace onNewPage);
        return onNewPage;
    }

    static void FreeOtherPlaces()
    {
        for (int i = placed.Count - 1; i >= 0; i--)
            if (placed[i].Name.StartsWith("places/far-") && Time.FrameNumber - placed[i].lastDrawn >= FramesToKeepPlace) Free(placed[i]);
    }

    /// <summary>Gives back what a large picture has for itself. Drawn again, it is read again.</summary>
    public static void Free(Sprite sprite)
    {
        if (sprite.reading is { IsCompletedSuccessfully: true } ready && !wanted.Contains(sprite))
        {
            ready.Result.Dispose();
            sprite.reading = null;
        }
        if (sprite.place.Max != Vector2.One || !placed.Remove(sprite)) return;
        Rlgl.UnloadTexture(sprite.place.Texture);
        sprite.place = default;
    }

    public static void ForgetDevice()
    {
        foreach (Sprite sprite in placed) sprite.place = default;
        placed.Clear();
        pages.Clear();
    }
}
