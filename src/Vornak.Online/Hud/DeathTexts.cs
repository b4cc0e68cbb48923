/*
 * Keeps three labels at the upper edge up to date for a dead or watching player. Update calls
 * Watching and Waiting each frame; both first decide what is visible, then rewrite a text only if
 * its content changed. Only the watching texts yield when something else needs the room.
 */
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Tells the dead when they come back, or whom they watch.</summary>
sealed class DeathTexts(MultiplayerHudUi ui)
{
    readonly Label watched = ui.CreateText(new(0.5f, 1), new(0, -125), new(1200, 38), 24, HorizontalAlignment.Center, bold: true),
        hint = ui.CreateText(new(0.5f, 1), new(0, -158), new(900, 30), 16, HorizontalAlignment.Center),
        respawn = ui.CreateText(new(0.5f, 1), new(0, -378), new(600, 40), 24, HorizontalAlignment.Center, bold: true);

    (bool IsWatching, string? Name) shown;
    /// <summary>
    /// No countdown goes below 0, so -1 makes the first one count as changed.
    /// </summary>
    int shownSeconds = -1;

    /// <summary>Once a frame.</summary>
    /// <param name="hasRoom">Nothing else stands at the upper edge.</param>
    public void Update(bool hasRoom)
    {
        bool isInLevel = GameManager.IsInLevel && MissionManager.main is not { finished: true };
        Watching(isInLevel && hasRoom);
        Waiting(isInLevel);
    }

    void Watching(bool mayShow)
    {
        (bool IsWatching, string? Name) now = (mayShow && LocalPlayerReplication.IsSpectating, LocalPlayerReplication.Watched?.remoteName);
        watched.Owner.Active = now.IsWatching;
        hint.Owner.Active = now is (true, not null);
        // Hiding leaves the remembered state alone, since the label still holds that text when it
        // shows again.
        if (!now.IsWatching || now == shown) return;
        shown = now;
        watched.Text = now.Name == null ? "NO ALIVE PLAYERS" : "SPECTATING " + SystemChat.EscapeRichText(now.Name);
        hint.Text = "A/D or mouse wheel to switch player";
    }

    void Waiting(bool mayShow)
    {
        respawn.Owner.Active = mayShow && NetworkAvatarManager.LocalBody is { isAlive: false } && LocalPlayerReplication.Instance is { CanRespawn: true, RespawnAt: >= 0 };
        if (!respawn.Owner.Active) return;
        // Rounded up, so 2.3 seconds left reads 3, and an overdue respawn stays at 0. The check
        // above has ruled out a missing Instance.
        int seconds = Math.Max(0, (int)Math.Ceiling(LocalPlayerReplication.Instance!.RespawnAt - Time.UnscaledNow));
        if (seconds == shownSeconds) return;
        shownSeconds = seconds;
        respawn.Text = $"RESPAWN IN {seconds}";
    }
}
