namespace Vornak.World;

/// <summary>Switches something on again and again. Its own number stops it and lets it go on.</summary>
public sealed class TimedTrigger : Component, IFromLevel
{
    /// <summary>Seconds; with 0 it acts in every frame.</summary>
    public float cycleTime;
    public float curCycleTime;
    public int targetId, id;
    public bool active = true;

    /// <summary>Seconds to the first time.</summary>
    public float offset;

    public void TakeFrom(LevelPart part) => (id, targetId, cycleTime) = (part.id, part.activId, part.force.X);

    protected override void Started() => curCycleTime = offset;

    protected override void Frame()
    {
        if (!active) return;
        curCycleTime -= Time.Delta;
        if (curCycleTime > 0) return;
        curCycleTime = cycleTime;
        Activation.Send(targetId);
    }

    public void Activate(int idd)
    {
        if (idd == id) active = !active;
    }
}
