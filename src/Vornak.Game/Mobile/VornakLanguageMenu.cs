/*
 * Lets the player switch between English and Korean on the title screen. Bootstrap creates one
 * lasting object, Created builds the canvas and both buttons beneath it, and Frame decides each
 * time whether the panel shows and which button is lit. A click only stores the language through
 * VornakLocalizationRuntime; the colours follow when Frame reads the setting again.
 */
using Vornak.Engine.Interface;

namespace Vornak.Mobile;

/// <summary>Two buttons in the upper right corner of the title screen, for those who play by touch.</summary>
public sealed class VornakLanguageMenu : Component
{
    static readonly Color
        Chosen = new(0.12f, 0.58f, 0.94f, 0.86f), Other = new(0.025f, 0.035f, 0.055f, 0.66f),
        Over = new(0.68f, 0.95f, 1), Pressed = new(0.25f, 0.85f, 1);

    /// <summary>
    /// Filled by Created, which has to run before Frame uses them.
    /// </summary>
    Box panel = null!;
    Image englishImage = null!, koreanImage = null!;

    /// <summary>Before the first scene.</summary>
    public static void Bootstrap()
    {
        // An inactive menu counts as well, so repeated calls leave a single one.
        if (Find.First<VornakLanguageMenu>(includeInactive: true) != null) return;
        EngineCalls.NewObject.Call("QV Vornak Language Menu", typeof(VornakLanguageMenu)).Keep();
    }

    protected override void Created()
    {
        Canvas canvas = Box.Make("QV Language Canvas", Transform).Owner.Add<Canvas>();
        (canvas.Order, canvas.Scaling) = (32030, CanvasScaling.Height);
        // The panel hangs below the safe area rather than the canvas, so a notch does not cover
        // the buttons.
        Box safeArea = Box.Make("Safe Area", canvas.Transform);
        safeArea.Owner.Add<SafeArea>();
        panel = Box.Make("Language Selector", safeArea.Transform).Pin(Vector2.One, new(-30, -32), new(350, 72));
        // The offsets lie 174 apart and a button is 164 wide, which leaves a gap of 10.
        englishImage = CreateLanguageButton("English", -178, "en");
        koreanImage = CreateLanguageButton("한국어", -4, "ko");
        // Hidden until Frame has checked the scene and the screen.
        panel.Owner.Active = false;
    }

    Image CreateLanguageButton(string label, float x, string language)
    {
        SceneObject button = Box.Make(label, panel.Transform).Pin(Vector2.One, new(x, 0), new(164, 64)).Owner;
        Image image = button.Add<Image>();
        button.Add<Outline>().Color = Color.White.WithAlpha(0.42f);
        Button pressed = button.Add<Button>();
        pressed.Tints.Add(new() { Over = Over, Selected = Over, Pressed = Pressed, Fade = 0.08f });
        // Each button keeps its own language code in this closure. Choosing the current language
        // again just stores it once more.
        pressed.Clicked.Add(() =>
        {
            VornakLocalizationRuntime.SetLanguage(language);
            VornakHaptics.Confirm();
        });

        // The label lies over the button and takes no hits, so that presses reach the button.
        PlainLabel text = Box.Make("Label", button.Transform).Fill().Owner.Add<PlainLabel>();
        (text.Text, text.FontSize, text.Bold, text.TakesHits) = (label, 25, true, false);
        (text.Horizontal, text.Vertical) = (HorizontalAlignment.Center, VerticalAlignment.Middle);
        text.Owner.Add<Outline>().Color = Color.Black.WithAlpha(0.86f);
        return image;
    }

    protected override void Frame()
    {
        // The search for the menu manager comes last and runs only if the cheaper checks pass, as
        // this happens every frame.
        bool isShown = TouchScreen.IsUsed && !Window.IsScreenFilled && SceneList.Current.Name == MainMenuManager.Scene
            && Find.First<MainMenuManager>() is { currentScreen: MainMenuManager.Title };
        // Only the panel is switched off. This component sits on an object above it, so Frame goes
        // on running and can show it again.
        panel.Owner.Active = isShown;
        if (!isShown) return;
        // Read from the setting instead of remembered from the click, so a language set elsewhere
        // lights the right button too.
        bool isKorean = VornakLocalizationRuntime.IsKorean;
        (englishImage.Color, koreanImage.Color) = isKorean ? (Other, Chosen) : (Chosen, Other);
    }
}
