/*
 * Brings the puppet in line with what its player last told of his health, weapons, scarf, limbs,
 * looks and beams. A player state is first checked by HasRecovered, which has the puppet thrown
 * away when the state can't be shown on the old body; otherwise its parts are applied one after
 * another. No puppet is made here: without one a packet is dropped, and a snapshot has to make it
 * first. The flag receivedPlayerState, set at the very end, tells the first state of a puppet from
 * the later ones.
 */
using Vornak.Engine.Graphics;
using Vornak.Player;

namespace Vornak.Online;

// How the player is, what he holds, and what he has lost.
public sealed partial class NetworkAvatarReplication
{
    /// <summary>By this puppet.</summary>
    internal bool receivedPlayerState;

    /// <summary>As the player told last.</summary>
    internal float lastRemoteHealth;
    /// <summary>
    /// These outlive the puppet, as DestroyRemote doesn't touch them. HasRecovered therefore reads
    /// lastRemoteAlive only after the present puppet has had a state.
    /// </summary>
    internal bool lastRemoteAlive = true, remoteCanBeGrabbed;

    VisualLayout? remoteVisualLayout;
    PuppetFires remoteFires = new();
    LineRenderer? remoteLevitLine;

    public void Apply(PlayerStatePacket state)
    {
        if (remoteBody == null) return;
        if (HasRecovered(state))
        {
            // He has another body, without blood and wounds.
            DestroyRemote();
            // The rest of this state is left out. The next snapshot makes the new puppet, and a
            // state after that fills it in.
            return;
        }
        ApplyVitals(remoteBody, state);
        ApplyInventory(remoteBody, state);
        // Before the flames, as on his own body: what hangs on it is known by its place in the row.
        ApplyScarf(remoteBody, state.Scarf);
        ApplyLimbs(remoteBody, state);
        if (remoteBody.wepLaserLine is { } laser && laser != null) NetworkAvatarUtilities.ApplyLineState(laser, state.WeaponLaser);
        if (state.VisualState is { } visuals) ApplyVisualState(visuals, remoteBody.Transform);
        receivedPlayerState = true;
    }

    /// <summary>
    /// True when the state takes back a death or the loss of a limb, which the puppet can't undo.
    /// If limb 3 is cut off here and told as whole, he has a new body. Before its first state a
    /// puppet has nothing to take back.
    /// </summary>
    bool HasRecovered(PlayerStatePacket state)
    {
        if (!receivedPlayerState) return false;
        if (state.IsAlive && !lastRemoteAlive) return true;
        for (int i = 0; i < Math.Min(state.LimbDismembered.Length, remoteBody!.limbs.Count); i++)
            if (remoteBody.limbs[i].dismembered && !state.LimbDismembered[i]) return true;
        return false;
    }

    void ApplyVitals(BodyScript body, PlayerStatePacket state)
    {
        // His tag tells which share of it is left.
        VornTuner.Tune(body).Apply();
        LobbyHealthRule.Apply(body, MultiplayerSession.HealthFactor);
        // Written after the tuning and the health rule, so the told value is the one that stands.
        // A number that isn't finite leaves the former value, here and below.
        if (float.IsFinite(state.Health)) body.health = state.Health;
        if (float.IsFinite(state.Stamina)) body.stamina = state.Stamina;
        if (float.IsFinite(state.BurnIntensity))
        {
            body.burnIntensity = state.BurnIntensity;
            body.limbMat.BurnIntensity = state.BurnIntensity;
        }
        // A told 0.1 counts as 0.25, and a told 3 as 1.
        if (float.IsFinite(state.SusnessMultiplier)) body.susnessMult = Math.Clamp(state.SusnessMultiplier, 0.25f, 1);
        // What the dead had lies on the ground, and that is the host's.
        if (MultiplayerSession.IsHost && body.isAlive && !state.IsAlive) body.DropAllWeapons();
        // Like the drop above, this compares the puppet's old isAlive with the told one, so both
        // must come before it is overwritten. Later states find this puppet dead already and note
        // nothing.
        if (body.isAlive && !state.IsAlive) ScoreboardSystem.NoteDeath(remotePeerId);
        (body.isAlive, body.noLegs, body.deHeaded) = (state.IsAlive, state.HasNoLegs, state.IsDecapitated);
        (lastRemoteHealth, lastRemoteAlive, remoteCanBeGrabbed) = (body.health, body.isAlive, state.CanBeGrabbed);
        AvatarScaleHandler.TrySet(body, state.CharacterScale);
        // A byte above NoControl counts as NoControl.
        Puppet.ApplyControlState(body, (RagdollState)Math.Min(state.ControlState, (byte)RagdollState.NoControl));
    }

    static void ApplyInventory(BodyScript body, PlayerStatePacket state)
    {
        int slot = state.WeaponSlot;
        // A negative slot means empty hands. Slot -1 on an unarmed body gives false; slot -1 on an
        // armed one, or slot 2 while 1 is in use, gives true.
        bool isOther = slot < 0 != body.unarmed || slot >= 0 && slot != body.currentWeapon;
        if (state.InventoryChanged)
        {
            while (body.weapons.Count < state.InventorySpriteIds.Length) body.weapons.Add(null);
            while (body.weaponAmmos.Count < body.weapons.Count) body.weaponAmmos.Add(0);
            // Both lists were lengthened above, so each index exists. Slots beyond those told keep
            // what they had.
            for (int i = 0; i < state.InventorySpriteIds.Length; i++)
            {
                WeaponPreset? weapon = WeaponPresetProvider.FindWeaponPresetBySpriteHash(state.InventorySpriteIds[i]);
                // The slot number can stay the same while another weapon is put into it, so the
                // weapon itself is compared too.
                isOther |= i == slot && weapon != body.weapon.stats;
                // How much is in it is told only of the weapon in his hand.
                if (weapon != body.weapons[i]) body.weaponAmmos[i] = weapon?.magSize ?? 0;
                body.weapons[i] = weapon;
            }
        }
        if (isOther) Puppet.TakeInHand(body, slot, state.WeaponAmmo);
        body.weapon.ammo = state.WeaponAmmo;
        // Keeps the list in step with the hand, and replaces the full magazine that the loop above
        // assumes for a weapon new to its slot.
        if (slot >= 0 && slot < body.weaponAmmos.Count) body.weaponAmmos[slot] = state.WeaponAmmo;
        if (isOther || state.InventoryChanged) body.Get<WeaponBackShow>()?.WepChanged();
    }

    static void ApplyScarf(BodyScript body, PlayerSnapshotScarfState scarf)
    {
        // Nothing is done if he already wears the told scarf. Otherwise one that is there gets the
        // new colours, and only a body without any is given one.
        if (!scarf.Visible || NetworkAvatarUtilities.CreateScarfState(body) == scarf) return;
        if (body.GetInChildren<ScarfPhysics>() is { } shown) (shown.pointRenderer.StartColor, shown.pointRenderer.EndColor) = (scarf.StartColor, scarf.EndColor);
        else PlayerScript.AddScarfToCreature(body, scarf.StartColor, scarf.EndColor);
    }

    void ApplyVisualState(PlayerSnapshotVisualState state, Transform root)
    {
        remoteVisualLayout = VisualLayout.Get(remoteVisualLayout, root);
        // Matched by path and not by order, so what this puppet lacks or has lost is passed over.
        foreach (PlayerSnapshotRendererState told in state.Renderers)
            if (remoteVisualLayout.RenderersByPath.GetValueOrDefault(told.Path) is { IsRemoved: false } renderer)
                (renderer.Active, renderer.Color, renderer.FlipX, renderer.FlipY) = (told.Visible, told.Color, told.FlipX, told.FlipY);
        foreach (PlayerSnapshotLightState told in state.Lights)
            if (float.IsFinite(told.Intensity) && remoteVisualLayout.LightsByPath.GetValueOrDefault(told.Path) is { IsRemoved: false } light)
                (light.Active, light.Intensity, light.Color) = (told.Visible, told.Intensity, told.Color);
        // Faces go by their order instead, as far as both lists reach. A code without a sprite
        // leaves the face as it is.
        foreach ((FacialExpression face, byte code) in remoteVisualLayout.Faces.Zip(state.FacialExpressions))
            if (VisualLayout.FacialExpressionSprite(face, code) is { } sprite) face.head.Sprite = sprite;
        // A hat that he doesn't list goes. Other renderers missing from his list stay as they are.
        foreach ((string path, SpriteRenderer worn) in remoteVisualLayout.Renderers)
            if (worn.Get<SantaHatScript>() != null && !Array.Exists(state.Renderers, told => told.Path == path)) worn.Owner.Remove();
    }

    // ---- Limbs ----

    void ApplyLimbs(BodyScript body, PlayerStatePacket state)
    {
        for (int i = 0; i < Math.Min(state.LimbDismembered.Length, body.limbs.Count); i++)
        {
            // Only ever switched on, so a cut limb stays cut for as long as this puppet lasts.
            // Growing it back is left to HasRecovered.
            body.limbs[i].dismembered |= state.LimbDismembered[i];
            remoteFires.Set(body.limbs[i], state.LimbBurning[i]);
        }
        // In the first state the flag is still false, so wounds from before the puppet was made
        // show without blood, and later cuts come with it. Apply must therefore set the flag after
        // this call.
        Puppet.ShowCuts(body, withBlood: receivedPlayerState);
    }

    // ---- Beam and tongue ----

    public void Apply(PlayerSpecialLinesPacket lines)
    {
        if (remoteBody == null || remoteAvatar == null) return;
        // Made when the beam is first told as visible. After that the line gets each state, the
        // invisible ones too, and so learns when the beam ends.
        if (lines.Levitator.Visible && remoteLevitLine == null) remoteLevitLine = MakeLevitLine(remoteAvatar.Transform);
        if (remoteLevitLine != null) NetworkAvatarUtilities.ApplyLineState(remoteLevitLine, lines.Levitator);
        if (remoteBody.Get<Creatures.CrystalTongue>() is { } tongue) NetworkAvatarUtilities.ApplyLineState(tongue.line, lines.CrystalTongue);
    }

    /// <summary>It looks like the own one.</summary>
    static LineRenderer MakeLevitLine(Transform puppet)
    {
        // The own player must exist here, as his line lends its material, layer and order.
        LineRenderer own = PlayerScript.player!.levitLine, line = new SceneObject("MP Levit Beam", puppet).Add<LineRenderer>();
        (line.Material, line.SortingLayer, line.Order) = (own.Material, own.SortingLayer, own.Order);
        return line;
    }
}
