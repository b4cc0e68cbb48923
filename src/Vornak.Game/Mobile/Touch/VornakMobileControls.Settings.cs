/*
 * Builds the settings panel for touch play and the buttons that open it. The buttons only set or
 * clear settingsOpen; Show, which runs from Frame, reads that flag to switch the panel and to hide
 * the other controls. While the panel is open Show also calls RefreshSettingsText, so the toggles
 * change only the stored value and leave their wording to it.
 */
using Vornak.Engine.Interface;
using static Vornak.Mobile.TouchParts;

namespace Vornak.Mobile;

// The settings of touch play.
public sealed partial class VornakMobileControls
{
    Box settingsPanel = null!;
    PlainLabel hapticText = null!, focusText = null!;
    bool settingsOpen;

    SceneObject CreateSettingsButton(string word, Transform parent, Vector2 position, Vector2 size, Vector2 corner)
    {
        PlainLabel label = MakeButton(word, parent, word, 18, new(0.025f, 0.035f, 0.055f, 0.78f), Color.White.WithAlpha(0.42f), OpenSettings);
        // The label is a child of the button, so position and size must go to its parent.
        Box button = label.Transform.Parent!.Owner.Get<Box>()!;
        button.Pin(corner, position, size);
        return button.Owner;
    }

    void BuildSettingsPanel()
    {
        (settingsPanel, Transform card) = MakePanel("Mobile Settings", safeArea.Transform, 0.84f, "Card", new(680, 520),
            new(0.025f, 0.045f, 0.075f, 0.98f), new(0.2f, 0.85f, 1, 0.85f));
        MakeTitle(card, "MOBILE SETTINGS / 모바일 설정", 30, 34, new(620, 64));
        hapticText = CreateOption(card, 92, static () => VornakHaptics.SetEnabled(!VornakHaptics.Enabled));
        focusText = CreateOption(card, -4, static () =>
        {
            QVVornakFocusButton.IsHoldMode = !QVVornakFocusButton.IsHoldMode;
            Settings.Save();
            VornakHaptics.Confirm();
        });
        // Without an action this entry only shows its text, and no field keeps its label because
        // the text stays as it is.
        CreateOption(card, -100, null).Text = "VSYNC: ON";
        CreateOption(card, -202, CloseSettings).Text = "CLOSE / 닫기";
    }

    /// <summary>
    /// The height y counts from the middle of the card. Entries are 76 high, so the steps of 96
    /// from 92 to -4 to -100 leave gaps of 20. The swap list makes its close button here too.
    /// </summary>
    static PlainLabel CreateOption(Transform card, float y, Action? action)
    {
        PlainLabel label = MakeButton("Option", card, "", 24, new(0.07f, 0.12f, 0.18f, 0.95f), new(0.5f, 0.9f, 1, 0.65f), action);
        label.Transform.Parent!.Owner.Get<Box>()!.Pin(Centre, new(0, y), new(520, 76));
        return label;
    }

    void OpenSettings()
    {
        settingsOpen = true;
        VornakHaptics.UiTick();
    }

    void CloseSettings()
    {
        settingsOpen = false;
        VornakHaptics.Confirm();
    }

    /// <summary>
    /// Runs in each frame with the panel open, so a change of language or of either option shows
    /// without further calls.
    /// </summary>
    void RefreshSettingsText()
    {
        bool isKorean = VornakLocalizationRuntime.IsKorean, isHold = QVVornakFocusButton.IsHoldMode;
        hapticText.Text = (isKorean, VornakHaptics.Enabled) switch
        {
            (true, true) => "햅틱 피드백: ON",
            (true, false) => "햅틱 피드백: OFF",
            (false, true) => "HAPTIC FEEDBACK: ON",
            _ => "HAPTIC FEEDBACK: OFF",
        };
        focusText.Text = (isKorean, isHold) switch
        {
            (true, true) => "집중 조작: 누르고 있기",
            (true, false) => "집중 조작: 토글",
            (false, true) => "FOCUS MODE: HOLD",
            _ => "FOCUS MODE: TOGGLE",
        };
    }
}
