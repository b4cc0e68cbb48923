namespace Vornak.World;

/// <summary>Passes an activation on after a while. Another one meanwhile starts the count anew.</summary>
public sealed class DelayedTrigger : Component, IFromLevel
{
    /// <summary>Seconds.</summary>
    public float desiredDelay;
    public float curDelay;
    public int id, targetId;
    public bool counting;

    public void TakeFrom(LevelPart part) => (id, targetId, desiredDelay) = (part.id, part.activId, part.force.X);

    public void Activate(int idd)
    {
        if (idd != id) return;
        counting = true;
        curDelay = desiredDelay;
    }

    protected override void Frame()
    {
        if (!counting) return;
        curDelay -= Time.Delta;
        if (curDelay >= 0) return;
        counting = false;
        Activation.Send(targetId);
    }
}
