using Vornak.Core;

namespace Vornak.Game;

public record struct GameCall(GameManager game);

/// <summary>Pausing and starting over.</summary>
public sealed partial class GameManager
{
    public static readonly Operation<GameCall> PausePoint = new(), RestartPoint = new();

    /// <summary>Seconds of game time between two openings of the pause menu.</summary>
    const float PauseInterval = 1.5f;

    /// <summary>The pause menu is open. The time scale follows by itself.</summary>
    public bool paused;
    public float pauseCooldown;
    public SceneObject? pauseMenu;

    public void Pause()
    {
        GameCall call = new(this);
        PausePoint.Run(ref call, static (ref GameCall c) => c.game.OpenPause());
    }

    void OpenPause()
    {
        if (pauseCooldown >= 0) return;
        pauseCooldown = PauseInterval;
        paused = true;
        if (pauseMenu != null) pauseMenu.Active = true;
        Mouse.CursorIsShown = true;
    }

    public void UnPause()
    {
        paused = false;
        if (pauseMenu != null) pauseMenu.Active = false;
        Mouse.CursorIsShown = false;
    }

    public void Restart()
    {
        GameCall call = new(this);
        RestartPoint.Run(ref call, static (ref GameCall _) => SceneLoader.Ensure().LoadScene(SceneList.Current.Name));
    }
}
