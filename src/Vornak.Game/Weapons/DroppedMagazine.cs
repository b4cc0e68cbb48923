namespace Vornak.Weapons;

/// <summary>
/// An empty magazine on the ground. After a while it waits, switched off, for the next one that somebody drops: in a fight
/// they come by the dozen.
/// </summary>
public sealed class DroppedMagazine : Component
{
    /// <summary>Seconds on the ground.</summary>
    const float Life = 30;

    static readonly Stack<DroppedMagazine> waiting = new(256);

    double end;

    /// <summary>Falls out of a weapon, together with whoever carries it.</summary>
    public static void Fall(WeaponScript weapon, Sprite picture)
    {
        DroppedMagazine? magazine = null;
        // Those of an earlier scene are gone.
        while (magazine == null && waiting.TryPop(out magazine)) { }
        if (magazine == null) magazine = Template.Named("Spawnables/DropMag").Create(Vector2.Zero).Get<DroppedMagazine>()!;
        magazine.Transform.SetPose(weapon.Transform.PointToWorld(weapon.stats.magPosition), weapon.Transform.Angle);
        magazine.Transform.LocalScale = new(weapon.body.Facing, 1);
        magazine.Owner.Active = true;
        magazine.Get<SpriteRenderer>()!.Sprite = picture;
        magazine.Get<BoxCollider>()!.Cover(picture);
        RigidBody falling = magazine.Get<RigidBody>()!;
        falling.Velocity = weapon.body.lastMoveDir;
        falling.AngularVelocity = Chance.Range(-25f, 25);
        magazine.end = Time.Now + Life;
    }

    protected override void Frame()
    {
        if (Time.Now < end) return;
        Owner.Active = false;
        waiting.Push(this);
    }
}
