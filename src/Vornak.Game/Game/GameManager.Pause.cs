/*
 * Opens and closes the pause menu, leaves the level for another scene and stores the volume
 * sliders' values. Manage calls ReadPauseKeys in each frame, after counting pauseCooldown down.
 * Pause, Restart, MainMenu and BackToEditor pass their work to GameHooks as a delegate, and the
 * scene changes end in SceneLoader.
 */
using Vornak.Editor;
using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>The pause menu, and the ways out of a level.</summary>
public sealed partial class GameManager
{
    /// <summary>Seconds of game time between two openings of the pause menu.</summary>
    const float PauseInterval = 1.5f;

    /// <summary>In place of this quote the menu tells what music plays.</summary>
    const int SongQuote = 60;

    /// <summary>The menu is open. The time scale follows by itself.</summary>
    public bool paused;
    /// <summary>
    /// Manage lowers this by Time.Delta without a floor; the menu can open only once it is below
    /// zero.
    /// </summary>
    public float pauseCooldown;

    /// <summary>The level came from the level editor, and a key leads back there.</summary>
    public bool canGoToEditor;
    public SceneObject pauseMenu = null!, editorButton = null!;
    public string[] pauseMenuQuotes = [];
    public Label pauseMenuText = null!;
    public Label killsText = null!, deathsText = null!, shotsText = null!;
    public Slider musicVolSlider = null!, masterVolSlider = null!;

    void SetUpPauseMenu()
    {
        // Started has already set AudioListener.Volume from this setting, so slider and sound
        // agree.
        masterVolSlider.SetQuietly(Settings.GetFloat("masterVol"));
        musicVolSlider.SetQuietly(Settings.GetFloat("musicVol"));
    }

    void ReadPauseKeys()
    {
        if (QVInput.GetKeyDown(Key.Escape))
        {
            // Closing has no cooldown. While the error image is active, Manage sets paused again
            // in the next frame.
            if (paused) UnPause();
            else Pause();
        }
        if (paused && editorButton.Active && QVInput.GetKeyDown(Key.B)) BackToEditor();
    }

    public void Pause()
    {
        GameCall call = new() { Game = this };
        // The static lambda captures nothing, so the manager travels inside the call.
        GameHooks.Pause.Run(ref call, static (ref c) => c.Game.OpenPause());
    }

    void OpenPause()
    {
        // Zero still refuses: after an opening sets 1.5, more than 1.5 seconds of game time must
        // pass.
        if (pauseCooldown >= 0 || GameHooks.IsObserved.Call(player.observed)) return;
        pauseCooldown = PauseInterval;
        paused = true;
        pauseMenu.Active = true;
        editorButton.Active = canGoToEditor;
        // Without quotes the song line is chosen, so the empty array is never indexed.
        int quote = pauseMenuQuotes.Length == 0 ? SongQuote : Chance.Range(0, pauseMenuQuotes.Length - 1);
        pauseMenuText.Text = quote == SongQuote ? NowPlaying() : pauseMenuQuotes[quote];
        deathsText.Text = $"{Settings.GetInt("deaths")} deaths";
        killsText.Text = $"{Settings.GetInt("kills")} kills";
        shotsText.Text = $"{Settings.GetInt("shotsFired")} shots fired";
    }

    static string NowPlaying() => MusicManager.main?.curPlaying is { } track ? $"The song playing is {track.trackName}" : "Nothing is playing.";

    public void UnPause()
    {
        paused = false;
        pauseMenu.Active = false;
    }

    public void Restart()
    {
        GameCall call = new() { Game = this };
        GameHooks.Restart.Run(ref call, static (ref _) => Open(SceneList.Current.Name));
    }

    public void MainMenu()
    {
        GameCall call = new() { Game = this };
        GameHooks.MainMenu.Run(ref call, static (ref _) =>
        {
            SceneLoader loader = SceneLoader.Ensure();
            // If loading is refused, the level string and the warning flag keep their values.
            if (!loader.LoadScene(MainMenuManager.Scene)) return;
            loader.levelEditString = "";
            loader.hadEditorWarning = false;
        });
    }

    public void BackToEditor()
    {
        GameCall call = new() { Game = this };
        GameHooks.BackToEditor.Run(ref call, static (ref _) =>
        {
            // Asked before leaving the plaza, because the answer also picks the scene afterwards.
            bool isInPlaza = GameHooks.IsInPlaza.Call();
            if (isInPlaza) GameHooks.LeavePlaza.Call();
            Open(isInPlaza ? MainMenuManager.Scene : LevelEditor.Scene);
        });
    }

    public void QuitGame() => EngineCalls.Quit.Call();

    static void Open(string scene) => SceneLoader.Ensure().LoadScene(scene);

    public void MusicVolumeChanged(float volume)
    {
        Settings.SetFloat("musicVol", volume);
        // The setting is saved in either case, but this player follows it only with simple music
        // on.
        if (Settings.GetInt("simpleMusic") > 0) MusicManager.desiredVolume = volume;
        if (NewMusicManager.main is { } layered) layered.desiredVolume = volume;
    }

    public void MasterVolumeChanged(float volume)
    {
        AudioListener.Volume = volume;
        Settings.SetFloat("masterVol", volume);
    }
}
