namespace Vornak.Body;

/// <summary>A place where the body can be cut. Damage gathers here and fades again.</summary>
public sealed class DismemberManager : Component
{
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
}
