/*
 * Applies a level marker to a body: TakeFrom reads an id of 1 or more as arming, with the weapon's
 * name in team, and Change empties the slots before it arms or disarms.
 */
namespace Vornak.Weapons;

/// <summary>Arms or disarms somebody.</summary>
public sealed class EnemyWeaponChanger : BodyMarker, IFromLevel
{
    public bool giveWeapon;
    public string wepName = "";

    void IFromLevel.TakeFrom(LevelPart part) => (giveWeapon, wepName) = (part.id >= 1, part.team);

    protected override void Change(BodyScript body)
    {
        AIScript? brain = body.Brain;
        WeaponPreset? given = giveWeapon ? LevelLoader.GetWeaponByName(wepName) : null;
        // Must precede the emptying: a name without a weapon changes nothing.
        if (giveWeapon && given == null) return;
        for (int slot = 0; slot < body.weapons.Count; slot++) body.EmptySlot(slot);
        if (given == null)
        {
            if (brain != null) brain.startUnarmed = true;
            body.ChangeToUnarmed();
            return;
        }
        body.Arm(given);
        if (brain != null) brain.randomizeWeaponOnStart = false;
    }
}
