/*
 * Turns a body made from its template into one that can act. Started looks for missing parts and
 * removes the whole character if it finds one; otherwise it runs WakeUp through a hook. WakeUp
 * records the template's values, then calls its helpers in a fixed order: FindLimbs fills limbs,
 * which the material, weapon and effect steps go on to index by role. The didWakeup flag holds it
 * to one run, because steps such as moving the arms change values relative to what they find.
 */
namespace Vornak.Body;

// Setting up a body from its template.
public sealed partial class BodyScript
{
    protected override void Started()
    {
        // A body that was woken early is not checked again. The hook below still runs for it, and
        // WakeUp then returns at once.
        if (!didWakeup && FindMissingPart() is { } missing)
        {
            // The parent object goes too, with the AI that sits on it. A body without a parent is
            // removed alone.
            SceneObject character = Transform.Parent?.Owner ?? Owner;
            Log.Warning($"{character.Name} is left out: its body has no {missing}.");
            character.Active = false;
            character.Remove();
            return;
        }
        BodyCall call = new() { Body = this };
        BodyHooks.Started.Run(ref call, static (ref c) => c.Body.WakeUp());
    }

    /// <summary>What a body cannot do without, so that a broken template costs one character and not the level.</summary>
    string? FindMissingPart()
    {
        LimbScript[] all = GetAllInChildren<LimbScript>();
        // With no limbs at all this loop finds nothing wrong; the last entry of the table below
        // catches that case.
        foreach (LimbScript limb in all)
            if (limb.Get<RigidBody>() == null || limb.transformToFollow == null) return $"rigid body or bone for {limb.Owner.Name}";
        // The first null in this order is the one reported. The last entry needs at least 13 limbs
        // and tests that before it indexes. Both thighs are checked for a reason: with one limb
        // missing above the pelvis, place 8 holds the near thigh and 9 the shin that hangs on it,
        // which passes, but place 12 then holds the far shin, which does not hang on place 8.
        ReadOnlySpan<(object? Part, string Name)> needed =
        [
            (Get<RigidBody>(), "rigid body"), (Get<BoxCollider>(), "box"), (BodyAnimator, "body animator"), (ArmsAnimator, "arms animator"),
            (Arms, "arms"), (headTransform, "head"), (mainTorso, "torso"), (gunTransform?.Owner.Get<WeaponScript>(), "place for a weapon"),
            (gunAnimTransform, "animated weapon"), (all.Length > FarThigh && HangsOn(Pelvis, NearThigh) && HangsOn(Pelvis, FarThigh) ? all : null, "complete set of limbs"),
        ];
        foreach ((object? part, string name) in needed)
            if (part == null) return name;
        return null;

        // A missing limb moves all that follow to wrong places in the list.
        bool HangsOn(int upper, int lower) => all[lower].Get<HingeJoint>()?.ConnectedBody?.Owner == all[upper].Owner;
    }

    /// <summary>Once, before the body does anything. Whoever needs a body at once may call it earlier.</summary>
    public void WakeUp()
    {
        if (didWakeup) return;
        // Set before the work, so that a call coming back here from a step below, for example
        // through GetClosestLimb, returns at once.
        didWakeup = true;
        wasAlly = team == PlayersTeam;
        rb = Get<RigidBody>()!;
        coll = Get<BoxCollider>()!;
        weapon = gunTransform.Owner.Get<WeaponScript>()!;
        limbsTransform = Transform.Child(0);
        figureHeight = limbsTransform.LocalPosition.Y;
        limbMat = ResourceManager.main.snowMat.Copy();
        // Read before UpdateScale, which multiplies rb.Mass and baseWeight alike and so keeps them
        // equal.
        baseWeight = rb.Mass;
        origColliderHeight = coll.Size.Y;
        runningFriction = coll.Friction;
        // The template's health becomes the ceiling: 100 gives a maxHealth of 100 and stamina to
        // match.
        maxHealth = stamina = health;
        oxygen = FullOxygen;

        FindLimbs();
        FindTails();
        DressInLimbMaterial();
        PrepareWeapon();
        UpdateWaterCols();
        AttachEffects();
        // Comes after PrepareWeapon, which links the weapon to this body and gives it stats. If
        // slot 0 is empty or absent, nothing changes here and those stats stay.
        ChangeWeapon(0);
        MoveArmsToShoulder();
        if (characterScale != 1) UpdateScale(characterScale, false);
        BodyAnimator.SetFloat("flipSpeed", flipSpeed);
        if (!isRobot) DrawDeathBehaviour();
        characterName = NameReader.RandomName(Chance.Happens(0.25f) ? "base" : speciesName);
    }

    /// <summary>
    /// A limb's place in the list is its role, so the hierarchy must keep the order of the
    /// constants, such as Pelvis = 8.
    /// </summary>
    void FindLimbs()
    {
        Owner.GetAllInChildren(limbs);
        for (int i = 0; i < limbs.Count; i++)
        {
            LimbScript limb = limbs[i];
            limb.index = i;
            limb.Owner.Layer = Layers.EntityStand;
            limb.Owner.Add<SurfaceType>().type = isRobot ? SType.Metal : SType.Body;
            if (limb.Get<Collider>() is { } collider) collider.Active = true;
        }
        headJoint = limbs[Head].hingeJoint;
        HideSprite(BodyAnimator.Owner);
    }

    static void HideSprite(SceneObject drawn)
    {
        if (drawn.Get<SpriteRenderer>() is { } sprite) sprite.Active = false;
    }

    /// <summary>Wagging pushes the first two segments of each tail and the fourth, if one follows the third.</summary>
    void FindTails()
    {
        foreach (Transform tail in tails)
        {
            // The root itself is not added: the loop condition steps to its first child before the
            // body runs, so that child is level 1.
            Transform? segment = tail;
            // Follows first children only. A root with three segments below it adds levels 1 and
            // 2, skips 3 and ends.
            for (int level = 1; (segment = segment.ChildCount > 0 ? segment.Child(0) : null) != null; level++)
                if (level is 1 or 2 or 4 && segment.Owner.Get<RigidBody>() is { } body) tailBases.Add(body);
        }
    }

    /// <summary>Limbs, head and tails share one material, which snow and fire change for this body alone.</summary>
    void DressInLimbMaterial()
    {
        List<SpriteRenderer> sprites = [];
        foreach (LimbScript limb in limbs)
            if (limb.Get<SpriteRenderer>() is { } sprite) sprites.Add(sprite);
        // Inactive sprites are dressed as well, so one that is shown later already has the
        // material.
        limbs[Head].Owner.GetAllInChildren(sprites, includeInactive: true);
        foreach (Transform tail in tails) tail.Owner.GetAllInChildren(sprites, includeInactive: true);
        foreach (SpriteRenderer sprite in sprites)
        {
            // Eyes and lures shine in the dark.
            if (sprite.Material?.Look is Look.Unlit or Look.Pale) continue;
            sprite.Material = limbMat;
            // furSprites and origFurColors are parallel, one colour for each sprite at the same
            // index. The Contains test keeps a sprite that was collected twice from getting a
            // second entry. A Santa hat takes the material but does not count as fur.
            if (!furDarkenInWater || furSprites.Contains(sprite) || sprite.Owner.GetInParents<SantaHatScript>() != null) continue;
            furSprites.Add(sprite);
            origFurColors.Add(sprite.Color);
        }
    }

    void PrepareWeapon()
    {
        weapon.body = this;
        // Stats set by the template are kept; only a weapon without any falls back to bare hands.
        weapon.stats ??= GameManager.main.unarmedWep;
        weapon.ignoredCols.Add(coll);
        // Relies on FindLimbs having run; with an empty list only the root's box would be ignored.
        foreach (LimbScript limb in limbs)
            if (limb.Get<Collider>() is { } collider) weapon.ignoredCols.Add(collider);
        HideSprite(gunAnimTransform.Owner);
        ammoHand = EngineCalls.NewObject.Call("AmmoHold", typeof(SpriteRenderer)).Get<SpriteRenderer>()!;
        ammoHand.Transform.SetParent(limbs[FarHand].Transform, keepWorld: false);
        ammoHand.Transform.LocalAngle = -90;
        ammoHand.SortingLayer = SortingLayer.Normal;
        ammoHand.Order = -55;
        ammoHand.Material = ResourceManager.main.baseSpriteMaterial;
    }

    void AttachEffects()
    {
        weapon.casing = Attach("Spawnables/CasingGen", weapon.Transform);
        // A body with 10 limbs or fewer drips from the head, since its place 8 need not be a
        // pelvis.
        dripEmmis = Attach("Spawnables/DripParticle", limbs[limbs.Count > 10 ? Pelvis : Head].Transform);
        dripEmmis.Rate = 0;
        breathSystem = Attach("Spawnables/BreathMist", headTransform);
        bubbles = Attach("Spawnables/Bubbles", headTransform);
        scrapeSource = Sound.AddLoop(Owner, Resources.Load<AudioClip>("Sounds/ScrapeSound"));
        scrapeSource.Play();
    }

    /// <summary>
    /// The template must exist and carry a ParticleSystem on its top object, as neither is checked
    /// here.
    /// </summary>
    static ParticleSystem Attach(string template, Transform parent) =>
        Resources.Load<Template>(template)!.Create(parent).Get<ParticleSystem>()!;

    /// <summary>The template holds the arms where they are drawn; they turn about the shoulder.</summary>
    void MoveArmsToShoulder()
    {
        // With the default offset (-0.04, -0.05) this gives (0.05, -0.045), and the arms move by
        // (-0.035, -0.045). A second run would move them again.
        armsOffset = new(0.05f, 0.9f * armsOffset.Y);
        Arms.LocalPosition += armsOffset - new Vector2(0.085f, 0);
    }

    /// <summary>
    /// Four independent draws, so a body may get several of these or none. WakeUp skips them for
    /// robots.
    /// </summary>
    void DrawDeathBehaviour()
    {
        deathBreathe = Chance.Happens(0.3f);
        deathRaiseHand = Chance.Happens(0.25f);
        deathTwitch = Chance.Happens(0.33f);
        deathVomit = Chance.Happens(0.2f);
    }

    /// <summary>Makes the body so many times as large and heavy.</summary>
    public void UpdateScale(float scale, bool awakeScale)
    {
        // Factors apply to the present values, so calls add up: two calls with 2 make the mass
        // four times as large.
        rb.Mass *= scale;
        baseWeight *= scale;
        coll.EdgeRadius *= scale;
        foreach (LimbScript limb in limbs) limb.rb.Mass *= scale;
        Transform.LocalScale *= scale;
        characterScale *= scale;
    }

    public void UpdateWaterCols()
    {
        // Rebuilt from nothing, so a repeated call picks up new water without listing old water
        // twice. LookForWater reads this list.
        waterCols.Clear();
        List<SceneObject> waters = [];
        Find.AllWithTag("Water", waters);
        foreach (SceneObject water in waters)
            if (water.Get<BoxCollider>() is { } volume) waterCols.Add(volume);
    }
}
