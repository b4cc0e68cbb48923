using Vornak.Player;

namespace Vornak.Online;

/// <summary>What a killer sees of it: the host tells him, since he decides who dies of whom.</summary>
public sealed partial class NetworkAvatarManager
{
    public static void PlayKillScreenEffect() => ScreenFXManager.main?.OnKill(true);
}
