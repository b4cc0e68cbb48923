/*
 * Changes the weapons of bodies close to a marker once, at the start, and then removes the marker.
 * Started uses what TakeFrom has read from the level part, so that must come first.
 */
namespace Vornak.Weapons;

/// <summary>A marker in a level that arms or disarms the body standing on it, and goes.</summary>
[StartOrder(51)]
public sealed class EnemyWeaponChanger : Component, IFromLevel
{
    const float Reach = 0.2f;

    public bool giveWeapon;
    public string wepName = "";

    void IFromLevel.TakeFrom(LevelPart part) => (giveWeapon, wepName) = (part.id >= 1, part.team);

    protected override void Started()
    {
        List<Collider> here = [];
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.All, here);
        foreach (Collider collider in here)
            if (collider.Get<BodyScript>() is { } body) Change(body);
        Owner.Remove();
    }

    void Change(BodyScript body)
    {
        AIScript? brain = body.Brain;
        WeaponPreset? given = giveWeapon ? LevelLoader.GetWeaponByName(wepName) : null;
        // A name that yields no weapon ends here, before the slots are emptied, so the body keeps
        // what it has.
        if (giveWeapon && given == null) return;
        // Emptied in both cases: a given weapon replaces the old ones instead of joining them.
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
