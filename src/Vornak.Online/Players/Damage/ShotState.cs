using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// A shot, a kick or an explosion while it lasts, so that whatever it does is known to be his who did it. One may set off another.
/// </summary>
sealed class ShotState(ShotState? previous, BodyScript? shooter, WeaponScript? weapon = null, bool isExplosion = false)
{
    public ShotState? Previous => previous;
    public BodyScript? Shooter => shooter;
    public WeaponScript? Weapon => weapon;
    public bool IsExplosion => isExplosion;

    public int AmmoBefore { get; } = weapon?.ammo ?? 0;

    /// <summary>From it everybody works out how the pellets stray.</summary>
    public int SpreadSeed;

    /// <summary>How the weapon was held when it fired.</summary>
    public Vector2 Origin, Direction, Up;

    /// <summary>Made in other players, to be told when the shot is over.</summary>
    public readonly List<(ushort Victim, PlayerWound Wound)> Wounds = [];

    /// <summary>Something burns of it.</summary>
    public bool HasLit;

    // Of the bullet's last hit: what it pushed, and what the next wound needs to know.
    public RigidBody? HitRigidbody;
    public Vector2 HitImpulse;
    public float BaseDamage;
    public LimbScript? BodyColliderHit;
}
