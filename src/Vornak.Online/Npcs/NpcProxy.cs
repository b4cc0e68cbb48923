using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Npc;

namespace Vornak.Online;

/// <summary>The puppet of one of the host's NPCs on a client. One of the client's own level is given back when the session ends.</summary>
sealed partial class NpcProxy
{
    readonly NpcLayout layout;
    readonly CustJoint[] tails;
    readonly PuppetPose pose = new();
    readonly PuppetFires fires = new();

    /// <summary>Its own life, as far as it was switched on.</summary>
    readonly List<Component> switchedOff = [];
    readonly List<RigidBody> held = [];

    readonly bool wasActive;
    ulong[] weapons = [];
    BulletHole[] holes = [];

    /// <summary>The name of the host's NPC.</summary>
    public ulong Id { get; set; }

    /// <summary>Made here for an NPC that the level did not have.</summary>
    public bool IsMade { get; init; }

    /// <summary>The host has told of it.</summary>
    public bool IsBound { get; private set; }

    public double LastTold { get; private set; }
    public float LastHostHealth { get; private set; }
    public bool LastHostAlive { get; private set; } = true;

    /// <summary>What has changed since then this player has seen happen.</summary>
    bool wasLookedAt;

    /// <summary>Something has tried to throw it down.</summary>
    public bool IsToFall { private get; set; }
    public BodyScript Body => layout.Body;
    public SceneObject Root => layout.Root;
    public NpcLayout Layout => layout;

    public NpcProxy(BodyScript body)
    {
        SceneObject root = NpcLayout.RootOf(body);
        wasActive = root.Active;
        // Its parts find each other when they are first switched on.
        root.Active = true;
        body.WakeUp();
        layout = new(body);
        tails = Root.GetAllInChildren<CustJoint>(includeInactive: true);
        foreach (CustJoint tail in tails) tail.SetUp();
        Freeze();
        root.Active = false;
    }

    void Freeze()
    {
        foreach (SantaHatScript hat in layout.Hats) hat.WearInSeason();
        // What it says and how suspicious it is shows by itself.
        switchedOff.AddRange(Puppet.LogicOf(Root).Concat(Root.GetAllInChildren<AudioSource>(includeInactive: true))
            .Where(static part => part.Active && part is not (ScarfPhysics or SusnessShow or Chatter)));
        foreach (Component part in switchedOff) part.Active = false;
        held.AddRange(layout.Parts.Where(static part => part.Type == BodyType.Dynamic));
        foreach (RigidBody part in held) Puppet.Hold(part);
        LetPropsPass(WorldBodyReplication.PropMark);
        Body.shockTime = 0;
    }

    /// <summary>Crates are pushed by the NPC itself, on the host.</summary>
    void LetPropsPass(int mark)
    {
        foreach (Collider part in Root.GetAllInChildren<Collider>(includeInactive: true)) part.Passes = mark;
    }

    /// <summary>It lives on by itself, as the host has left it.</summary>
    public void Restore()
    {
        if (Root.IsRemoved) return;
        if (IsMade)
        {
            Root.Remove();
            return;
        }
        fires.PutOut();
        LetPropsPass(0);
        Root.Active = true;
        foreach (RigidBody part in held)
            if (part != null) (part.Type, part.Interpolated) = (BodyType.Dynamic, true);
        foreach (Component part in switchedOff)
            if (part != null) part.Active = true;
        // What hit the puppet here was taken back.
        foreach (DismemberManager cut in Body.GetAllInChildren<DismemberManager>(includeInactive: true)) cut.currentDamage = 0;
        Root.Active = wasActive;
    }

    /// <summary>Whether it can be the NPC of which the host speaks. Whoever has died here, limb by limb, can't be one that lives.</summary>
    public bool Fits(NpcState state) => Body != null && (Body.isAlive || !state.IsAlive)
        && (state.RootName == "" || Body.speciesName == state.SpeciesName && WorldReplication.CleanCloneName(Root.Name) == state.RootName);

    /// <summary>The blow as the host must know it: with the fall that came before it.</summary>
    public NpcBlow Describe(in Blow blow)
    {
        lastTouched = Time.UnscaledNow;
        NpcBlow told = new(blow.Stamina, Body.shockTime + (blow.Shock ?? 0), IsToFall || blow.Shock != null, -1, Vector2.Zero, null);
        (Body.shockTime, IsToFall) = (0, false);
        return told;
    }

    // ---- What the host tells ----

    public void Apply(NpcState state)
    {
        LastTold = Time.UnscaledNow;
        Root.Active = state.Active;
        if (!state.Active) return;
        pose.Begin(state.Sequence, atOnce: !IsBound);
        if (state.CharacterName != "") Body.characterName = state.CharacterName;
        // The dead don't turn round.
        if (Body.isRight != state.IsRight) TurnRound();
        ApplyVitals(state);
        ApplyLimbs(state);
        ApplyPose(state);
        ApplyWeapon(state);
        if (state.Holes != holes) BulletHoles.Show(Body, holes = state.Holes);
        if (state.HasVisuals) ApplyVisuals(state);
        // Nothing may begin where it stood before.
        if (!IsBound) pose.Show();
        IsBound = true;
    }

    void TurnRound()
    {
        Body.SwitchDir(force: true);
        foreach (CustJoint tail in tails)
            if (tail.joints.Count > 0) LimbHooks.SetTailScale.Call(tail.joints[0].Transform, new(1, tail.scaleObj.LocalScale.X));
    }

    void ApplyVitals(NpcState state)
    {
        BodyScript body = Body;
        if (IsBound) CryOut(LastHostHealth - state.Health, dies: body.isAlive && !state.IsAlive);
        if (body.isAlive && !state.IsAlive && !body.isRobot) body.mainTorso.Owner.Add<BloodPoolCreator>().isOld = !IsBound;
        // Whether he is dying depends on how much he can bear.
        if (!IsBound) VornTuner.Tune(body).Apply();
        (body.CurrentState, body.health, body.stamina, body.isAlive) = (state.CurrentState, state.Health, state.Stamina, state.IsAlive);
        (body.grounded, body.isInWater, body.noLegs, body.deHeaded) = (state.Grounded, state.IsInWater, state.NoLegs, state.DeHeaded);
        body.burnIntensity = body.limbMat.BurnIntensity = state.BurnIntensity;
        (LastHostHealth, LastHostAlive) = (state.Health, state.IsAlive);
        foreach (AIScript brain in layout.Brains) brain.susness = state.Alertness;
        for (int i = 0; i < Math.Min(state.DeathObjects.Length, body.destroyOnDeath.Count); i++) body.destroyOnDeath[i].Active = state.DeathObjects[i];
        Puppet.ApplyControlState(body, state.ControlState);
    }

    void ApplyLimbs(NpcState state)
    {
        bool hasLost = false;
        for (int i = 0; i < Math.Min(state.Limbs.Length, Body.limbs.Count); i++)
        {
            LimbScript limb = Body.limbs[i];
            hasLost |= state.Limbs[i].Dismembered && !limb.dismembered;
            limb.dismembered |= state.Limbs[i].Dismembered;
            fires.Set(limb, state.Limbs[i].Burning);
        }
        if (hasLost) Puppet.ShowCuts(Body, withBlood: IsBound);
    }

    void ApplyPose(NpcState state)
    {
        Set(Body.Transform, state.Body);
        Set(Body.Arms, state.Arms);
        for (int i = 0; i < Math.Min(state.Limbs.Length, Body.limbs.Count); i++) Set(Body.limbs[i].Transform, state.Limbs[i].Body);
        for (int i = 0; i < Math.Min(state.Tails.Length, Body.tails.Length); i++) Set(Body.tails[i], state.Tails[i]);
        for (int i = 0; i < Math.Min(state.TailBases.Length, Body.tailBases.Count); i++) Set(Body.tailBases[i].Transform, state.TailBases[i]);
        foreach ((ulong id, PlayerSnapshotPose told) in state.RigBodies)
            if (Array.Find(layout.RigBodies, part => part.Id == id).Part is { } part) Set(part.Transform, told);
        Set(Body.gunTransform, state.Gun);
        Set(Body.gunAnimTransform, state.GunAnimation);
    }

    void Set(Transform part, PlayerSnapshotPose told) => pose.Set(part, told.Position, told.Rotation);

    void ApplyWeapon(NpcState state)
    {
        BodyScript body = Body;
        bool isOther = state.WeaponSlot < 0 != body.unarmed || state.WeaponSlot >= 0 && state.WeaponSlot != body.currentWeapon;
        if (!state.Weapons.AsSpan().SequenceEqual(weapons))
        {
            weapons = [.. state.Weapons];
            body.weapons.Clear();
            foreach (ulong weapon in weapons) body.weapons.Add(WeaponPresetProvider.FindWeaponPresetByNameHash(weapon));
            while (body.weaponAmmos.Count < body.weapons.Count) body.weaponAmmos.Add(0);
            isOther = true;
        }
        if (isOther) Puppet.TakeInHand(body, state.WeaponSlot, state.WeaponAmmo);
        body.weapon.ammo = state.WeaponAmmo;
        // What lies in the world is a tongue.
        if (layout.Tongue is { } tongue) StretchTongue(tongue, state.Laser.UsesWorldSpace ? state.Laser : PlayerSnapshotLineState.Hidden);
        if (!state.Laser.UsesWorldSpace && body.wepLaserLine is { } laser && laser != null) NetworkAvatarUtilities.ApplyLineState(laser, state.Laser);
    }

    void ApplyVisuals(NpcState state)
    {
        int pictures = layout.Renderers.Length;
        if (state.Renderers.Length >= pictures)
            foreach ((SpriteRenderer renderer, (bool active, bool enabled, Color32 color)) in layout.Renderers.Zip(state.Renderers))
                if (renderer != null) (renderer.Owner.Active, renderer.Active, renderer.Color) = (active, enabled, color);
        foreach ((SantaHatScript hat, (bool isWorn, _, _)) in layout.Hats.Zip(state.Renderers.Skip(pictures)))
            if (isWorn || hat.IsRemoved) continue;
            else if (wasLookedAt) hat.Fall();
            else hat.Owner.Remove();
        wasLookedAt = true;
        if (state.Lights.Length == layout.Lights.Length)
            foreach ((PointLight light, (bool active, bool enabled, float intensity, Color32 color)) in layout.Lights.Zip(state.Lights))
                if (light != null) (light.Owner.Active, light.Active, light.Intensity, light.Color) = (active, enabled, intensity, color);
        foreach ((FacialExpression face, byte code) in layout.Faces.Zip(state.Faces))
            if (face != null && VisualLayout.FacialExpressionSprite(face, code) is { } sprite) face.head.Sprite = sprite;
    }
}
