namespace Vornak.World;

/// <summary>Carries what lies on it. It moves in every step and is put back after it, so that only its riders get on.</summary>
public sealed class MovingBelt : Component, IFromLevel
{
    public Vector2 origPos;

    /// <summary>Units per second.</summary>
    public Vector2 speed;
    public RigidBody rb = null!;

    public void TakeFrom(LevelPart part) => speed = part.force;

    protected override void Started()
    {
        rb = Get<RigidBody>()!;
        origPos = Transform.LocalPosition;
    }

    protected override void Step()
    {
        rb.Velocity = speed;
        PutBack();
    }

    protected override void AfterFrame() => PutBack();

    void PutBack()
    {
        if (Transform.LocalPosition != origPos) Transform.LocalPosition = origPos;
    }
}
