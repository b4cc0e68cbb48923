using Vornak.Engine.Interface;

namespace Vornak.Online;

// What all read of the round: over the whole picture, and where the game counts enemies and time.
public sealed partial class PropHuntSystem
{
    const float MessageSize = 48, Shade = 0.75f;

    static readonly ScreenMessageOverlay overlay = new();

    /// <summary>A text is made anew when its numbers change, not in each frame.</summary>
    sealed class Counter(Func<int, int, string> say)
    {
        (int, int)? shown;
        string text = "";

        public string Of(int first, int second = 0)
        {
            if (shown != (first, second)) (shown, text) = ((first, second), say(first, second));
            return text;
        }
    }

    static readonly Counter countdown = new(static (seconds, _) => $"You're hunter!\n{seconds}"), left = new(static (some, all) => $"Props: {some}/{all}"),
        clock = new(static (seconds, _) => $"{seconds}s");

    /// <summary>Whether the game itself showed the time; nothing while it counts itself.</summary>
    static bool? timeWasShown;

    internal static void AttachMessages() => GameHooks.MissionFrame.Attach(HookPlace.PropHunt, end: static (ref call, _, ref _) => Count(call.Mission));

    /// <summary>Seekers see nothing while the others hide, and nobody sees anything before a round, unless he looks at the lobby.</summary>
    static void ShowMessage()
    {
        switch (phase)
        {
            case PropHuntPhase.Waiting when !GameManager.main.paused && VornakMultiplayerPlugin.Instance is not { visible: true }: overlay.Show("WAITING FOR PLAYERS", 1, fontSize: MessageSize); break;
            case PropHuntPhase.Hiding when IsHunter(Own): overlay.Show(countdown.Of((int)Math.Ceiling(Left(deadline))), 1, fontSize: MessageSize); break;
            case PropHuntPhase.PropsWin: overlay.Show("PROPS WIN!", Shade, fontSize: MessageSize); break;
            case PropHuntPhase.HunterWins: overlay.Show("HUNTERS WIN!", Shade, fontSize: MessageSize); break;
            default: overlay.Hide(); break;
        }
    }

    static void Count(MissionManager mission)
    {
        Label time = mission.ingameTimeText;
        if (!Enabled)
        {
            if (timeWasShown is not { } wasShown) return;
            timeWasShown = null;
            time.Owner.Active = wasShown;
            mission.SetKills(mission.killAmount, mission.totalEnemyCount);
            return;
        }
        timeWasShown ??= time.Owner.Active;
        time.Owner.Active = true;
        mission.killsText.Text = left.Of(AliveProps, TotalProps);
        time.Text = clock.Of((int)Math.Ceiling(SecondsRemaining));
    }
}
