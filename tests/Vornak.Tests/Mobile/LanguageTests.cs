using System.Numerics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Menu;
using Vornak.Mobile;

namespace Vornak.Tests.Mobile;

public sealed class LanguageTests
{
    [Theory]
    [InlineData("CREDITS", "제작진")]
    [InlineData("Health: 200", "체력: 200")]
    [InlineData("Damaged Go-Kart 3", "파손된 카트 3")]
    [InlineData("12 deaths", "12번 사망")]
    [InlineData("Pistol, 8 rounds", "권총, 8발")]
    [InlineData("Nobody", "Nobody")]
    [InlineData("", "")]
    public void Whole_texts_are_translated_and_known_beginnings_and_ends(string english, string korean)
    {
        Assert.Equal(english, VornakLocalizationRuntime.Translate(english));
        VornakLocalizationRuntime.SetLanguage("KO");
        Assert.Equal(korean, VornakLocalizationRuntime.Translate(english));
    }

    /// <summary>Its letters take up another width.</summary>
    [Fact]
    public void A_text_changes_with_the_language_and_comes_back_except_what_players_write()
    {
        Label text = new SceneObject("Text").Add<Label>(), written = new SceneObject("Written").Add<Label>();
        new SceneObject("Field").Add<InputField>().Label = written;
        text.Text = written.Text = "CREDITS";
        (float Text, float Written) widths() => (text.PreferredSize.X, written.PreferredSize.X);
        (float, float) english = widths();
        VornakLocalizationRuntime.SetLanguage("ko");
        Assert.NotEqual(english.Item1, widths().Text);
        Assert.Equal(english.Item2, widths().Written);
        Assert.Equal("CREDITS", text.Text);
        VornakLocalizationRuntime.SetLanguage("xy");
        Assert.Equal(english, widths());
    }

    [Fact]
    public void Who_plays_by_touch_chooses_the_language_on_the_title_screen()
    {
        SceneObject row() => Find.Named("Language Selector")!;
        SceneList.Load("LevelSelect");
        Played.Run(0.1f);
        Assert.False(row().IsActive);

        Settings.SetInt("vornak_force_mobile_ui", 1);
        Played.Run(0.1f);
        Assert.True(row().IsActive);
        // The window is two thirds of the reference.
        ScriptedInput.Click(new Vector2(1280, 720) - new Vector2(30 + 4 + 82, 32 + 32) * 2 / 3);
        Played.Run(0.1f);
        Assert.True(VornakLocalizationRuntime.IsKorean);

        Find.First<MainMenuManager>()!.EnterSettings();
        Played.Run(0.1f);
        Assert.False(row().IsActive);
    }
}
