/*
 * Shows a block of network and timing figures over the game while it is switched on. Toggle makes
 * the label at its first use and flips it afterwards. Update belongs in every frame, even while
 * the label is hidden, because it also drives the sampling from which the figures per second come.
 * Write puts the whole text together from one reading of the line's statistics.
 */
using System.Globalization;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Input;
using static Vornak.Online.MultiplayerPerformance;

namespace Vornak.Online;

/// <summary>The line and what it costs, in figures. Control and C copy them.</summary>
sealed class NetworkStatistics(MultiplayerHudUi ui)
{
    const double RefreshInterval = 0.25;

    Label? text;
    double nextRefresh;

    public void Toggle()
    {
        if (!MultiplayerSession.IsInLobby) return;
        // Make hands the label over inactive, so the flip in the next line turns it on the first
        // time.
        text ??= Make();
        text.Owner.Active = !text.Owner.Active;
        MultiplayerHud.AddSystemMessage($"Network debug: {(text.Owner.Active ? "ON" : "OFF")}");
    }

    /// <summary>Below what the mission shows.</summary>
    Label Make()
    {
        Label made = ui.CreateText(new(0, 1), new(42, -120), new(920, 400), 13, HorizontalAlignment.Left);
        (made.Vertical, made.Verbatim, made.Plate) = (VerticalAlignment.Top, true, Color.Black.WithAlpha(0.5f));
        made.Owner.Active = false;
        return made;
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        // Stands before the test for visibility, so sampling goes on while nothing is shown.
        Sample();
        if (text is not { IsActive: true }) return;
        // Copies what was last written, which may be up to one RefreshInterval old, so the
        // clipboard gets the same figures as the picture.
        if (QVInput.GetKeyDown(Key.C) && (QVInput.GetKey(Key.LeftControl) || QVInput.GetKey(Key.RightControl))) Clipboard.Text = text.Text;
        if (Time.RealNow < nextRefresh) return;
        nextRefresh = Time.RealNow + RefreshInterval;
        text.Text = Write();
    }

    static string Write()
    {
        // Read once, so that the total and the shares that Share works out from it belong
        // together.
        NetworkDebugStats line = MultiplayerSession.DebugStats();
        return string.Create(CultureInfo.InvariantCulture, $"""
            MODE {MultiplayerSession.ActiveTransport}   HOST FPS {HostSpeed.FramesPerSecond}
            PING {(line.PingMs < 0 ? "-" : line.PingMs)} ms   RX {line.ReceivedBytesPerSecond / 1024f:0.0} KB/s   TX {line.SentBytesPerSecond / 1024f:0.0} KB/s   PLOSS {line.PacketLossPercent:0.0}%
            OUT/s  NPC P:{Of(Figure.NpcPacketsSent)} S:{Of(Figure.NpcsSent)}   WORLD P:{Of(Figure.WorldPacketsSent)} S:{Of(Figure.ThingsSent)}
            IN/s   NPC P:{Of(Figure.NpcPacketsReceived)} S:{Of(Figure.NpcsReceived)}   WORLD P:{Of(Figure.WorldPacketsReceived)} S:{Of(Figure.ThingsReceived)}
            CPU/s  NPC {Of(Figure.Npcs):0.0}ms  WORLD {Of(Figure.World):0.0}ms  AVATAR {Of(Figure.Avatars):0.0}ms  DIST {Of(Figure.Distances):0.0}ms
            AV S {Of(Figure.TellingOwn):0.0}ms  A {Of(Figure.ShowingOthers):0.0}ms
            TX MIX  NPC {Share(line.SentNpcBytesPerSecond)}  WORLD {Share(line.SentWorldBytesPerSecond)}
                    AVATAR {Share(line.SentAvatarBytesPerSecond)}  OTHER {Share(line.SentOtherBytesPerSecond)}
            """);

        // With nothing sent the share is 0 instead of a division by zero. 2048 bytes out of 8192
        // give "2.0KB 25%".
        string Share(int bytes) => string.Create(CultureInfo.InvariantCulture, $"{bytes / 1024f:0.0}KB {(line.SentBytesPerSecond > 0 ? 100f * bytes / line.SentBytesPerSecond : 0):0}%");
    }
}
