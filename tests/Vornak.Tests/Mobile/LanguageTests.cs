/*
 * Checks how texts are translated and how signs change for players who use touch. Translate is
 * asked directly for single texts, while Translation.Current, which Bootstrap sets up, is what
 * labels go through when they are laid out. Tests for touch therefore set Device.IsMobile before
 * Bootstrap and then compare a text with what Current makes of it. The last test goes through the
 * title screen instead and clicks its language row.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Menu;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Tests.Mobile;

public sealed class LanguageTests
{
    [Theory]
    [InlineData("CREDITS", "제작진")]
    [InlineData("Health: 200", "체력: 200")]
    [InlineData("Damaged Go-Kart 3", "파손된 카트 3")]
    [InlineData("12 deaths", "12번 사망")]
    [InlineData("Pistol, 8 rounds", "권총, 8발")]
    [InlineData("PLAY suggests loading their map (12 KiB).", "PLAY 님이 자기 맵을 불러오자고 합니다 (12 KiB).")]
    [InlineData("Could not create lobby: Directory request failed: Connection refused (a:80)", "로비를 만들지 못했습니다: 로비 서버에 요청하지 못했습니다: 연결이 거부되었습니다 (a:80)")]
    [InlineData("Nobody", "Nobody")]
    [InlineData("", "")]
    public void Whole_texts_are_translated_and_known_beginnings_ends_and_sentences(string english, string korean)
    {
        // Before a language is chosen, each text comes back as it is.
        Assert.Equal(english, VornakLocalizationRuntime.Translate(english));
        // Capitals are accepted for the code. Texts without an entry, such as "Nobody" and the
        // empty one, stay unchanged in Korean as well.
        VornakLocalizationRuntime.SetLanguage("KO");
        Assert.Equal(korean, VornakLocalizationRuntime.Translate(english));
    }

    [Theory]
    [InlineData("en", "<color=#FFC14D>Hold TK</color>  lift", "Point at the ledge and jump. <color=#FFC14D>▲</color>  up, <color=#FFC14D>▼</color>  let go")]
    [InlineData("ko", "<color=#FFC14D>염력 누르기</color>  들어 올리기", "턱을 보고 점프.\n<color=#FFC14D>▲</color>  위로, <color=#FFC14D>▼</color>  놓기")]
    public void Signs_name_the_controls_to_whoever_plays_with_fingers(string language, string lift, string climb)
    {
        string[] signs = ["<color=#FFC14D>Hold right mouse</color>  lift", "Point at the ledge and jump. <color=#FFC14D>W</color>  up, <color=#FFC14D>S</color>  let go", "CREDITS"];
        VornakLocalizationRuntime.SetLanguage(language);
        string credits = VornakLocalizationRuntime.Translate("CREDITS");
        // Without touch the sign must not name the button TK, whichever language is set. Current
        // may still be null here.
        Assert.DoesNotContain("TK", Translation.Current?.Invoke(signs[0]) ?? "");
        Device.IsMobile = true;
        VornakLocalizationRuntime.Bootstrap();
        // The third sign names no key, so it gets the plain translation and nothing more.
        Assert.Equal([lift, climb, credits], signs.Select(Translation.Current!));
    }

    /// <summary>All that a mission teaches, with the keys that hang over its things.</summary>
    [Fact]
    public void No_sign_of_the_training_names_a_key_to_fingers()
    {
        Device.IsMobile = true;
        VornakLocalizationRuntime.Bootstrap();
        SceneLoader.Ensure().LoadScene("tutorial1");
        while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
        // Signs mark their keys with a colour tag, which is how they are found.
        string[] signs = [.. Find.All<WorldText>().Select(static text => text.Text).Where(static text => text.Contains("<color"))];
        // Without enough signs the next check would pass on an empty list.
        Assert.True(signs.Length > 10);
        Assert.DoesNotContain(signs, static sign => Translation.Current!(sign) == sign);
        Assert.Equal("hud/key-use", PlayerScript.player!.buttonKeyIcon.Sprite!.Name);
    }

    [Fact]
    public void No_screen_names_a_key_to_fingers()
    {
        Device.IsMobile = true;
        VornakLocalizationRuntime.Bootstrap();
        HashSet<string> texts = [];
        foreach (string scene in (string[])["ViolenceWarning", MainMenuManager.Scene, "tutorial1"])
        {
            SceneLoader.Ensure().LoadScene(scene);
            while (SceneLoader.main!.isLoading) Loop.RunFrame(0.02f);
            // A set, since the scenes can share texts; hidden ones are included.
            texts.UnionWith(Find.All<TextGraphic>(includeInactive: true).Select(static text => text.Text));
        }
        // The language is still English, so whatever differs was changed for touch alone.
        string[] changed = [.. texts.Where(static text => Translation.Current!(text) != text)];
        Assert.True(changed.Length > 5);
        // Looks for names of keys, for beginnings such as "F: " with a single capital, and for
        // words that speak of pressing or clicking.
        Assert.DoesNotContain(texts.Select(Translation.Current!), static text => Regex.IsMatch(text, @"SPACE|ESC\b|^[A-Z]: |Press |Click "));
        VornakLocalizationRuntime.SetLanguage("ko");
        // Stricter than in English: the changed texts may keep no Latin letter at all.
        Assert.DoesNotContain(changed.Select(Translation.Current!), static text => Regex.IsMatch(text, "[A-Za-z]"));
    }

    /// <summary>Its letters take up another width.</summary>
    [Fact]
    public void A_text_changes_with_the_language_and_comes_back_except_what_players_write()
    {
        Label text = new SceneObject("Text").Add<Label>(), written = new SceneObject("Written").Add<Label>();
        // Being the label of an input field is what exempts this text from translation.
        new SceneObject("Field").Add<InputField>().Label = written;
        text.Text = written.Text = "CREDITS";
        (float Text, float Written) widths() => (text.PreferredSize.X, written.PreferredSize.X);
        (float, float) english = widths();
        VornakLocalizationRuntime.SetLanguage("ko");
        // Width shows what is drawn, while Text goes on giving the English that was set.
        Assert.NotEqual(english.Item1, widths().Text);
        Assert.Equal(english.Item2, widths().Written);
        Assert.Equal("CREDITS", text.Text);
        // An unknown language leads back to English.
        VornakLocalizationRuntime.SetLanguage("xy");
        Assert.Equal(english, widths());
    }

    [Fact]
    public void Who_plays_by_touch_chooses_the_language_on_the_title_screen()
    {
        // Found by name each time, even while it is inactive.
        SceneObject row() => Find.Named("Language Selector")!;
        SceneList.Load("LevelSelect");
        Played.Run(0.1f);
        Assert.False(row().IsActive);

        // This setting brings up the touch controls without Device.IsMobile.
        Settings.SetInt("vornak_force_mobile_ui", 1);
        Played.Run(0.1f);
        Assert.True(row().IsActive);
        // The window is two thirds of the reference.
        ScriptedInput.Click(new Vector2(1280, 720) - new Vector2(30 + 4 + 82, 32 + 32) * 2 / 3);
        // The click fell at about (1203, 677): the offset of (116, 64) from the corner, times two
        // thirds, is (77, 43).
        Played.Run(0.1f);
        Assert.True(VornakLocalizationRuntime.IsKorean);

        Find.First<MainMenuManager>()!.EnterSettings();
        Played.Run(0.1f);
        // The settings hide the row although touch is still forced.
        Assert.False(row().IsActive);
    }
}
