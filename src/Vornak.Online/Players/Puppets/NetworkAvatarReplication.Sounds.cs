using Vornak.Engine.Audio;

namespace Vornak.Online;

// What the player lets hear, and the small things that fall and fly from him.
public sealed partial class NetworkAvatarReplication
{
    AudioSource? remoteTelekinesisSound;

    public void PlayRemotePlayerSound(PlayerSoundPacket packet)
    {
        if (!Maths.IsFinite(packet.Position)) return;
        float volume = packet.Volume / 64f, pitch = packet.Pitch / 64f;
        if (packet.SoundId == PlayerSoundIds.Telekinesis) Hum(volume, pitch);
        else Sound.Play(PlayerSoundIds.Clip(packet.SoundId, remoteBody), packet.Position, pitchShift: packet.SoundId >= PlayerSoundIds.Footstep, volume: volume, pitch: pitch);
    }

    void Hum(float volume, float pitch)
    {
        if (remoteBody == null || volume == 0 && remoteTelekinesisSound == null) return;
        if (remoteTelekinesisSound == null) remoteTelekinesisSound = Sound.AddLoop(remoteBody.Owner, Resources.Load<AudioClip>("Sounds/Energy"));
        (remoteTelekinesisSound.Volume, remoteTelekinesisSound.Pitch) = (volume, pitch);
        if (volume == 0) remoteTelekinesisSound.Stop();
        else if (!remoteTelekinesisSound.IsPlaying) remoteTelekinesisSound.Play();
    }

    public void PlayRemoteReloadEffect(ReloadEffectPacket packet)
    {
        if (remoteBody == null || remoteBody.GetInChildren<AnimatedBodyScript>() is not { } animated) return;
        if (packet.Mag) animated.DropMag();
        else animated.DoCasing();
    }

    /// <summary>
    /// It comes from the nearest mouth: the host tells of his NPCs' webs, too. It sticks where it lands, and whom it hits his own device
    /// tells.
    /// </summary>
    public static void PlayRemoteVelvetWeb(ushort peer, VelvetWebPacket packet)
    {
        if (!(packet.Direction.LengthSquared() is > 0.01f and < 100)) return;
        BodyScript? own = NetworkAvatarManager.RemoteBodyForPeer(peer);
        Find.All<VelvetScript>(includeInactive: true).Where(spitter => peer == MultiplayerSession.HostPeerId || spitter.body == own).MinBy(spitter => Vector2.DistanceSquared(spitter.body.headTransform.Position, packet.Position))
            ?.Throw(packet.Position, Angles.Of(packet.Direction)).isHarmless = true;
    }
}
