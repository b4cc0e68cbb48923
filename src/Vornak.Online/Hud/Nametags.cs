/*
 * Keeps a name tag over each remote player who may be seen. Place() first removes the tags of
 * peers that no longer have a replica, then forgets the places taken before and sets up each
 * remote player anew. A tag is made when its player is first shown; from then on it is only
 * switched on and off until the peer goes. ContentOf gathers what the tag says, and the private
 * Place decides whether, in which colour and where it stands.
 */
using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>
/// Above each other player in the picture stands who he is. Who may be an enemy shows no more of himself than his name and line, and
/// whoever can't be seen has no name either.
/// </summary>
sealed class Nametags(MultiplayerHudUi ui)
{
    const float LeastVisible = 0.01f;

    /// <summary>Above the middle of a body of usual size, in world units; and then in pixels.</summary>
    const float Height = 1.35f, Gap = 12;

    static readonly Color knockedOut = new(1, 0.72f, 0.22f), dead = new(1, 0.28f, 0.28f);

    readonly Dictionary<ushort, NametagVisual> tags = [];
    readonly FreePlaces places = new();

    /// <summary>When all stand where they will be seen.</summary>
    public void Place()
    {
        foreach ((ushort peer, NametagVisual tag) in tags)
        {
            if (NetworkAvatarManager.ReplicaOf(peer) != null) continue;
            tag.Box.Owner.Remove();
            // Dictionary.Remove leaves a running enumeration valid in current .NET, so no copy is
            // needed; adding an entry here would break the loop.
            tags.Remove(peer);
        }
        places.Clear();
        foreach (NetworkAvatarReplication player in NetworkAvatarManager.RemotePlayers) Place(player);
    }

    void Place(NetworkAvatarReplication player)
    {
        BodyScript? body = NetworkAvatarManager.RemoteBodyForPeer(player.remotePeerId);
        bool isFriend = TeamSystem.IsFriend(player.remotePeerId);
        float visibility = isFriend ? 1 : VoyagerBody.PvpVoyagerVisibility(body);
        // The null test comes first because the position is read right after it; further down,
        // body! relies on isShown.
        bool isShown = body != null && MultiplayerHudUi.IsInPicture(body.Transform.Position) && visibility > LeastVisible && !PropHuntSystem.IsProp(player.remotePeerId)
            && BlackoutRule.IsVisible(body);
        if (!tags.TryGetValue(player.remotePeerId, out NametagVisual? tag))
        {
            if (!isShown) return;
            tags[player.remotePeerId] = tag = new(ui.OverWorld.Transform);
        }
        tag.Box.Owner.Active = isShown;
        if (!isShown) return;
        NametagContent content = ContentOf(player, body!, isFriend);
        tag.Show(content);
        tag.Color = TeamSystem.Enabled ? LobbyKit.ForLetters(TeamSystem.Color(player.remotePeerId))
            : content.State switch { PlayerState.KnockedOut => knockedOut, PlayerState.Dead => dead, _ => Color.White };
        tag.Box.Alpha = visibility;
        // The sign of the scale is ignored and its size is held within 0.7 to 1.8: a scale of 1
        // gives 1.35 units, 0.5 gives 0.945 and 3 gives 2.43.
        Vector2 above = body!.Transform.Position + new Vector2(0, Height * Math.Clamp(MathF.Abs(body.characterScale), 0.7f, 1.8f));
        ui.PlaceOver(tag.Box, above, Gap);
        ui.KeepInPicture(tag.Box);
        // Comes last, since it starts from the position that the two calls before it have settled.
        // GaveWay stays with the tag from one call to the next.
        tag.Box.AnchoredPosition = places.Take(tag.Box.AnchoredPosition, tag.Box.Size * NametagSettings.Scale, upwards: true, ref tag.GaveWay);
    }

    static NametagContent ContentOf(NetworkAvatarReplication player, BodyScript body, bool isFriend)
    {
        ushort id = player.remotePeerId;
        PlayerPerformance score = ScoreboardSystem.ForPlayer(id);
        // Death is tested before consciousness, so a dead body is never reported as knocked out.
        // Health and ammunition stay null for anyone who is not a friend, and maxHealth must be
        // above zero because it divides.
        return new(player.remoteName)
        {
            IsMvp = ScoreboardSystem.IsMvp(id),
            State = !body.isAlive ? PlayerState.Dead : body.IsConsc() ? PlayerState.Well : PlayerState.KnockedOut,
            Ping = NametagSettings.Ping ? ScoreLine.PingOf(id) : null,
            Health = isFriend && NametagSettings.Health && body.maxHealth > 0 ? NametagContent.HealthOf(Maths.Clamp01(body.health / body.maxHealth)) : null,
            Ammo = isFriend && NametagSettings.Ammo && !body.unarmed && body.weapon.stats is { magSize: > 0 } weapon ? (Math.Max(0, body.weapon.ammo), weapon.magSize) : null,
            Score = NametagSettings.KillDeath ? (score.Kills, score.Deaths) : null
        };
    }
}
