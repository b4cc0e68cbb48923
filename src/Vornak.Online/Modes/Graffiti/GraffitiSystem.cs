using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Menu;

namespace Vornak.Online;

/// <summary>
/// Players leave pictures on the walls, for all of their lobby and until the level ends. This file has what is on the walls, and its way
/// to the others. It outlives every scene, as one can spray alone as well.
/// </summary>
public sealed partial class GraffitiSystem : Component
{
    /// <summary>Whether this player sees any of them.</summary>
    const string ShowSetting = "showgraffiti";

    const int MostSprayed = 32;

    /// <summary>Of the newest picture; the others lie below it, but on the wall.</summary>
    const int TopOrder = 33;

    /// <summary>Outside a lobby.</summary>
    const ushort Nobody = ushort.MaxValue;

    internal static GraffitiSystem? Instance { get; private set; }

    readonly record struct Spray(ushort Owner, uint Id, SpriteRenderer Picture);

    /// <summary>The oldest first.</summary>
    readonly List<Spray> sprays = [];

    /// <summary>On a host: the same as they travel, whether he sees them or not, and what those who came later still miss.</summary>
    readonly List<GraffitiPacket> known = [];
    readonly Dictionary<ushort, Queue<GraffitiPacket>> missed = [];
    double nextMissed;

    int scene;
    bool isShown = true;

    /// <summary>A switch on the settings page of the crosshair, which has room.</summary>
    internal static void AttachHooks() => MenuHooks.BinderStarted.Attach(HookPlace.Graffiti, start: static (ref call, _, ref _) =>
    {
        const float height = 75;
        Transform page = call.Binder.Transform.Find("CrosshairSettings")!;
        NametagSettings.CopyTo(page, "MainName (13)", height).Get<Label>()!.Text = "Show graffiti";
        NametagSettings.CopyTo(page, "CrossToggle", height).Get<StoredSetting>()!.key = ShowSetting;
        return true;
    });

    protected override void Created()
    {
        Instance = this;
        if (!Settings.Has(ShowSetting)) Settings.SetInt(ShowSetting, 1);
        if (!HeadlessLobbyService.IsHeadlessMode) PrepareToSpray();
    }

    protected override void Removed()
    {
        library?.Dispose();
        if (Instance == this) Instance = null;
    }

    protected override void Frame()
    {
        if (scene != SceneList.Current.Handle) LeaveScene();
        TakePictures();
        SendMissed();
        if (HeadlessLobbyService.IsHeadlessMode) return;
        ShowOrHide();
        ReadInput();
    }

    void LeaveScene()
    {
        scene = SceneList.Current.Handle;
        foreach (Spray spray in sprays) spray.Picture.Sprite?.Free();
        sprays.Clear();
        known.Clear();
        missed.Clear();
        StopSpraying();
    }

    void ShowOrHide()
    {
        bool isWanted = Settings.GetInt(ShowSetting) != 0;
        if (isWanted == isShown) return;
        isShown = isWanted;
        foreach (Spray spray in sprays) spray.Picture.Active = isShown;
    }

    // ---- Those of others ----

    void TakePictures()
    {
        bool isHost = MultiplayerSession.IsHosting;
        if (!isHost && !VornakMultiplayerPlugin.IsWithHost || !MultiplayerSession.TryTakeGraffiti(out ushort sender, out GraffitiPacket told)) return;
        if (isHost) told = told with { OwnerId = sender };
        if (told.SceneEpoch != MultiplayerSession.CurrentSceneEpoch || !told.IsValid) return;
        if (isHost)
        {
            Send(told, [.. MultiplayerSession.PeerIds().Where(id => id != sender)]);
            Remember(told);
        }
        if (HeadlessLobbyService.IsHeadlessMode || !isShown) return;
        int here = scene;
        Plugin.Beside(() => ToSprite(told.Image), picture =>
        {
            if (scene != here || !Add(told, picture)) picture.Free();
        }, VornakMultiplayerPlugin.LogInfo);
    }

    static VornakMultiplayerPlugin Plugin => VornakMultiplayerPlugin.Instance!;

    /// <summary>Beside the game.</summary>
    static Task<Sprite> ToSprite(byte[] image)
    {
        Sprite sprite = new("graffiti", GraffitiImage.Decode(image), new(0.5f)) { IsPassing = true };
        sprite.MakeReady();
        return Task.FromResult(sprite);
    }

    /// <summary>A large picture takes longer to pack than a frame lasts.</summary>
    static void Send(GraffitiPacket packet, ushort[] peers) => Task.Run(() =>
    {
        byte[] packed = PacketCodec.Encode(packet);
        foreach (ushort peer in peers) MultiplayerSession.TrySendSerialized(packet.Type, packet.Settings, packed, peer);
    });

    void Remember(in GraffitiPacket spray)
    {
        if (known.Count == MostSprayed) known.RemoveAt(0);
        known.Add(spray);
    }

    /// <summary>To a player who has come into the level.</summary>
    internal void SendHistory(ushort peer) => missed[peer] = new(known);

    /// <summary>No faster than they are taken.</summary>
    void SendMissed()
    {
        if (missed.Count == 0 || Time.RealNow < nextMissed) return;
        nextMissed = Time.RealNow + GraffitiQueue.Pause;
        foreach ((ushort peer, Queue<GraffitiPacket> sprayed) in missed)
        {
            if (MultiplayerSession.HasPeer(peer) && sprayed.TryDequeue(out GraffitiPacket next)) Send(next with { SceneEpoch = MultiplayerSession.CurrentSceneEpoch }, [peer]);
            else missed.Remove(peer);
        }
    }

    /// <summary>False when it is there already.</summary>
    bool Add(in GraffitiPacket spray, Sprite picture)
    {
        (ushort owner, uint id) = (spray.OwnerId, spray.Id);
        if (sprays.Exists(other => other.Owner == owner && other.Id == id)) return false;
        if (sprays.Count == MostSprayed)
        {
            sprays[0].Picture.Sprite?.Free();
            sprays[0].Picture.Owner.Remove();
            sprays.RemoveAt(0);
        }
        foreach (Spray below in sprays) below.Picture.Order--;
        SpriteRenderer made = new SceneObject("Graffiti").Add<SpriteRenderer>();
        (made.Sprite, made.SortingLayer, made.Order, made.Active) = (picture, SortingLayer.Background, TopOrder, isShown);
        made.Transform.SetPose(spray.Place, spray.Rotation);
        made.Transform.LocalScale = new(spray.Scale);
        sprays.Add(new(owner, id, made));
        Sound.Play(EmbeddedAudioLoader.SprayerSound, spray.Place, pitchShift: false);
        return true;
    }
}
