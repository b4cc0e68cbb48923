using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>What the player sees between two bodies.</summary>
public sealed partial class PlayerScript
{
    static readonly Color cheated = new(1, 153 / 255f, 235 / 255f);

    /// <summary>Covers the view while the player is dead.</summary>
    public Image deathNoise = null!;
    public Color deathstaticcolor;
    public Sprite flatLine = null!, normalHeartBeatSprite = null!;
    /// <summary>Shown when there is no body left to take.</summary>
    public SceneObject deathText = null!;
    /// <summary>How many bodies are left; its parent is shown and hidden with it.</summary>
    public Label swapText = null!;
    /// <summary>Tells how a body is taken.</summary>
    public SceneObject swapAdvice = null!;
    /// <summary>Tells a broken body how to pull itself together.</summary>
    public SceneObject reformText = null!;

    void SetUpDeathScreen()
    {
        normalHeartBeatSprite = heartBeatBackground.Sprite!;
        deathstaticcolor = deathNoise.Color;
        deathNoise.Color = Color.Clear;
    }

    void ShowFlatLine()
    {
        heartBeatBackground.Sprite = flatLine;
        reformText.Active = false;
    }

    internal void ShowSwapsLeft(int swaps)
    {
        deathText.Active = swaps <= 0;
        swapAdvice.Active = swaps > 0;
        swapText.Transform.Parent!.Owner.Active = true;
        (swapText.Text, swapText.Color) = swaps switch
        {
            0 => ("SWAP OUT", new(1, 0, 0)),
            1 => ("SWAP LAST", Color.White),
            2 => ("SWAP ALPHA", new(0, 1, 1)),
            _ => ("cheater.", cheated),
        };
    }

    void HideDeathScreen()
    {
        deathText.Active = reformText.Active = false;
        heartBeatBackground.Sprite = normalHeartBeatSprite;
        deathNoise.Color = Color.Clear;
        swapText.Transform.Parent!.Owner.Active = false;
    }

    void FadeInStatic()
    {
        if (died) deathNoise.Color = Color.Lerp(deathNoise.Color, deathstaticcolor, Time.Delta);
    }

    /// <summary>Nothing lies over the picture for a second of real time.</summary>
    public IEnumerator<Wait> ReenableCanvas()
    {
        ShowCanvases(false);
        yield return Wait.RealSeconds(1);
        // The mission may have ended meanwhile, and shows what it wants.
        if (!missFinished) ShowCanvases(canvasVisible);
    }
}
