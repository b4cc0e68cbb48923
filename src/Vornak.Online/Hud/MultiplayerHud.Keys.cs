/*
 * Reads the HUD's shortcut keys once a frame, called from AfterFrame even outside a lobby, which
 * is why both debug toggles ask for a lobby themselves.
 */
using Vornak.Engine.Input;
using Vornak.Input;

namespace Vornak.Online;

// Keys that open nothing.
public sealed partial class MultiplayerHud
{
    void ReadKeys()
    {
        if (QVInput.GetKeyDown(Controls.Whine) && GameManager.main is { paused: false } && !ArsenalMenu.Takes(Controls.Whine)) Whine();
        // F6 and F7 must both be held while the third key goes down.
        if (!QVInput.GetKey(Key.F6) || !QVInput.GetKey(Key.F7)) return;
        if (QVInput.GetKeyDown(Key.R)) MultiplayerReplicationDebugMode.ToggleMarkers();
        else if (QVInput.GetKeyDown(Key.L)) MultiplayerReplicationDebugMode.Toggle();
        else if (QVInput.GetKeyDown(Key.S)) Statistics.Toggle();
    }

    /// <summary>At once, however short ago the last one was.</summary>
    static void Whine()
    {
        if (NetworkAvatarManager.LocalBody is not { } body) return;
        body.screamTime = -1;
        body.DoGrunt();
    }
}
