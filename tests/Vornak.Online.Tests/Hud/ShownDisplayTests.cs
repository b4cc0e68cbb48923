/*
 * Looks for texts that do not fit, in the arsenal, the table of players and the board after a
 * mission. One lobby with names of the greatest length goes through all three, and at each stop
 * Look tries every listed window size in both languages. The arsenal is closed before Tab is held,
 * and the mission is finished last.
 */
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Mobile;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.CustomProps;
using Vornak.Tests.Modes;
using Vornak.Tests.Players;

namespace Vornak.Tests.Hud;

public sealed class ShownDisplayTests : MirrorGame
{
    public override void Dispose()
    {
        // The arsenal menu hooks into this static member, which would otherwise outlast the test.
        ArsenalRuntime.Opened = null;
        VornakLocalizationRuntime.SetLanguage("en");
        base.Dispose();
    }

    [Fact]
    public void All_texts_have_room_in_every_window_and_language()
    {
        ArsenalMenu.Attach();
        parts = [new ScoreboardSystem()];
        Begin(PropLevels.Prop("Arsenal").At(0, 1));
        SceneObject hud = new SceneObject("Hud").Add<MultiplayerHud>().Ui.Canvas.Owner;
        for (ushort id = 2; id <= 8; id++)
        {
            // 32 characters are the most that a name keeps; W is wide among Latin letters, and
            // Hangul is wider still and needs other glyphs.
            others.Send(id, new HelloPacket(id % 2 == 0 ? new('W', 32) : new('한', 32)));
            // A copy, because a lambda would share the counter of the loop.
            ushort came = id;
            Until(() => MultiplayerSession.HasPeer(came));
        }
        ScriptedInput.Tap(Key.B);
        Run(0.1f);
        Look(Find.First<ArsenalMenu>()!.Owner);
        ScriptedInput.Tap(Key.Escape);
        Run(0.1f);
        ScriptedInput.Hold(Key.Tab);
        Look(hud);
        ScriptedInput.Release(Key.Tab);
        MissionManager.main!.FinishMission();
        // Long enough for the board, which does not come at once.
        Run(6);
        Look(hud);

        static void Look(SceneObject shown)
        {
            foreach ((int width, int height) in ((int, int)[])[(1280, 720), (1920, 1080), (2560, 1080), (1024, 768)])
                foreach (string language in (string[])["en", "ko"])
                {
                    GameWindow.Size = new(width, height);
                    VornakLocalizationRuntime.SetLanguage(language);
                    // Size and language take effect in the next frames, so the texts are measured
                    // only after these.
                    Run(0.1f);
                    string faults = string.Join("; ", ShownTexts.FaultsIn(shown));
                    Assert.True(faults == "", $"{width} × {height}, {language}: {faults}");
                }
        }
    }
}
