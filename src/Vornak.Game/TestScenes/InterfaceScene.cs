/*
 * ShowInterface creates a page of controls from a template and gives each button, slider, toggle
 * and input field a handler that writes to one shared label, so the latest event replaces the text
 * of the one before. It then fills a list with level buttons and ends with ShowWorldTexts, which
 * sets up a camera, a light and texts around a crate in the world.
 */
using Vornak.Engine.Interface;

namespace Vornak;

public static partial class TestScenes
{
    /// <summary>Every control and kind of text. A line at the bottom says what was done last.</summary>
    static void ShowInterface(Scene scene)
    {
        Transform page = Template.Named("Interface/AllControls").Create(Vector2.Zero).Transform;
        // The handlers below capture this label. The template must contain this path, as a missing
        // one fails here.
        Label news = page.Find("Settings/News")!.Owner.Get<Label>()!;
        foreach (Button button in page.Owner.GetAllInChildren<Button>()) button.Clicked.Add(b => news.Text = $"{b.Owner.Name} was pressed.");
        // The name comes from the parent of the slider's object, as with the toggles below. The
        // format keeps at most two decimals: 0.333 is shown as 0.33 and 1 as 1.
        foreach (Slider slider in page.Owner.GetAllInChildren<Slider>()) slider.Changed.Add(v => news.Text = $"{slider.Transform.Parent!.Owner.Name} is {v:0.##}.");
        foreach (Toggle toggle in page.Owner.GetAllInChildren<Toggle>()) toggle.Changed.Add(on => news.Text = $"{toggle.Transform.Parent!.Owner.Name} is {(on ? "on" : "off")}.");
        foreach (InputField field in page.Owner.GetAllInChildren<InputField>()) field.Ended.Add(text => news.Text = $"{field.Owner.Name} says “{text}”.");

        Transform levels = page.Find("Levels/View/Content")!;
        for (int i = 1; i <= 14; i++)
        {
            SceneObject level = Template.Named("Interface/Button").Create(levels);
            level.Name = $"Level {i}";
            level.GetInChildren<Label>()!.Text = $"LEVEL {i}";
            // These buttons are made after the loop over the page's buttons has run, so they need
            // a handler here.
            level.Get<Button>()!.Clicked.Add(b => news.Text = $"{b.Owner.Name} was pressed.");
        }
        ShowWorldTexts();
    }

    /// <summary>A number behind a crate and one before it, and a sign that leans.</summary>
    static void ShowWorldTexts()
    {
        Camera camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = new(0.086f, 0.106f, 0.157f);
        new SceneObject("Daylight").Add<GlobalLight>();
        SpriteRenderer crate = new SceneObject("Crate") { Transform = { Position = new(0, -4.2f) } }.Add<SpriteRenderer>();
        crate.Sprite = Resources.Load<Sprite>("world/crate");
        // The order places a text against the crate, whose own order is left at its default: -1
        // for the text behind it, 1 for the one before it.
        void Write(string text, Vector2 position, float angle, float size, int order)
        {
            WorldText written = new SceneObject(text) { Transform = { Position = position, Angle = angle } }.Add<WorldText>();
            (written.Text, written.FontSize, written.Order, written.Bold, written.Color) = (text, size, order, true, new(0.94f, 0.69f, 0.23f));
        }
        Write("BEHIND", new(0, -3.55f), 0, 0.5f, -1);
        Write("41", new(0.2f, -4.3f), 0, 0.5f, 1);
        Write("WAY <color=#EFE6D2>OUT</color>", new(-2.4f, -4.2f), 12, 0.7f, 0);
    }
}
