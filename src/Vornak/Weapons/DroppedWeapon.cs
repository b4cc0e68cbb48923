namespace Vornak.Weapons;

/// <summary>A weapon that lies in the world.</summary>
public sealed partial class DroppedWeapon : Component
{
    public WeaponPreset? stats;

    /// <summary>In its magazine.</summary>
    public int ammoAmount;

    /// <summary>Becomes that weapon; with none it goes.</summary>
    public void ChangeWeapon(WeaponPreset? stat, int ammo)
    {
        if (stat == null)
        {
            Owner.Remove();
            return;
        }
        (stats, ammoAmount) = (stat, ammo);
        Get<SpriteRenderer>()!.Sprite = stat.sprite;
        if (stat.sprite != null) Get<BoxCollider>()!.Cover(stat.sprite);
    }
}
