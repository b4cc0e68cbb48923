using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>What the game warns of before its menu. Any key or touch goes on.</summary>
public sealed class ViolenceScreen : Component
{
    /// <summary>How much blacker or brighter the picture grows in a second.</summary>
    const float FadeSpeed = 1.5f;

    /// <summary>1 is black.</summary>
    public float fade = 1;
    public bool clicked;
    public Image img = null!;

    protected override void Frame()
    {
        WarningCall call = new() { Screen = this };
        MenuHooks.WarningFrame.Run(ref call, static (ref c) => c.Screen.Warn());
    }

    void Warn()
    {
        clicked |= QVInput.AnyKeyDown || Touches.All.Length > 0;
        fade = Maths.Clamp01(fade + (clicked ? FadeSpeed : -FadeSpeed) * Time.Delta);
        img.Color = Color.Black.WithAlpha(fade);
        if (clicked && fade == 1) SceneList.Load(MainMenuManager.Scene);
    }
}
