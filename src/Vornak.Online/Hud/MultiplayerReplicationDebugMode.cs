/*
 * Lets the player fly a free camera through a level and see load distances and replication
 * markers. Toggle leads to Begin, which gives the camera an empty object to follow, or to End,
 * which undoes everything. In between, AfterFrame holds the own body, moves that object and draws
 * the circles. Markers hang on a flag of their own and are placed by Mark just before canvases are
 * drawn, so a host can have them without the free camera. Circles and markers are pooled: each
 * pass takes them from the front and hides the rest.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Online;

/// <summary>
/// Shows how far from the players a level lives. The own body stands still, the camera goes where the movement keys lead it, and around
/// each player lie the distances that count. On the host, what he tells the others just now is marked 1, and what he takes from them 0.
/// </summary>
public sealed class MultiplayerReplicationDebugMode : LobbyPart
{
    const int CircleSegments = 96;
    const float CameraSpeed = 18, FastCameraSpeed = 54, LineWidth = 0.045f;

    /// <summary>
    /// LoadDistanceSystem's distances are squares, so the root is taken to get a radius in world
    /// units.
    /// </summary>
    static readonly (float Radius, Color Color)[] distances =
        [(MathF.Sqrt(LoadDistanceSystem.TickDistance), new(0.15f, 0.75f, 1, 0.8f)), (MathF.Sqrt(LoadDistanceSystem.SpawnerDistance), new(0.85f, 0.25f, 1, 0.8f))];

    static MultiplayerReplicationDebugMode? instance;

    readonly List<LineRenderer> circles = [];
    readonly List<Label> markers = [];
    SceneObject? view;
    (RigidBody Body, BodyConstraints Before)? frozen;
    bool showsMarkers;

    public MultiplayerReplicationDebugMode()
    {
        instance = this;
        Canvas.WillAllBeDrawn += Mark;
    }

    public static void Toggle()
    {
        if (!MultiplayerSession.IsInLobby) return;
        if (instance!.view != null) instance.End();
        else instance.Begin();
    }

    public static void ToggleMarkers()
    {
        if (!MultiplayerSession.IsInLobby) return;
        instance!.showsMarkers = !instance.showsMarkers;
        MultiplayerHud.AddSystemMessage($"Replication markers: {(instance.showsMarkers ? "ON" : "OFF")}");
    }

    void Begin()
    {
        if (CameraFollow.cam is not { } camera || NetworkAvatarManager.LocalBody is not { } body)
        {
            MultiplayerHud.AddSystemMessage("LOD debug unavailable");
            return;
        }
        view = new("MultiplayerDebugFreeCamera");
        view.Transform.Position = body.Transform.Position;
        camera.target = view.Transform;
        // Turns markers on for a host and leaves a guest's choice as it was; End clears the flag
        // for both.
        showsMarkers |= MultiplayerSession.IsHosting;
        MultiplayerHud.AddSystemMessage("LOD debug ON  WASD move  Shift fast");
    }

    void End()
    {
        if (view == null) return;
        // The camera goes back to the player only if it still follows the view; a target set by
        // someone else meanwhile stays.
        if (CameraFollow.cam is { } camera && camera.target == view.Transform) camera.target = NetworkAvatarManager.LocalBody?.Transform;
        view.Remove();
        view = null;
        showsMarkers = false;
        Freeze(null);
        foreach (LineRenderer circle in circles) circle.Owner.Remove();
        circles.Clear();
        MultiplayerHud.AddSystemMessage("LOD debug OFF");
    }

    /// <summary>
    /// Markers that were switched on without the free camera survive this, because End returns at
    /// once when there is no view.
    /// </summary>
    protected internal override void SceneEnds() => End();

    protected internal override void LobbyEnded()
    {
        End();
        // Needed although End clears it too: without a view End does nothing, and the markers
        // would still be on in the next lobby.
        showsMarkers = false;
    }

    protected internal override void AfterFrame()
    {
        if (view == null) return;
        Freeze(NetworkAvatarManager.LocalBody?.rb);
        // Two keys at once give (1, 1), of length 1.41; clamped to 1, the diagonal is no faster
        // than 18 units a second. Unscaled time keeps the camera moving at that speed when the
        // game is slowed.
        Vector2 way = Maths.ClampLength(new(QVInput.GetAxisRaw("Horizontal"), QVInput.GetAxisRaw("Vertical")), 1);
        bool isFast = QVInput.GetKey(Key.LeftShift) || QVInput.GetKey(Key.RightShift);
        view.Transform.Position += way * (isFast ? FastCameraSpeed : CameraSpeed) * Time.UnscaledDelta;
        int drawn = 0;
        if (NetworkAvatarManager.LocalBody is { } own) DrawCircles(own.Transform.Position, ref drawn);
        foreach (NetworkAvatarReplication player in NetworkAvatarManager.RemotePlayers)
            if (NetworkAvatarManager.RemoteBodyForPeer(player.remotePeerId) is { } other) DrawCircles(other.Transform.Position, ref drawn);
        // Two circles go to each player with a body. When three become two, drawn ends at 4 and
        // circles 4 and 5 are hidden.
        for (int i = drawn; i < circles.Count; i++) circles[i].Owner.Active = false;
    }

    /// <summary>After a swap or another life it is another body.</summary>
    void Freeze(RigidBody? body)
    {
        // Called every frame, so the same body must end here; otherwise FreezeAll would be stored
        // as the state to return to.
        if (frozen?.Body == body) return;
        if (frozen is { Body.IsRemoved: false } last) last.Body.Constraints = last.Before;
        // The constraints are read before the next line overwrites them.
        frozen = body == null ? null : (body, body.Constraints);
        if (body != null) (body.Velocity, body.Constraints) = (Vector2.Zero, BodyConstraints.FreezeAll);
    }

    void DrawCircles(Vector2 centre, ref int drawn)
    {
        foreach ((float radius, Color color) in distances)
        {
            if (drawn == circles.Count)
            {
                LineRenderer made = new SceneObject("MultiplayerDebugLodCircle").Add<LineRenderer>();
                (made.StartWidth, made.EndWidth, made.PointCount, made.SortingLayer, made.Order) = (LineWidth, LineWidth, CircleSegments + 1, SortingLayer.Foreground, 32767);
                circles.Add(made);
            }
            LineRenderer circle = circles[drawn++];
            circle.Owner.Active = true;
            circle.Color = color;
            // Point 96 lies at 360 degrees, on top of point 0, and closes the ring; hence one
            // point more than segments.
            for (int i = 0; i <= CircleSegments; i++) circle.Points[i] = centre + radius * Angles.Direction(360f * i / CircleSegments);
        }
    }

    // ---- Markers ----

    void Mark()
    {
        int drawn = 0;
        if (showsMarkers && MultiplayerSession.IsHosting && WorldReplication.Instance is { } world && MultiplayerHud.Instance is { } hud)
        {
            // A body held by others is marked 0 even when it has news as well.
            foreach (WorldBody thing in world.bodies.All)
                if (thing.Body != null && (thing.IsNews || thing.IsHeldByOthers) && MultiplayerHudUi.IsInPicture(thing.Body.Position)) Show(hud.Ui, thing.Body.Position, !thing.IsHeldByOthers);
            foreach (Vector2 npc in NpcReplication.ToldPlaces())
                if (MultiplayerHudUi.IsInPicture(npc)) Show(hud.Ui, npc, true);
        }
        // Runs when nothing was marked, too: with drawn at 0 it hides all markers once they are
        // switched off or hosting ends.
        for (int i = drawn; i < markers.Count; i++) markers[i].Owner.Active = false;

        void Show(MultiplayerHudUi ui, Vector2 place, bool isSent)
        {
            if (drawn == markers.Count) markers.Add(ui.CreateText(new(0.5f), default, new(32), 18, HorizontalAlignment.Center));
            Label marker = markers[drawn++];
            marker.Owner.Active = true;
            (marker.Text, marker.Color) = isSent ? ("1", new Color(0, 1, 0)) : ("0", new Color(1, 0, 0));
            ui.PlaceOver(marker.Box, place);
        }
    }
}
