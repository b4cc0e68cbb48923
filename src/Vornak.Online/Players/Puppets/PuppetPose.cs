namespace Vornak.Online;

/// <summary>
/// Where the parts of a puppet are. Each moves from where it is shown to where the newest snapshot has it, and waits there.
/// </summary>
sealed class PuppetPose
{
    sealed class Target
    {
        public Vector2 From, To;
        public float FromAngle, ToAngle;

        /// <summary>In the space of what the part hangs on, not on what carries the puppet.</summary>
        public bool IsLocal;

        public Vector2 PositionAt(float share) => Vector2.Lerp(From, To, share);
        public float AngleAt(float share) => Angles.Lerp(FromAngle, ToAngle, share);
    }

    readonly Dictionary<Transform, Target> targets = [];
    readonly NetworkAvatarTransformOrder order = new();
    readonly SnapshotPace pace = new();

    double startedAt;
    float duration = SnapshotPace.ShortestWindow;
    bool isAtOnce = true, isReached;

    /// <summary>Share of the way to the newest snapshot that is done.</summary>
    float Share => Maths.Clamp01((float)(Time.UnscaledNow - startedAt) / duration);

    /// <summary>A newer snapshot follows; whatever it does not tell stays.</summary>
    /// <param name="atOnce">The parts are put there instead of moving, as with the first one.</param>
    public void Begin(int sequence, bool atOnce = false)
    {
        float share = Share;
        foreach (Target target in targets.Values) (target.From, target.FromAngle) = (target.PositionAt(share), target.AngleAt(share));
        duration = pace.Window(sequence, Time.UnscaledNow, (1 - share) * duration);
        (startedAt, isReached, isAtOnce) = (Time.UnscaledNow, false, atOnce);
    }

    /// <summary>What is no number leaves the part where it is.</summary>
    public void Set(Transform part, Vector2 position, float angle, bool local = false)
    {
        if (!Maths.IsFinite(position) || !float.IsFinite(angle)) return;
        bool isNew = !targets.TryGetValue(part, out Target? target);
        if (isNew) targets[part] = target = new();
        (target!.To, target.ToAngle, target.IsLocal) = (position, angle, local);
        if (isNew || isAtOnce) (target.From, target.FromAngle) = (position, angle);
    }

    /// <summary>Something else takes the place of a part.</summary>
    public void Forget(Transform part) => targets.Remove(part);

    /// <summary>Something else carries the puppet from now on: it goes on from where it is shown.</summary>
    public void GoOn(Footing footing, Vector2 offset)
    {
        foreach ((Transform part, Target target) in targets)
        {
            if (target.IsLocal || part.IsRemoved) continue;
            target.From = target.To = footing.ToLocal(part.Position - offset);
            target.FromAngle = target.ToAngle = part.Angle - footing.Rotation;
        }
    }

    /// <summary>Once a frame, when all else has been moved.</summary>
    /// <param name="footing">What carries the puppet. Places are those on it.</param>
    /// <param name="offset">Of the whole puppet, in the world.</param>
    public void Show(Footing footing = default, Vector2 offset = default)
    {
        if (isReached && footing == default && offset == default) return;
        float share = Share;
        foreach (Transform part in order.Update(targets))
        {
            if (part.IsRemoved) continue;
            Target target = targets[part];
            if (target.IsLocal) part.SetLocalPose(target.PositionAt(share), target.AngleAt(share));
            else part.SetPose(footing.ToWorld(target.PositionAt(share)) + offset, target.AngleAt(share) + footing.Rotation);
        }
        isReached = share == 1;
    }
}
