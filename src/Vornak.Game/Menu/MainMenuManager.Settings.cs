using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>What the settings change in the menu itself. Each control keeps its own setting.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>Samples of the colours that the player mixes.</summary>
    public Image crossColorImage = null!, scarfPreview1 = null!, scarfPreview2 = null!;

    /// <summary>The pages of the settings screen. The first is open.</summary>
    public SceneObject[] settingsPages = [];

    /// <summary>Each opens the page of the same place; that of the open page is lit and rests.</summary>
    public Button[] settingsTabs = [];

    /// <summary>How loud the music is.</summary>
    public float volume;

    void ApplySettings()
    {
        music.Volume = volume = Settings.GetFloat("musicVol");
        AudioListener.Volume = Settings.GetFloat("masterVol");
        GameWindow.IsBorderless = Settings.GetInt("borderless") > 0;
        if (Camera.Main?.Get<PostEffects>() is { } effects) GameManager.ApplyPictureSettings(effects);
        if (currentScreen != SettingsScreen) return;
        crossColorImage.Color = Color.FromHsv(Settings.GetFloat("crossHue"), Settings.GetFloat("crossSat"), 1);
        scarfPreview1.Color = PlayerScript.StoredColor("scSt");
        scarfPreview2.Color = PlayerScript.StoredColor("scEn");
    }

    public void ShowSettingsPage(int page)
    {
        for (int i = 0; i < settingsPages.Length; i++)
        {
            settingsPages[i].Active = i == page;
            settingsTabs[i].Interactive = i != page;
        }
    }
}
