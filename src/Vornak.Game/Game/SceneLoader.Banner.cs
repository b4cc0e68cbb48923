using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>What shows over every scene: the banner of a new chapter and the frame rate. And another look for everything.</summary>
public sealed partial class SceneLoader
{
    const float ChapterSeconds = 6, FpsSeconds = 0.5f;

    /// <summary>Chapters end with these missions.</summary>
    const int FirstChapterEnds = 10, SecondChapterEnds = 20;

    public int lastChapter = -1;
    public Label chapterText = null!;
    public float chapterShowTime;

    public float fps;
    public int fpsFrames;
    public float fpsWindow;
    public Label fpsText = null!;

    /// <summary>Every scene gets the other look.</summary>
    public bool didRoza;
    public Sprite rozaWink = null!;
    public Material rozaMaterial = null!;
    public Font rozaFontAsset = null!;

    /// <summary>At the first mission of a chapter that follows one of another; what lies beyond tells nothing of itself.</summary>
    void ShowChapter(int progress)
    {
        int chapter = progress > SecondChapterEnds ? 2 : progress > FirstChapterEnds ? 1 : 0;
        if (chapter == lastChapter) return;
        if (chapter < 2) lastChapter = chapter;
        chapterText.Text = chapter switch
        {
            0 => "// CHAPTER 1 //\n// BADLANDS //",
            1 => "// CHAPTER 2 //\n// FROSTBURN //",
            _ => "// CHAPTER ? //\n// UNKNOWN //",
        };
        chapterShowTime = ChapterSeconds;
    }

    void FadeChapter()
    {
        chapterShowTime -= Time.UnscaledDelta;
        chapterText.Box.Alpha = Maths.Clamp01(chapterShowTime * 0.5f);
    }

    void CountFrames()
    {
        fpsFrames++;
        fpsWindow += Time.UnscaledDelta;
        if (fpsWindow < FpsSeconds && fps > 0) return;
        int shown = Maths.Round(fps);
        if (fpsWindow > 0) fps = fpsFrames / fpsWindow;
        (fpsFrames, fpsWindow) = (0, 0);
        if (Maths.Round(fps) != shown) fpsText.Text = $"{Maths.Round(fps)}FPS";
    }

    /// <summary>From now on, in this scene and all that follow.</summary>
    public void ShowRoza()
    {
        didRoza = true;
        ResourceManager.main.baseSpriteMaterial = rozaMaterial;
        foreach (SpriteRenderer renderer in Find.All<SpriteRenderer>(includeInactive: true)) renderer.Material = rozaMaterial;
        foreach (WorldText text in Find.All<WorldText>(includeInactive: true)) text.Font = rozaFontAsset;
        foreach (TextGraphic text in Find.All<TextGraphic>(includeInactive: true))
            if (text.Owner.Name != "ErrorText") text.Font = rozaFontAsset;
    }
}
