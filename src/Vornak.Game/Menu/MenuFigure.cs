namespace Vornak.Menu;

/// <summary>
/// A character that is only there to be looked at: the limbs of its species without a body, moved by the same clips. It
/// breathes at a moment of its own and blinks now and then.
/// </summary>
public sealed class MenuFigure : Component
{
    /// <summary>Where the arms' clips lie on the chest.</summary>
    static readonly Vector2 armsOnChest = new(-0.05f, 0.155f);

    /// <summary>Seconds between two blinks, and of one.</summary>
    const float LeastPause = 3, MostPause = 7, Blink = 0.12f;

    const float TailSway = 2.5f;

    public Template species = null!;

    /// <summary>Of body and arms; without a name the figure stands.</summary>
    public string clip = "";
    public Sprite? gun, face;

    /// <summary>On everything that does not shine by itself.</summary>
    public Color shade = Color.White;

    /// <summary>Before all that belongs to figures of a lower one.</summary>
    public int place;

    /// <summary>Degrees from link to link, in place of those of a standing body.</summary>
    public float[] tailAngles = [];

    /// <summary>What moves it.</summary>
    internal Animator Body { get; private set; } = null!;
    internal Animator Arms { get; private set; } = null!;
    internal SpriteRenderer Gun { get; private set; } = null!;

    readonly Dictionary<Transform, Transform> parts = [];
    readonly List<(Transform Limb, Transform Bone)> limbs = [];
    readonly List<(Transform Link, float Angle)> tail = [];
    Transform arms = null!, chest = null!;
    SpriteRenderer head = null!;
    Sprite? open, shut;
    float toBlink = Chance.Range(LeastPause, MostPause);

    protected override void Created()
    {
        BodyScript body = species.GetInChildren<BodyScript>()!;
        CopyLooks(body.Transform, Transform);
        foreach (LimbScript limb in body.GetAllInChildren<LimbScript>(includeInactive: true)) limbs.Add((parts[limb.Transform], parts[limb.transformToFollow]));
        limbs.Add((parts[body.gunTransform], parts[body.gunAnimTransform]));
        Gun = parts[body.gunTransform].Owner.Get<SpriteRenderer>()!;
        Gun.Sprite = gun;
        arms = parts[body.Arms];
        chest = arms.Parent!;
        if (body.tails.Length > 0) HangTail(body.tails[0], body.mainTorso.Transform);
        FacialExpression expressions = body.Get<FacialExpression>()!;
        head = parts[expressions.head.Transform].Owner.Get<SpriteRenderer>()!;
        (open, shut) = (face ?? expressions.normalFace, expressions.deadFace);
        (Body, Arms) = (parts[body.BodyAnimator.Transform].Owner.Get<Animator>()!, parts[body.ArmsAnimator.Transform].Owner.Get<Animator>()!);
        foreach (Animator animator in (Animator[])[Body, Arms])
        {
            animator.SetBool("grounded", true);
            animator.Play(clip);
            animator.Speed = Chance.Range(0.85f, 1.15f);
        }
    }

    /// <summary>What can be seen of an object and all below it, and the bones.</summary>
    Transform CopyLooks(Transform original, Transform parent)
    {
        Transform copy = parts[original] = EngineCalls.NewObject.Call(original.Owner.Name).Transform;
        copy.SetParent(parent, keepWorld: false);
        if (parent != Transform) copy.SetLocalPose(original.LocalPosition, original.LocalAngle);
        copy.LocalScale = original.LocalScale;
        copy.Owner.Active = original.Owner.Active;
        if (original.Owner.Get<Animator>() is { } animator) copy.Owner.Add<Animator>().States = animator.States;
        if (original.Owner.Get<SpriteRenderer>() is { Active: true } seen) CopyPicture(seen, copy.Owner.Add<SpriteRenderer>());
        for (int i = 0; i < original.ChildCount; i++) CopyLooks(original.Child(i), copy);
        return copy;
    }

    void CopyPicture(SpriteRenderer original, SpriteRenderer copy)
    {
        (copy.Sprite, copy.FlipX, copy.Material, copy.SortingLayer) = (original.Sprite, original.FlipX, original.Material, original.SortingLayer);
        copy.Order = original.Order + place;
        copy.Color = original.Material is { Look: Look.Unlit or Look.Pale or Look.Added } ? original.Color : original.Color * shade;
    }

    void HangTail(Transform original, Transform pelvis)
    {
        Transform root = CopyLooks(original, parts[pelvis]);
        root.LocalPosition = original.LocalPosition - pelvis.LocalPosition - pelvis.Parent!.LocalPosition;
        for (Transform link = root; link.ChildCount > 0; link = link.Child(0))
            tail.Add((link.Child(0), tail.Count < tailAngles.Length ? tailAngles[tail.Count] : link.Child(0).LocalAngle));
    }

    protected override void AfterFrame()
    {
        foreach ((Transform limb, Transform bone) in limbs) limb.SetLocalPose(bone.LocalPosition, bone.LocalAngle);
        // The arms hang on the chest but don't lean with it.
        arms.SetLocalPose(armsOnChest, -chest.LocalAngle);
        for (int i = 0; i < tail.Count; i++) tail[i].Link.LocalAngle = tail[i].Angle + TailSway * MathF.Sin((float)Time.Now * 0.9f + place - i * 0.7f);
        toBlink -= Time.Delta;
        if (toBlink < -Blink) toBlink = Chance.Range(LeastPause, MostPause);
        head.Sprite = toBlink < 0 ? shut : open;
    }
}
