using Vornak.Engine.Animation;
using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// What all puppets have in common. They are whole characters with their own life switched off, of other players or, on a client, of the
/// host's NPCs: they can be seen, touched and hit, and look as somebody else tells.
/// </summary>
static class Puppet
{
    public static bool Is(BodyScript body) => NpcReplication.IsClientProxy(body) || NetworkAvatarManager.IsRemoteAvatarBody(body);

    /// <summary>All that would make the thing do something by itself.</summary>
    public static IEnumerable<Component> LogicOf(SceneObject thing) => thing.GetAllInChildren<Component>(includeInactive: true)
        .Where(static part => part is Animator || part.GetType().Assembly != typeof(Component).Assembly);

    public static void SwitchOffLogic(SceneObject thing)
    {
        foreach (Component part in LogicOf(thing)) part.Active = false;
    }

    /// <summary>Nothing pushes it or lets it fall.</summary>
    public static void Hold(RigidBody part)
    {
        part.Type = BodyType.Kinematic;
        part.Interpolated = false;
        (part.Velocity, part.AngularVelocity) = (default, 0);
    }

    /// <summary>The colliders are those of a body in that state: one box while it stands, else the limbs that hang free.</summary>
    public static void ApplyControlState(BodyScript body, RagdollState control)
    {
        if (control == body.controlState) return;
        body.controlState = control;
        body.coll.Active = control == RagdollState.FullControl;
        foreach (LimbScript limb in body.limbs)
        {
            bool isLoose = limb.dismembered || control == RagdollState.NoControl || control == RagdollState.HalfControl && limb.stopOnHalfControl;
            limb.rb.Simulated = isLoose;
            limb.Owner.Layer = isLoose ? Layers.Entity : Layers.EntityStand;
        }
        body.gunTransform.Owner.Active = control != RagdollState.NoControl && !body.weapon.dismembered;
    }

    /// <param name="slot">Below 0 for bare hands.</param>
    public static void TakeInHand(BodyScript body, int slot, int ammo)
    {
        if (slot >= 0 && slot < body.weaponAmmos.Count) body.weaponAmmos[slot] = ammo;
        if (slot < 0) body.ChangeToUnarmed();
        else body.ChangeWeapon(slot);
    }

    /// <summary>The mouth has moved on since somebody told where the tongue lies.</summary>
    public static void HoldTongue(BodyScript body, CrystalTongue? tongue)
    {
        if (tongue is { line.IsActive: true }) tongue.line.Points[0] = body.headTransform.PointToWorld(tongue.mouthOffset);
    }

    /// <summary>Cuts off what is marked as lost and still hangs on the body.</summary>
    public static void ShowCuts(BodyScript body, bool withBlood)
    {
        foreach (DismemberManager cut in body.GetAllInChildren<DismemberManager>())
            if (Array.Exists(cut.dismemberLimbs, static limb => limb.dismembered)) cut.ShowCut(withBlood);
    }
}

/// <summary>Flames without heat on the limbs of a puppet: whom it shows burns elsewhere.</summary>
sealed class PuppetFires
{
    readonly Dictionary<LimbScript, SceneObject> flames = [];

    public void Set(LimbScript limb, bool burning)
    {
        if (burning == flames.ContainsKey(limb)) return;
        if (burning)
        {
            SceneObject fire = flames[limb] = Template.Named("Spawnables/FireParticle").Create(limb.Transform.Position);
            fire.Transform.Parent = limb.Transform;
            Puppet.SwitchOffLogic(fire);
        }
        else if (flames.Remove(limb, out SceneObject? fire)) fire.Remove();
    }

    public void PutOut()
    {
        foreach (LimbScript limb in flames.Keys) Set(limb, false);
    }
}
