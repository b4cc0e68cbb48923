/*
 * Points to friends outside the picture with a head, a name and a distance near its edge. ReadKeys
 * switches the markers on and off; Place hides them all each frame and shows again those still
 * needed. Markers are made on first need and kept by peer id for reuse. FreePlaces, emptied each
 * frame, moves apart those that would overlap.
 */
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Input;

namespace Vornak.Online;

/// <summary>At the edge of the picture: which way friends are who are not in it, how far, and how they fare.</summary>
sealed class CoopMarkers(MultiplayerHudUi ui)
{
    /// <summary>From the edge, in pixels.</summary>
    const float Inset = 54;

    const float HeadSize = 60;

    sealed record Marker(Box Box, LivingPicture Head, Label Text)
    {
        public (string Name, int Distance) Shown;
        /// <summary>
        /// Carried from frame to frame, so that a marker which moved aside needs some slack before
        /// it returns and does not flicker.
        /// </summary>
        public bool GaveWay;
    }

    readonly Dictionary<ushort, Marker> markers = [];
    readonly FreePlaces places = new();
    bool areWanted = true;

    /// <summary>Once a frame.</summary>
    public void ReadKeys() => areWanted ^= QVInput.GetKeyDown(Controls.Markers);

    /// <summary>When all stand where they will be seen.</summary>
    public void Place()
    {
        foreach (Marker marker in markers.Values) marker.Box.Owner.Active = false;
        places.Clear();
        if (!areWanted || Camera.Main is not { } camera) return;
        foreach (NetworkAvatarReplication player in NetworkAvatarManager.RemotePlayers)
        {
            ushort id = player.remotePeerId;
            if (NetworkAvatarManager.RemoteBodyForPeer(id) is not { } body || !TeamSystem.IsFriend(id) || PropHuntSystem.IsProp(id)) continue;
            Vector2 place = body.Transform.Position;
            if (MultiplayerHudUi.IsInPicture(place)) continue;
            if (!markers.TryGetValue(id, out Marker? marker)) markers[id] = marker = Make();
            marker.Box.Owner.Active = true;
            ShowHead(marker.Head, body);
            int distance = NetworkAvatarManager.LocalBody is { } own ? Maths.Round(Vector2.Distance(own.Transform.Position, place)) : 0;
            // Text is written and measured again only when the name or the rounded distance
            // changes.
            if (marker.Shown != (player.remoteName, distance))
            {
                marker.Shown = (player.remoteName, distance);
                marker.Text.Text = $"{SystemChat.EscapeRichText(player.remoteName)} ({distance} m)";
                marker.Text.Box.Size = marker.Text.PreferredSize;
            }
            // Markers lie on an ellipse: at 1920 x 1080 the reach is (906, 486), so a friend
            // straight to the right gets (1866, 540). The lower bound of zero keeps a tiny window
            // from turning directions round.
            Vector2 middle = GameWindow.Size / 2, reach = Vector2.Max(Vector2.Zero, middle - new Vector2(Inset));
            ui.PlaceAt(marker.Box, middle + Maths.Normal(camera.WorldToScreen(place) - middle) * reach);
            Vector2 wanted = marker.Box.AnchoredPosition;
            // Those in the lower half give way upwards and the others downwards, so towards the
            // middle and not out of the picture.
            marker.Box.AnchoredPosition = places.Take(wanted, marker.Box.Size, upwards: wanted.Y < 0, ref marker.GaveWay);
            // Set anew each frame, so that KeepInPicture starts from the same place and its shifts
            // cannot add up.
            marker.Text.Box.AnchoredPosition = new(0, 34);
            ui.KeepInPicture(marker.Text.Box);
        }
    }

    Marker Make()
    {
        Box box = Box.Make("CoopPlayerMarker", ui.OverWorld.Transform).At(0, 0, 82, 96);
        LivingPicture head = Box.Make("HeadVisual", box.Transform).At(0, -13, HeadSize, HeadSize).Owner.Add<LivingPicture>();
        head.TakesHits = false;
        Label text = LobbyKit.CreateText(box.Transform, "", 0, 34, 190, 30, 12, bold: true, color: Color.White);
        (text.Verbatim, text.Shadow) = (true, 0.6f);
        return new(box, head, text);
    }

    /// <summary>As large as the box, whatever the size of the body.</summary>
    static void ShowHead(LivingPicture picture, BodyScript body)
    {
        picture.Thing = body.headTransform.Owner;
        if (picture.Thing.Get<SpriteRenderer>() is not { Sprite: { } skull } head) return;
        picture.Middle = (head.Transform, skull.Bounds.Centre);
        // A skull 2 units large at world scale 1.5 gives 60 / 3 = 20. A mirrored body may have a
        // negative scale, hence the absolute value.
        picture.Scale = HeadSize / (Math.Max(skull.Size.X, skull.Size.Y) * MathF.Abs(head.Transform.WorldScale.Y));
    }
}
