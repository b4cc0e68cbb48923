namespace Vornak.Npc;

/// <summary>The brain of a character that no player drives. Sits on the parent of the body's object.</summary>
[StartOrder(52)]
public sealed partial class AIScript : Component
{
    public BodyScript? targetBody;
    public BodyScript body = null!;
    public WeaponScript weapon = null!;
    /// <summary>Has once become fully suspicious.</summary>
    public bool alerted;
    public float timeSinceLastSeen = 50;
    /// <summary>Where the target was then.</summary>
    public Vector2 lastSeen;
    /// <summary>Where it walks to.</summary>
    public float targetX;
    public bool startUnarmed, randomizeWeaponOnStart;
    /// <summary>How much of the layered music a fight with this one brings in.</summary>
    public float threatMusicAmount;
    public Transform? customLookTrans;
    public Vector2 customLookPos;
    /// <summary>Seconds left to look there.</summary>
    public float customLookTime;

    protected override void Started()
    {
        if (followPlayer) JoinPlayer();
    }

    public bool isFighting => targetBody != null && targetBody.isAlive && timeSinceLastSeen < 30;

    /// <summary>Looks at a point for a while, or at an object that moves.</summary>
    public void CustomLook(Vector2 pos, float lookTime, Transform? tr = null)
    {
        customLookTime = lookTime;
        customLookTrans = tr;
        customLookPos = pos;
    }
}
