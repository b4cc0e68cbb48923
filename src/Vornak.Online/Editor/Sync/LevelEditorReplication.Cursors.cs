/*
 * Sends where this player points and takes in where the others do. A client sends only to the
 * host, who passes on each cursor his own hands accept.
 */
using Vornak.Engine.Graphics;
using Vornak.Input;

namespace Vornak.Online;

// Everybody sees where the others point.
public sealed partial class LevelEditorReplication
{
    const double CursorInterval = 1.0 / 30, StillCursorInterval = 0.93;

    EditorHands? hands;
    EditorCursorPacket lastCursor;
    double lastCursorSent;

    void SendCursor()
    {
        double now = Time.UnscaledNow;
        if (now < lastCursorSent + CursorInterval || !GameWindow.HasFocus || Camera.Main is not { } camera) return;
        // Built with the last sequence number, so that the comparison below sees only real
        // changes: after 7, a still pointer gives an equal packet and waits out 0.93 s before it
        // goes as 8.
        EditorCursorPacket cursor = new(
            Self, lastCursor.Sequence, camera.ScreenToWorld(QVInput.mousePosition), NetworkWireId.FromString(LocalPlayerReplication.CharacterPrefab), QVInput.GetMouseButton(0));
        if (cursor == lastCursor && now < lastCursorSent + StillCursorInterval) return;
        lastCursor = cursor with { Sequence = cursor.Sequence + 1 };
        lastCursorSent = now;
        MultiplayerSession.Send(lastCursor, isHost ? (ushort)0 : MultiplayerSession.HostPeerId);
    }

    void TakeCursors()
    {
        while (MultiplayerSession.TryTakeEditorCursor(out ushort owner, out EditorCursorPacket cursor))
        {
            if (!ready || owner == Self || !hands!.Take(owner, cursor)) continue;
            // Peer is overwritten with the owner the cursor was received under, whatever the
            // packet says.
            if (isHost) MultiplayerSession.Send(cursor with { Peer = owner }, 0);
        }
    }

    protected internal override void AfterFrame() => hands?.Show();
}
