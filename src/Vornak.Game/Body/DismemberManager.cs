namespace Vornak.Body;

/// <summary>
/// A place where the body can be cut, on the limb that comes off. Damage gathers here and fades again; too much at once
/// tears the limb away. What flies and sounds then stands in the other part of this class.
/// </summary>
public sealed partial class DismemberManager : Component
{
    /// <summary>Health after a cut that nobody survives.</summary>
    const float Killed = -1000;

    public float currentDamage;
    /// <summary>Damage forgotten per second.</summary>
    public float damageFall;
    /// <summary>More than this cuts the limb off.</summary>
    public float damageReq;
    public LimbScript[] dismemberLimbs = [];
    public Joint[] dismemberJoint = [];
    /// <summary>Pictures of the stumps, each for the renderer of the same index.</summary>
    public Sprite[] dismemberSprites = [];
    public SpriteRenderer[] dismemberRender = [];
    public BodyScript body = null!;
    public bool lethal;
    public bool doDeHead;

    protected override void Frame()
    {
        DismemberCall call = new() { Manager = this };
        LimbHooks.DismemberFrame.Run(ref call, static (ref c) => c.Manager.Watch());
    }

    void Watch()
    {
        currentDamage = Math.Max(0, currentDamage - Time.Delta * damageFall);
        if (currentDamage > damageReq) Sever();
    }

    void Sever()
    {
        body.headTransform.Owner.Send("Dismembered");
        int type = Get<LimbScript>()!.limbType;
        if (type == LimbScript.Leg) LoseLeg();
        else if (type == LimbScript.Arm) LoseArm();
        CutOff();
        if (lethal) body.health = Killed;
        Spill();
        if (doDeHead) body.deHeaded = true;
        if (body.controlState == RagdollState.NoControl) body.EnterNoControl();
        else body.EnterHalfControl();
        Remove();
    }

    /// <summary>The body never stands again.</summary>
    void LoseLeg()
    {
        body.dyingStateTreshold = body.maxHealth + 1;
        body.noLegs = true;
    }

    /// <summary>The arm takes no part any more in how the body turns and aims.</summary>
    void LoseArm()
    {
        body.weapon.Dismember();
        body.DropWeapon();
        body.ChangeToUnarmed();
        LayAside();
    }

    void LayAside()
    {
        foreach (LimbScript limb in dismemberLimbs) limb.Transform.Parent = body.Transform.Parent;
    }

    /// <summary>The limb is off already, and the body of somebody else: here it only has to look so.</summary>
    public void ShowCut(bool withBlood)
    {
        if (Get<LimbScript>()!.limbType == LimbScript.Arm)
        {
            body.weapon.Dismember();
            LayAside();
        }
        ShowStumps();
        if (withBlood) Spill();
        Remove();
    }

    void CutOff()
    {
        foreach (LimbScript limb in dismemberLimbs)
        {
            // The arms of a body that lies already still hold on to their pose.
            body.Loosen(limb);
            limb.dismembered = true;
        }
        ShowStumps();
    }

    void ShowStumps()
    {
        foreach (Joint joint in dismemberJoint) joint.Remove();
        for (int i = 0; i < dismemberRender.Length; i++) dismemberRender[i].Sprite = dismemberSprites[i];
    }
}
