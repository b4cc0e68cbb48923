namespace Vornak.Online;

/// <summary>What players do to one another, between the receiving thread and the frame that acts on it.</summary>
public static partial class MultiplayerSession
{
    internal static readonly EventQueue<PlayerDamagePacket> PlayerDamage = new(), PvpDamage = new();
    internal static readonly EventQueue<ShotVisualPacket> ShotVisuals = new();
    internal static readonly EventQueue<ProjectileImpactPacket> ProjectileImpacts = new();
    internal static readonly EventQueue<VelvetWebPacket> VelvetWebs = new();
    internal static readonly EventQueue<ReloadEffectPacket> ReloadEffects = new();
    internal static readonly EventQueue<PlayerSoundPacket> PlayerSounds = new();
    internal static readonly EventQueue<PlayerGrabPacket> PlayerGrabs = new();
    internal static readonly EventQueue<PlayerTeleportPacket> PlayerTeleports = new();
    internal static readonly EventQueue<TeleportRequestPacket> TeleportRequests = new();
    internal static readonly EventQueue<VehicleEjectPacket> VehicleEjects = new();
    internal static readonly EventQueue<VehicleImpactPacket> VehicleImpacts = new();
    internal static readonly EventQueue<HalfControlPacket> HalfControls = new();
    internal static readonly EventQueue<BulletHolesPacket> BulletHoles = new();

    /// <summary>Hands on what has come, in its order.</summary>
    internal static void TakeAll<T>(EventQueue<T> queue, Action<ushort, T> take)
    {
        while (TryTake(queue, out ushort sender, out T packet)) HandOn(sender, packet, take);
    }

    /// <summary>
    /// One packet of each player; the others wait for the next frame. For what costs so much that somebody could stop the game with a
    /// hundred of them.
    /// </summary>
    internal static void TakeOneOfEach<T>(EventQueue<T> queue, Action<ushort, T> take)
    {
        HashSet<ushort>? served = null;
        while (TryTake(queue, out ushort sender, out T packet, served))
        {
            (served ??= []).Add(sender);
            HandOn(sender, packet, take);
        }
    }

    internal delegate bool Taking<T>(out ushort sender, out T packet);

    internal static void TakeAll<T>(Taking<T> next, Action<ushort, T> take)
    {
        while (next(out ushort sender, out T packet)) HandOn(sender, packet, take);
    }

    /// <summary>An error costs the packet that caused it.</summary>
    static void HandOn<T>(ushort sender, T packet, Action<ushort, T> take)
    {
        try { take(sender, packet); }
        catch (Exception error) { Log.Warning($"A {typeof(T).Name} of player {sender} was left out: {error}"); }
    }

    /// <summary>A sound without a number is none.</summary>
    static bool ReceivePlayerSound(ushort sender, ArraySegment<byte> payload)
    {
        PlayerSoundPacket packet = Read(payload, PlayerSoundPacket.Read);
        if (packet.SoundId == 0) return false;
        lock (statusLock) PlayerSounds.Add(sender, packet);
        return true;
    }
}
