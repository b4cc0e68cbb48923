namespace Vornak.Weapons;

/// <summary>
/// Finds weapons on the ground around a body and takes them up: the weapon flies into the hand while the body bends down
/// to it. The player does so with a key, others when they have none.
/// </summary>
public sealed class BodyWepPickup : Component
{
    const float Reach = 1.3f, PromptHeight = 0.8f;

    /// <summary>Part of the flight into the hand that is made in a second.</summary>
    const float FlightSpeed = 3;

    public BodyScript body = null!;
    /// <summary>Seconds until the next search.</summary>
    public float checkTime;
    /// <summary>Shown above the weapon that the key would take.</summary>
    public SpriteRenderer? pickupSprite;
    /// <summary>The weapon that would be taken.</summary>
    public DroppedWeapon? curDrop;
    /// <summary>Lies over that weapon; its pictures become the weapon's.</summary>
    public SceneObject? outlineObj;
    public bool pickingUp;
    /// <summary>0 to 1.</summary>
    public float pickupTime;
    public WeaponPreset? pickupWep;
    /// <summary>The picture that flies into the hand.</summary>
    public SceneObject? pickupClone;
    public Vector2 origPos;
    public float origRot;

    static readonly List<Collider> nearby = [];
    static readonly List<SpriteRenderer> outlines = [];

    public static float InCubic(float t) => t * t * t;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        if (pickupSprite == null) return;
        pickupSprite.Color = Color.White;
        if (Settings.GetInt("keyPrompts") == 0) pickupSprite.Owner.Active = false;
    }

    protected override void Frame()
    {
        Search();
        ShowCandidate();
        // Somebody else may have taken it in this very frame.
        if (!pickingUp && curDrop != null && curDrop.stats != null && WantsWeapon()) Begin(curDrop);
        if (pickingUp) Fly();
    }

    protected override void Removed() => pickupClone?.Remove();

    void Search()
    {
        checkTime -= Time.Delta;
        if (pickingUp || checkTime >= 0 || !body.onScreen) return;
        checkTime = 0.1f;
        curDrop = null;
        if (!body.IsConsc() || body.weapon.dismembered) return;
        bool mayTake = !body.isPlayer || WeaponHooks.MayPickUp.Call();
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.Mask(Layers.DropWeapon), nearby);
        foreach (Collider collider in nearby)
        {
            if (collider.Get<DroppedWeapon>() is not { stats: { } preset } weapon) continue;
            if (curDrop == null && mayTake && !body.weapons.Contains(preset)) curDrop = weapon;
            if (body.isPlayer) weapon.AmmoGet(body);
        }
    }

    void ShowCandidate()
    {
        bool isShown = curDrop != null && !body.weapon.dismembered;
        if (pickupSprite != null)
        {
            pickupSprite.Active = isShown;
            if (isShown) pickupSprite.Transform.SetPose(curDrop!.Transform.Position + new Vector2(0, PromptHeight), 0);
        }
        if (outlineObj == null) return;
        outlineObj.Active = isShown;
        if (!isShown) return;
        Transform lying = curDrop!.Transform;
        outlineObj.Transform.SetPose(lying.Position, lying.Angle);
        outlineObj.Transform.LocalScale = lying.LocalScale;
        outlines.Clear();
        outlineObj.GetAllInChildren(outlines);
        foreach (SpriteRenderer outline in outlines) outline.Sprite = curDrop.Get<SpriteRenderer>()!.Sprite;
    }

    bool WantsWeapon()
    {
        if (body.weapon.dismembered || !body.IsConsc()) return false;
        if (!body.isPlayer) return body.unarmed;
        return PlayerScript.player is { } player && !PlayerScript.IsHeldStill && QVInput.GetKeyDown(player.keys["PickUp"]) && !QVInput.GetKey(player.keys["Walk"]);
    }

    void Begin(DroppedWeapon weapon)
    {
        pickupWep = weapon.stats!;
        MakeClone(weapon);
        weapon.PickupWeapon(body);
        body.EmptySlot(pickupWep.slot);
        if (body.currentWeapon == pickupWep.slot) body.ChangeToUnarmed();
        pickingUp = body.customLook = true;
        if (body.isPlayer) Sound.Play(Resources.Load<AudioClip>("Sounds/wepPickup"), Vector2.Zero, twoDimensional: true);
    }

    void MakeClone(DroppedWeapon weapon)
    {
        SpriteRenderer lying = weapon.Get<SpriteRenderer>()!;
        pickupClone = EngineCalls.NewObject.Call("PickupWepClone", typeof(SpriteRenderer));
        (origPos, origRot) = (weapon.Transform.Position, weapon.Transform.Angle);
        pickupClone.Transform.SetPose(origPos, origRot);
        pickupClone.Transform.LocalScale = weapon.Transform.LocalScale;
        SpriteRenderer picture = pickupClone.Get<SpriteRenderer>()!;
        (picture.Sprite, picture.Material) = (lying.Sprite, lying.Material);
        (picture.SortingLayer, picture.Order) = (lying.SortingLayer, lying.Order);
    }

    void Fly()
    {
        pickupTime += FlightSpeed * Time.Delta;
        float way = InCubic(Maths.Clamp01(pickupTime));
        Vector2 place = Maths.Lerp(origPos, body.ammoHand.Transform.Position, way);
        pickupClone!.Transform.SetPose(place, Angles.Lerp(origRot, 0, way));
        if (body.Transform.Position.Y - origPos.Y > 0.15f) body.forcedCrouchTime = 0.5f;
        body.customLookPos = place;
        body.rb.AddForce(new(50 * (place.X - body.Transform.Position.X), 0));
        if (pickupTime >= 1) Take();
    }

    /// <summary>The weapon in flight does not arrive.</summary>
    internal void EndFlight()
    {
        if (!pickingUp) return;
        pickupTime = 0;
        pickingUp = body.customLook = false;
        pickupClone!.Remove();
        pickupClone = null;
        body.forcedCrouchTime = 0;
    }

    void Take()
    {
        EndFlight();
        int slot = pickupWep!.slot;
        body.weapons[slot] = pickupWep;
        body.ChangeWeapon(slot);
        if (!body.IsConsc()) body.DropWeaponSingle();
        // Its rounds went into the reserve as the player came near.
        else if (body.isPlayer && PlayerScript.player is { autoReload: true } && body.weapon.ammo < 1) body.weapon.ReloadWeapon();
    }
}
