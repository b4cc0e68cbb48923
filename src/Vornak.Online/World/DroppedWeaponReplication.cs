using Vornak.Engine.Physics;

namespace Vornak.Online;

/// <summary>
/// Weapons on the ground are the host's. A client takes one up at once and tells him; when somebody else was faster, he gets his old
/// weapon back. Letting go he only asks for: the weapon falls at the host's, and so on all screens.
/// </summary>
sealed class DroppedWeaponReplication(WorldReplication world)
{
    /// <summary>How far a player may be from what he handles, on the host's screen.</summary>
    const float Reach = 5;

    /// <summary>Seconds for which a client knows better than the host what he has left of a weapon, and of its cartridges.</summary>
    const double PickupMemory = 1.5, AmmoMemory = 5;

    static DroppedWeaponReplication Weapons => WorldReplication.Instance!.weapons;

    internal static void Attach()
    {
        WeaponHooks.DroppedChange.Attach(HookPlace.World, end: static (ref call, _, ref _) =>
        {
            if (WorldReplication.IsSharing && call.Stats != null) Weapons.Begin(call.Dropped);
        });
        WeaponHooks.DroppedPickup.Attach(HookPlace.World,
            start: static (ref call, _, ref _) =>
            {
                if (WorldReplication.IsClient && Known(call.Dropped) is { } known && call.Body is { } body) TellOf(InteractionType.WeaponPickup, known, body, PickupMemory);
                return true;
            },
            end: static (ref call, _, ref _) =>
            {
                // Thrown out of his hand, the old one flies as he sees it.
                if (WorldReplication.IsClient && call.Dropped != null && Known(call.Dropped) is { } known) WorldReplication.Instance!.bodies.Take(known);
            });
        WeaponHooks.DroppedAmmo.Attach(HookPlace.World, start: static (ref call, _, ref _) =>
        {
            DroppedWeapon lying = call.Dropped;
            if (!WorldReplication.IsClient || lying.stats == null || lying.pickupCool >= 0 || Known(lying) is not { } known || call.Body is not { } body) return true;
            if (lying.ammoAmount > 0 || body.weapons.Contains(lying.stats)) TellOf(InteractionType.WeaponAmmoGet, known, body, AmmoMemory);
            return true;
        });
    }

    static WorldBody? Known(DroppedWeapon lying) => WorldReplication.Instance!.bodies.FindBody(lying.Get<RigidBody>());

    // ---- On a client ----

    static void TellOf(InteractionType type, WorldBody known, BodyScript body, double memory)
    {
        WeaponPreset taken = known.Weapon!.stats!;
        known.OwnWeaponUntil = Time.UnscaledNow + memory;
        MultiplayerSession.Send(new WorldInteractionPacket(type, known.WireId)
        {
            WeaponSlot = taken.slot, PreviousWeaponId = WeaponPresetProvider.NameHash(body.weapons[taken.slot]), PreviousAmmo = body.weaponAmmos[taken.slot],
            ClientOwnsWeapon = body.weapons.Contains(taken), SeenWeaponId = WeaponPresetProvider.NameHash(taken), Position = body.Transform.Position
        }, MultiplayerSession.HostPeerId);
    }

    /// <summary>The player lets go of what he holds.</summary>
    internal static void AskToDrop(BodyScript body)
    {
        if (!WorldReplication.IsClient || body != NetworkAvatarManager.LocalBody || !body.isAlive || body.unarmed || body.weapon.dismembered) return;
        MultiplayerSession.Send(new WorldInteractionPacket(InteractionType.WeaponDrop)
        {
            WeaponSlot = body.currentWeapon, PreviousWeaponId = WeaponPresetProvider.NameHash(body.weapon.stats), PreviousAmmo = body.weapon.ammo,
            Position = body.Transform.Position
        }, MultiplayerSession.HostPeerId);
    }

    /// <summary>Somebody else has what this player took up.</summary>
    internal void GiveBack(in WorldInteractionPacket refused)
    {
        if (world.bodies.FindBody(refused.TargetId) is { } known) known.OwnWeaponUntil = 0;
        if (NetworkAvatarManager.LocalBody is not { isAlive: true } body || refused.WeaponSlot < 0 || refused.WeaponSlot >= body.weapons.Count) return;
        body.Get<BodyWepPickup>()?.EndFlight();
        (body.weapons[refused.WeaponSlot], body.weaponAmmos[refused.WeaponSlot]) =
            (WeaponPresetProvider.FindWeaponPresetByNameHash(refused.PreviousWeaponId), Math.Max(0, refused.PreviousAmmo));
        if (body.currentWeapon != refused.WeaponSlot) return;
        if (body.weapons[refused.WeaponSlot] != null) body.ChangeWeapon(refused.WeaponSlot);
        else body.ChangeToUnarmed();
    }

    /// <summary>One that the host tells of and that is not here. Null while this player has just taken it.</summary>
    internal WorldBody? Make(in WorldBodySnapshot state)
    {
        if (world.bodies.FindBody(state.Id) is { } taken && Time.UnscaledNow < taken.OwnWeaponUntil) return null;
        if (WeaponPresetProvider.FindWeaponPresetByNameHash(state.WeaponId) is not { } preset) return null;
        DroppedWeapon lying = Template.Named("Spawnables/PickupWeapon").Create(state.Position, state.Rotation).Get<DroppedWeapon>()!;
        lying.ChangeWeapon(preset, state.Ammo);
        WorldBody made = world.bodies.Register(world.ResolveWireId(state.Id), lying.Get<RigidBody>()!);
        made.IsMadeHere = true;
        return made;
    }

    /// <summary>Others have changed it or emptied its magazine.</summary>
    internal static void Synchronize(WorldBody known, in WorldBodySnapshot state)
    {
        if (known.Weapon is not { IsRemoved: false } lying || Time.UnscaledNow < known.OwnWeaponUntil) return;
        if (WeaponPresetProvider.NameHash(lying.stats) != state.WeaponId && WeaponPresetProvider.FindWeaponPresetByNameHash(state.WeaponId) is { } preset) lying.ChangeWeapon(preset, state.Ammo);
        lying.ammoAmount = state.Ammo;
        lying.ShowMagazine();
    }

    // ---- On the host ----

    /// <summary>What is left on the ground in company lies there for a minute.</summary>
    void Begin(DroppedWeapon lying)
    {
        world.bodies.RegisterRuntimeWorldBodies(lying.Owner);
        DroppedWeaponLifetime lifetime = lying.Get<DroppedWeaponLifetime>() ?? lying.Owner.Add<DroppedWeaponLifetime>();
        lifetime.Begin();
    }

    internal void ApplyWeaponInteraction(ushort peer, in WorldInteractionPacket told)
    {
        BodyScript? puppet = WorldReplication.Asking(peer);
        bool isDone = puppet != null && told.WeaponSlot >= 0 && told.WeaponSlot < puppet.weapons.Count
            && (told.InteractionType == InteractionType.WeaponDrop ? Drop(puppet, told) : Take(puppet, told));
        if (!isDone && told.InteractionType == InteractionType.WeaponPickup) MultiplayerSession.Send(told, peer);
    }

    /// <summary>Nobody drops what the host has not seen him hold.</summary>
    static bool Drop(BodyScript puppet, in WorldInteractionPacket told)
    {
        if (WeaponPresetProvider.FindWeaponPresetByNameHash(told.PreviousWeaponId) is not { } dropped || Vector2.Distance(told.Position, puppet.Transform.Position) > Reach) return false;
        if (puppet.weapons[told.WeaponSlot] is { } held && held != dropped) return false;
        puppet.MakePickup(dropped, Math.Max(0, told.PreviousAmmo));
        puppet.EmptySlot(told.WeaponSlot);
        return true;
    }

    bool Take(BodyScript puppet, in WorldInteractionPacket told)
    {
        if (world.bodies.FindBody(told.TargetId) is not { Weapon: { IsRemoved: false, stats: { } taken } lying } || Vector2.Distance(told.Position, lying.Transform.Position) > Reach) return false;
        // Somebody was faster and left another one there.
        if (told.SeenWeaponId != 0 && told.SeenWeaponId != WeaponPresetProvider.NameHash(taken)) return false;
        if (told.InteractionType == InteractionType.WeaponAmmoGet)
        {
            if (lying.ammoAmount > 0 || told.ClientOwnsWeapon) lying.Unload(told.ClientOwnsWeapon);
            return true;
        }
        if (taken.slot != told.WeaponSlot || MultiplayerSession.GunGameEnabled) return false;
        lying.LeaveFor(puppet, WeaponPresetProvider.FindWeaponPresetByNameHash(told.PreviousWeaponId), Math.Max(0, told.PreviousAmmo));
        (puppet.weapons[told.WeaponSlot], puppet.weaponAmmos[told.WeaponSlot]) = (taken, 0);
        return true;
    }
}
