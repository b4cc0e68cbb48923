/*
 * Builds the slower packet about the player's body: health, weapon, inventory, limbs and, now and
 * then, his look. SerializeState is called from AfterFrame at most every 0.1 seconds and reads the
 * body afresh each time. Inventory and look have timers of their own, kept in the fields here
 * together with what was last told, so that an unchanged value is announced again only after a
 * while. Both timers run on the caller's clock, Time.UnscaledNow.
 */
namespace Vornak.Online;

// What changes less often than the pose, and what of it is worth sending just now.
public sealed partial class LocalPlayerReplication
{
    /// <summary>Seconds between two full looks that differ, and between two that don't.</summary>
    const double VisualStateInterval = 0.3, FullVisualStateInterval = 5;

    /// <summary>Seconds after which an unchanged inventory goes out again, and in which it goes out with every state.</summary>
    const double InventoryInterval = 1, InventoryInsistence = 0.5;

    VisualLayout? localVisualLayout;
    PlayerSnapshotVisualState lastVisualState = new([], [], []);
    ulong[] lastInventory = [];
    double nextVisualState, nextFullVisualState, nextFullInventory, forceFullInventoryUntil;

    /// <summary>The others may have a new puppet of this player.</summary>
    internal void SendInventoryForAWhile() => forceFullInventoryUntil = Time.UnscaledNow + InventoryInsistence;

    internal PlayerStatePacket SerializeState(BodyScript body, double now)
    {
        ulong[] inventory = [.. body.weapons.Select(WeaponPresetProvider.SpriteHash)];
        // Due by time, insisted on, or changed in content or order. Told at 10.0, an unchanged
        // inventory is due at 11.0; a swap at 10.3 goes out at once and moves that to 11.3.
        bool tellsInventory = now >= nextFullInventory || now < forceFullInventoryUntil || !inventory.AsSpan().SequenceEqual(lastInventory);
        if (tellsInventory) (lastInventory, nextFullInventory) = (inventory, now + InventoryInterval);
        // An unarmed body reports weapon -1, whatever currentWeapon still holds.
        return new(body.isAlive, (byte)body.controlState, CanBeGrabbed(body), body.noLegs, body.deHeaded, body.unarmed ? -1 : body.currentWeapon,
            body.weapon.ammo, body.health, body.stamina, body.burnIntensity, body.susnessMult, body.characterScale, inventory, tellsInventory,
            NetworkAvatarUtilities.CreateWeaponLaserState(body.wepLaserLine), NetworkAvatarUtilities.CreateScarfState(body), VisualStateIfDue(body, now),
            NetworkAvatarManager.DeathCauseFor(body), [.. body.limbs.Select(static limb => limb.dismembered)], [.. body.limbs.Select(NetworkAvatarUtilities.IsBurning)],
            [], []);
    }

    /// <summary>
    /// The dead can always be grabbed. The living can't in a vehicle; elsewhere they must be
    /// unconscious, unable to move or below the dying threshold.
    /// </summary>
    static bool CanBeGrabbed(BodyScript body) =>
        !body.isAlive || !body.inVehicle && (!body.IsConsc() || !body.CanMove() || body.health < body.dyingStateTreshold);

    PlayerSnapshotVisualState? VisualStateIfDue(BodyScript body, double now)
    {
        if (now < nextVisualState) return null;
        localVisualLayout = VisualLayout.Get(localVisualLayout, body.Transform);
        PlayerSnapshotVisualState state = SerializeVisualState(localVisualLayout);
        // No timer moves here, so after a quiet spell the next call compares again and a change
        // needn't wait another 0.3 seconds.
        if (now < nextFullVisualState && AreEqual(state, lastVisualState)) return null;
        (lastVisualState, nextVisualState, nextFullVisualState) = (state, now + VisualStateInterval, now + FullVisualStateInterval);
        return state;
    }

    static PlayerSnapshotVisualState SerializeVisualState(VisualLayout layout) => new(
        [.. layout.Renderers.Where(static r => !r.Renderer.IsRemoved)
            .Select(static r => new PlayerSnapshotRendererState(r.Path, r.Renderer.IsActive, r.Renderer.FlipX, r.Renderer.FlipY, r.Renderer.Color))],
        [.. layout.Lights.Where(static l => !l.Light.IsRemoved)
            .Select(static l => new PlayerSnapshotLightState(l.Path, l.Light.IsActive, l.Light.Intensity, l.Light.Color))],
        [.. layout.Faces.Select(VisualLayout.FacialExpressionState)]);

    /// <summary>
    /// Each look has newly built arrays, so their elements must be compared, not the references.
    /// </summary>
    static bool AreEqual(PlayerSnapshotVisualState a, PlayerSnapshotVisualState b) =>
        a.Renderers.AsSpan().SequenceEqual(b.Renderers) && a.Lights.AsSpan().SequenceEqual(b.Lights)
        && a.FacialExpressions.AsSpan().SequenceEqual(b.FacialExpressions);
}
