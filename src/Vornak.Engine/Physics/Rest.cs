using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Contacts;
using nkast.Aether.Physics2D.Dynamics.Joints;
using NativeBodyType = nkast.Aether.Physics2D.Dynamics.BodyType;

namespace Vornak.Engine.Physics;

/// <summary>
/// Puts to sleep what lies still but trembles: a joint that rests at its limit keeps the solver from ever calling it at
/// rest. Things that touch or are joined sleep together or not at all (island sleeping).
/// </summary>
static class Rest
{
    /// <summary>Half a second, in steps: how long a thing must lie still, and how often that is looked at.</summary>
    const int Patience = 25;

    static readonly List<RigidBody> group = new(1024);
    static int stepsToLook = Patience, round;

    public static void Begin() => stepsToLook = Patience;

    public static void AfterStep(List<RigidBody> bodies)
    {
        if (--stepsToLook > 0) return;
        stepsToLook = Patience;
        round++;
        foreach (RigidBody body in bodies)
        {
            if (!body.Native.Awake || body.StillSteps < Patience || body.LookedAt == round || !IsGroupStill(body)) continue;
            foreach (RigidBody member in group) member.Sleep();
        }
    }

    static bool IsGroupStill(RigidBody first)
    {
        bool isStill = true;
        group.Clear();
        Join(first);
        for (int i = 0; i < group.Count; i++)
        {
            Body native = group[i].Native;
            isStill &= group[i].StillSteps >= Patience;
            for (JointEdge? edge = native.JointList; edge != null; edge = edge.Next) Join(edge.Other?.Tag as RigidBody);
            for (ContactEdge? edge = native.ContactList; edge != null; edge = edge.Next)
                if (edge.Contact.IsTouching && !ContactPairs.HasTrigger(edge.Contact)) Join(edge.Other.Tag as RigidBody);
        }
        return isStill;

        void Join(RigidBody? body)
        {
            if (body is null || body.LookedAt == round || !body.Native.Enabled || body.Native.BodyType == NativeBodyType.Static) return;
            body.LookedAt = round;
            group.Add(body);
        }
    }
}
