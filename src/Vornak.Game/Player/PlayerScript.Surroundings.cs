namespace Vornak.Player;

/// <summary>What stands around the body: buttons and vehicles that it can use, fences that it hangs over.</summary>
public sealed partial class PlayerScript
{
    const float ButtonReach = 1, ButtonKeyHeight = 0.85f, VehicleKeyHeight = 2;

    /// <summary>Seconds between two looks for vehicles, and for fences.</summary>
    const float VehicleInterval = 0.3f, FenceInterval = 2;

    /// <summary>All buttons of the level that can still be pressed. Another layer that removes one empties this.</summary>
    public List<ButtonScript>? buttons;
    public SpriteRenderer buttonOutline = null!, buttonKeyIcon = null!, vehicleKeyIcon = null!;
    public float vehicleCheckTime = VehicleInterval, fenceCheckTime;

    /// <summary>The vehicle that the key icon hangs over.</summary>
    public Transform? vehFollow;

    void SetUpSurroundings()
    {
        vehicleKeyIcon.Active = false;
        if (Settings.GetInt("keyPrompts") == 0) buttonKeyIcon.Owner.Active = vehicleKeyIcon.Owner.Active = false;
    }

    void OfferButton()
    {
        buttons ??= [.. Find.All<ButtonScript>()];
        ButtonScript? near = bodyScript.IsConsc() ? NearestButton() : null;
        buttonOutline.Active = buttonKeyIcon.Active = near != null;
        if (near == null) return;
        buttonOutline.Transform.SetPose(near.Transform.Position, near.Transform.Angle);
        buttonKeyIcon.Transform.Position = near.Transform.Position + new Vector2(0, ButtonKeyHeight);
        if (!Pressed("Use") || IsHeldStill) return;
        near.Activated();
        if (near.activateOnce) buttons.Remove(near);
    }

    ButtonScript? NearestButton()
    {
        ButtonScript? nearest = null;
        float least = ButtonReach * ButtonReach;
        foreach (ButtonScript button in buttons!)
        {
            float distance = Vector2.DistanceSquared(button.Transform.Position, bodyScript.Transform.Position);
            if (distance < least) (nearest, least) = (button, distance);
        }
        return nearest;
    }

    void OfferVehicle()
    {
        vehicleCheckTime -= Time.Delta;
        if (vehicleCheckTime < 0)
        {
            vehicleCheckTime = VehicleInterval;
            VehicleBase? vehicle = bodyScript.inVehicle ? null : BodyScript.FindVehicle(bodyScript.Transform.Position);
            vehicleKeyIcon.Active = vehicle?.CanTake(bodyScript) == true;
            if (vehicle != null) vehFollow = vehicle.mainPart.Transform;
        }
        if (vehFollow != null) vehicleKeyIcon.Transform.Position = vehFollow.Position + new Vector2(0, VehicleKeyHeight);
    }

    /// <summary>Whoever hangs over a fence or a rope cannot get up by itself.</summary>
    void GetOffFence()
    {
        BodyScript body = bodyScript;
        if (body.controlState != RagdollState.HalfControl) return;
        fenceCheckTime -= Time.Delta;
        if (fenceCheckTime >= 0) return;
        fenceCheckTime = FenceInterval;
        if (HangsOverFence(BodyScript.NearFoot) || HangsOverFence(BodyScript.FarFoot)) body.EnterFullControl();
    }

    bool HangsOverFence(int foot)
    {
        Vector2 head = bodyScript.limbs[BodyScript.Head].Transform.Position, way = bodyScript.limbs[foot].Transform.Position - head;
        return PhysicsWorld.Raycast(head, way, way.Length(), Layers.Mask(Layers.Ground), out RayHit hit) && hit.Object.Get<SoundOnJointBreak>() != null;
    }
}
