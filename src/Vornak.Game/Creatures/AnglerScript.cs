namespace Vornak.Creatures;

/// <summary>Eats of the fallen: whoever crouches beside one for a moment bites a part off and heals.</summary>
public sealed class AnglerScript : Component
{
    /// <summary>Seconds of crouching before a bite, and between the bite and its effect.</summary>
    const float Appetite = 0.25f, BiteTime = 0.25f;

    const float Reach = 1, ChewingTime = 0.3f;

    /// <summary>Health and stamina from each bite.</summary>
    const float Nourishment = 35;

    /// <summary>Severs whatever is bitten.</summary>
    internal const float BiteDamage = 1e12f;

    static readonly List<Collider> near = [];

    public float crouchingFor;
    public BodyScript body = null!;
    public FacialExpression facial = null!;
    public bool eating;

    /// <summary>Blood at the mouth, shown from the first bite on.</summary>
    public SpriteRenderer bloodSprite = null!;
    public Sprite? bloodEatSprite, bloodNormalSprite;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        facial = Get<FacialExpression>()!;
    }

    protected override void Frame()
    {
        if (!eating && IsCrouching) crouchingFor += Time.Delta;
        else crouchingFor = Math.Max(0, crouchingFor - Time.Delta);
        if (crouchingFor > Appetite)
        {
            crouchingFor = 0;
            if (FindFood() is { } food) StartRoutine(Eat(food));
        }
        bloodSprite.Sprite = facial.specialSpriteTime > 0 ? bloodEatSprite : bloodNormalSprite;
    }

    bool IsCrouching => body.IsConsc() && body.isCrouching;

    BodyScript? FindFood()
    {
        PhysicsWorld.OverlapCircle(Transform.Position, Reach, Layers.All, near);
        foreach (Collider collider in near)
            if (collider.Get<LimbScript>() is { body: { isRobot: false } fallen } && !fallen.IsConsc()) return fallen;
        return null;
    }

    public IEnumerator<Wait> Eat(BodyScript bod)
    {
        eating = true;
        facial.specialSpriteTime = ChewingTime;
        yield return Wait.Seconds(BiteTime);
        eating = false;
        if (bod == null || bod.isRobot || !IsCrouching) yield break;
        IReadOnlyList<DismemberManager> parts = CreatureHooks.EdibleParts.Call(bod);
        if (parts.Count > 0 && CreatureHooks.Bite.Call(parts[0], BiteDamage, body, bod)) Feed();
    }

    /// <summary>It has eaten a part of somebody.</summary>
    internal void Feed()
    {
        body.health = Math.Clamp(body.health + Nourishment, 0, body.maxHealth);
        body.stamina += Nourishment;
        bloodSprite.Owner.Active = true;
    }

    /// <summary>It is still there and not about to come off.</summary>
    internal static bool IsEdible(DismemberManager part) =>
        part != null && part.Active && part.currentDamage <= part.damageReq && !Array.Exists(part.dismemberLimbs, static limb => limb.dismembered);
}
