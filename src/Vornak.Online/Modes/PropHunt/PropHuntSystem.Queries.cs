namespace Vornak.Online;

// What others ask. Without the mode each answers as in any other game.
public sealed partial class PropHuntSystem
{
    static ushort Own => MultiplayerSession.LocalPeerId;

    /// <summary>The mode is on, in a level.</summary>
    public static bool Enabled => MultiplayerSession.PropHuntEnabled && MultiplayerSession.IsActive && MultiplayerSession.LobbySettingsReceived
        && GameManager.IsInLevel;

    static WeaponPreset Magnum => Resources.Load<WeaponPreset>("Weapons/HeavyRevolver")!;

    public static bool IsProp(ushort peer) => props.ContainsKey(peer) && Enabled;
    public static bool IsProp(BodyScript? body) => props.Count > 0 && IsProp(NetworkAvatarManager.PeerIdOfBody(body));
    public static bool IsHunter(ushort peer) => hunters.Contains(peer);

    public static bool FriendlyHunters(ushort first, ushort second) => first != second && IsHunter(first) && IsHunter(second) && Enabled;

    /// <summary>Nothing hurts those who can't defend themselves yet.</summary>
    public static bool IsProtectedHunter(BodyScript? body) => phase == PropHuntPhase.Hiding && body is { isAlive: true } && IsHunterInRound(body);

    /// <summary>He, or who stands still before a round.</summary>
    internal static bool IsProtected(BodyScript body) =>
        IsProtectedHunter(body) || phase == PropHuntPhase.Waiting && body.isPlayer && Enabled;

    public static bool CanUseGravity(BodyScript? body) => phase == PropHuntPhase.Hunting && IsHunterInRound(body);
    public static bool CanBeGrabbed(BodyScript? body) => body is { isAlive: true } && IsProp(body) && alive.Contains(NetworkAvatarManager.PeerIdOfBody(body));

    static bool IsHunterInRound(BodyScript? body) =>
        hunters.Count > 0 && Enabled && NetworkAvatarManager.PeerIdOfBody(body) is var peer && hunters.Contains(peer) && alive.Contains(peer);

    /// <summary>Only hunters shoot, and only with the gun that they are given.</summary>
    public static bool CanShoot(WeaponScript weapon) => !Enabled || CanUseGravity(weapon.body) && weapon.stats == Magnum;

    /// <summary>The player stands still: nobody plays yet or any more, he is out, or others are hiding from him.</summary>
    public static bool BlocksInput => Enabled && (!AbilitiesVisible || phase == PropHuntPhase.Hiding && IsHunter(Own));

    public static bool AbilitiesVisible => phase is PropHuntPhase.Hiding or PropHuntPhase.Hunting && alive.Contains(Own) && Enabled;
    public static bool LocatorVisible => AbilitiesVisible && phase == PropHuntPhase.Hunting && IsHunter(Own) && MultiplayerSession.PropHuntLocator;

    public static double ChangeCooldown => Left(changeAt);
    public static double StunCooldown => Left(stunAt);
    public static double LocatorCooldown => Left(locatorAt);

    /// <summary>Until the phase ends.</summary>
    public static double SecondsRemaining => phase is PropHuntPhase.Hiding or PropHuntPhase.Hunting ? Left(deadline) : 0;

    static double Left(double until) => Math.Max(0, until - Time.UnscaledNow);

    public static int TotalProps => props.Count;
    public static int AliveProps
    {
        get
        {
            int left = 0;
            foreach (ushort prop in props.Keys) left += alive.Contains(prop) ? 1 : 0;
            return left;
        }
    }

    public static IEnumerable<BodyScript> HunterBodies()
    {
        foreach (ushort hunter in hunters)
            if (NetworkAvatarManager.BodyOf(hunter) is { } body) yield return body;
    }
}
