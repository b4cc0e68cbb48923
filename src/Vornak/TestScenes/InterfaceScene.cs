/*
 * Lays out a sheet of text samples and one panel on a canvas, to judge fonts, sizes and markup by
 * eye. The local function Line adds one label and moves the shared height y down, so the order of
 * its calls is the order on the screen. The background is made before them, and the panel is
 * placed without regard to y.
 */
using Vornak.Engine.Interface;

namespace Vornak;

public static partial class TestScenes
{
    static void ShowInterface(Scene scene)
    {
        Canvas canvas = new SceneObject("Canvas").Add<Canvas>();
        Image back = Box.Make("Back", canvas.Transform).Fill().Owner.Add<Image>();
        back.Color = new(0.1f, 0.13f, 0.16f);
        float y = -30;
        void Line(string text, float size, bool bold = false, float spacing = 0)
        {
            Box box = Box.Make("Text", canvas.Transform).Pin(new(0, 1), new(40, y), new(1500, size * 1.2f));
            Label label = box.Owner.Add<Label>();
            (label.Text, label.FontSize, label.Bold, label.Spacing) = (text, size, bold, spacing);
            label.Color = new(0.937f, 0.902f, 0.824f);
            // The step grows with the font: size 120 takes y from -30 to -192, then size 44 to
            // -251.4. As a box is 1.2 sizes high, 0.15 of a size stays free below it.
            y -= size * 1.35f;
        }
        Line("VORNAK 0123456789", 120, true);
        Line("MULTIPLAYER  PLAY  LEVEL EDITOR", 44, true, 0.03f);
        Line("The quick brown fox jumps over the lazy dog. 1234567890 (%&$)", 36);
        Line("The quick brown fox jumps over the lazy dog. 1234567890 (%&$)", 28);
        Line("The quick brown fox jumps over the lazy dog. 1234567890 (%&$)", 22);
        Line("HEALTH  SPECIES  BEST RANK  VERSION 0.1", 20, true, 0.08f);
        Line("The quick brown fox jumps over the lazy dog. 1234567890 (%&$)", 18);
        Line("누가 불을 껐지? 모두 쓰러진다. 누군가는 일어선다. 설정 소리 그림", 30);
        // Nested tags stand beside a tag of an unknown name and a bare less-than sign, which opens
        // no tag.
        Line("Plain <color=#F0B13A>accent <b>bold</b></color> <color=red>red <i>italic</i> <u>under line</u></color> <size=50%>small</size> <unknown> 3 < 4", 30);
        Image panel = Box.Make("Panel", canvas.Transform).Pin(new(1, 0), new(-60, 60), new(420, 300)).Owner.Add<Image>();
        panel.Sprite = Resources.Load<Sprite>("hud/panel");
        panel.Color = new(0.043f, 0.055f, 0.078f, 0.58f);
    }
}
