namespace Vornak.Online;

/// <summary>
/// Players carry each other on the hip. Whoever begins it sees it at once; the host decides, and tells all of it as long as it lasts. This
/// file has who carries whom; the other one has what the own player does with it, and <see cref="PlayerCarryPair"/> how both are held together.
/// </summary>
public sealed partial class PlayerCarrySystem : LobbyPart
{
    /// <summary>How near somebody is who can be picked up, and what the line may add to that.</summary>
    const float Range = 2.4f, LineAllowance = 2;

    /// <summary>Of the carrier's own speed when he lets go; and the most that anybody is thrown with.</summary>
    const float ThrowShare = 1.5f, FastestThrow = 60;

    /// <summary>Seconds after which a pair ends of which the host tells no more, or whose carrier does not answer him.</summary>
    const double Patience = 2.5;

    /// <summary>Seconds after which the host tells of a pair again, and for which what he told before its end may still come.</summary>
    const double NewsInterval = 0.5, Aftermath = 0.7;

    static readonly List<PlayerCarryPair> pairs = [];

    /// <summary>On a client: who was carried by whom, and until when old news of that may come.</summary>
    static readonly Dictionary<(ushort, ushort), double> ended = [];

    static ushort Own => MultiplayerSession.LocalPeerId;

    /// <summary>In which the player carries or is carried.</summary>
    static PlayerCarryPair? PairOf(ushort peer)
    {
        foreach (PlayerCarryPair pair in pairs)
            if (pair.Carrier == peer || pair.Carried == peer) return pair;
        return null;
    }

    static PlayerCarryPair? Find(in PlayerCarryPacket told) => PairOf(told.Carrier) is { } pair && pair.Carrier == told.Carrier && pair.Carried == told.Carried ? pair : null;

    /// <summary>Null for whoever stands on his own feet.</summary>
    internal static BodyScript? CarrierOf(ushort peer) =>
        PairOf(peer) is { } pair && pair.Carried == peer ? NetworkAvatarManager.BodyOf(pair.Carrier) : null;

    /// <summary>One holds the other, and neither can hurt him meanwhile: shots from the hip would hit the carrier first.</summary>
    internal static bool AreTogether(ushort one, ushort other) => PairOf(one) is { } pair && pair == PairOf(other);

    // ---- In the lobby ----

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        if (packet is not PlayerCarryPacket told) return;
        if (MultiplayerSession.IsHosting) Decide(sender, told);
        else Follow(told);
    }

    protected internal override void PeerLeft(ushort id)
    {
        if (PairOf(id) is { } pair) End(pair, default);
    }

    protected internal override void SceneEnds()
    {
        while (pairs.Count > 0) Part(pairs[0], default);
    }

    protected internal override void LobbyEnded()
    {
        SceneEnds();
        ended.Clear();
        if (NetworkAvatarManager.LocalBody is { } body) TakeWeaponBack(body);
        Prompt("");
    }

    protected internal override void Step()
    {
        foreach (PlayerCarryPair pair in pairs) pair.Step();
    }

    protected internal override void Frame()
    {
        for (int i = pairs.Count - 1; i >= 0; i--)
        {
            PlayerCarryPair pair = pairs[i];
            if (Time.UnscaledNow >= pair.Until || MultiplayerSession.IsHosting && !(MayTakePart(pair.Carrier) && MayTakePart(pair.Carried))) End(pair, default);
            else if (MultiplayerSession.IsHosting && Time.UnscaledNow >= pair.NextNews) Tell(pair);
        }
        PlayOwn();
    }

    // ---- The host decides ----

    static void Decide(ushort sender, in PlayerCarryPacket asked)
    {
        PlayerCarryPair? pair = Find(asked);
        if (asked.IsCarrying)
        {
            if (sender != asked.Carrier || pair != null) return;
            if (!MayBegin(asked)) Answer(sender, asked with { IsCarrying = false, Throw = Vector2.Zero });
            else Tell(Begin(asked, double.PositiveInfinity));
        }
        else if (sender != asked.Carrier && sender != asked.Carried) return;
        else if (pair == null) Answer(sender, asked with { Throw = Vector2.Zero });
        else if (pair.Carrier == Own) End(pair, OwnThrow);
        else if (pair.Carrier == sender && asked.Throw is { } velocity) End(pair, velocity);
        else
        {
            // Only the carrier knows how fast he is.
            pair.Until = Math.Min(pair.Until, Time.UnscaledNow + Patience);
            MultiplayerSession.Send(asked with { Throw = null }, pair.Carrier);
        }
    }

    static bool MayBegin(in PlayerCarryPacket asked) => PairOf(asked.Carrier) == null && PairOf(asked.Carried) == null
        && MayTakePart(asked.Carrier) && MayTakePart(asked.Carried) && NetworkAvatarManager.BodyOf(asked.Carrier) is { inVehicle: false } carrier
        && NetworkAvatarManager.BodyOf(asked.Carried) is { inVehicle: false } carried
        && Vector2.Distance(carrier.Transform.Position, carried.Transform.Position) <= Range + LineAllowance;

    static bool MayTakePart(ushort peer) => NetworkAvatarManager.BodyOf(peer) is { isAlive: true } && !PropHuntSystem.IsProp(peer);

    static void Answer(ushort peer, in PlayerCarryPacket answer)
    {
        if (peer != Own) MultiplayerSession.Send(answer, peer);
    }

    static void Tell(PlayerCarryPair pair)
    {
        pair.NextNews = Time.UnscaledNow + NewsInterval;
        MultiplayerSession.Send(new PlayerCarryPacket(true, pair.Carrier, pair.Carried), 0);
    }

    // ---- Clients follow ----

    static void Follow(in PlayerCarryPacket told)
    {
        PlayerCarryPair? pair = Find(told);
        if (told.IsCarrying)
        {
            if (pair != null) pair.Until = Time.UnscaledNow + Patience;
            else if (Time.UnscaledNow >= ended.GetValueOrDefault((told.Carrier, told.Carried)))
            {
                foreach (ushort peer in (ReadOnlySpan<ushort>)[told.Carrier, told.Carried])
                    if (PairOf(peer) is { } other) Part(other, default);
                Begin(told, Time.UnscaledNow + Patience);
            }
        }
        else if (pair == null) return;
        else if (told.Throw == null && pair.Carrier == Own) AskForEnd(pair);
        else Part(pair, told.Throw ?? default);
    }

    static PlayerCarryPair Begin(in PlayerCarryPacket told, double until)
    {
        PlayerCarryPair pair = new(told.Carrier, told.Carried) { Until = until };
        pairs.Add(pair);
        return pair;
    }

    /// <summary>For all, if this is the host.</summary>
    static void End(PlayerCarryPair pair, Vector2 velocity)
    {
        Part(pair, velocity);
        if (MultiplayerSession.IsHosting) MultiplayerSession.Send(new PlayerCarryPacket(false, pair.Carrier, pair.Carried, velocity), 0);
    }

    static void Part(PlayerCarryPair pair, Vector2 velocity)
    {
        pairs.Remove(pair);
        pair.LetGo(Maths.ClampLength(velocity, FastestThrow));
        if (!MultiplayerSession.IsHosting) ended[(pair.Carrier, pair.Carried)] = Time.UnscaledNow + Aftermath;
    }
}
