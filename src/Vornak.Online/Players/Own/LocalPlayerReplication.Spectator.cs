using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Online;

// Whoever is dead and may not come back watches those who are alive.
public partial class LocalPlayerReplication
{
    static readonly Key[] previousKeys = [Key.LeftArrow, Key.A, Key.Q], nextKeys = [Key.RightArrow, Key.D, Key.E];

    bool spectating;

    /// <summary>Who is watched; 0 while nobody is left, and the camera stays where the player fell.</summary>
    ushort spectatorPeerId;

    public static bool IsSpectating => Instance is { spectating: true, CanRespawn: false };

    /// <summary>The player whom this one watches.</summary>
    public static NetworkAvatarReplication? Watched => IsSpectating ? NetworkAvatarManager.ReplicaOf(Instance!.spectatorPeerId) : null;

    /// <summary>Once a frame, when all blows have been taken.</summary>
    public void UpdateSpectator(PlayerScript player)
    {
        if (CanRespawn || player.bodyScript.isAlive)
        {
            StopSpectating(player);
            return;
        }
        ushort[] alive = NetworkAvatarManager.LivingPlayers();
        int index = Math.Max(0, Array.IndexOf(alive, spectatorPeerId));
        if (alive.Length > 0)
        {
            float wheel = PlayerHooks.Wheel.Call().Y;
            if (wheel < 0 || Array.Exists(previousKeys, QVInput.GetKeyDown)) index += alive.Length - 1;
            if (wheel > 0 || Array.Exists(nextKeys, QVInput.GetKeyDown)) index++;
            spectatorPeerId = alive[index % alive.Length];
        }
        else spectatorPeerId = 0;
        spectating = true;
        Watch(NetworkAvatarManager.RemoteBodyForPeer(spectatorPeerId) ?? player.bodyScript);
    }

    static void Watch(BodyScript body)
    {
        if (CameraFollow.cam is { } camera && camera.target != body.Transform) (camera.target, camera.followedBody) = (body.Transform, body);
    }

    void StopSpectating(PlayerScript? player)
    {
        if (!spectating) return;
        (spectating, spectatorPeerId) = (false, 0);
        ScreenFXManager.main?.targetVign = PostEffects.RestingVignette;
        if (player == null) return;
        player.crosshair.Owner.Active = true;
        if (player.bodyScript is { } own && own != null) Watch(own);
    }

    /// <summary>After the player's own work: in a lobby death is no end, and who watches has a clear view.</summary>
    void HideDeath(PlayerScript player)
    {
        if (player.bodyScript is not { isAlive: false }) return;
        player.deathText.Active = player.reformText.Active = player.swapText.Transform.Parent!.Owner.Active = false;
        if (!spectating) return;
        player.deathNoise.Color = Color.Clear;
        player.crosshair.Owner.Active = player.crossDot.Owner.Active = player.crossLine.Owner.Active = false;
        player.underwaterSource.Volume = 0;
        if (ScreenFXManager.main is not { } effects) return;
        effects.targetVign = effects.volume.Vignette = effects.saturation = 0;
        effects.targetBlur = CameraFollow.Distance;
        effects.doFogBlur = true;
    }
}
