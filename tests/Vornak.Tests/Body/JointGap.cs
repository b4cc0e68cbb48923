using System.Numerics;
using Vornak.Body;

namespace Vornak.Tests.Body;

static class JointGap
{
    /// <summary>How far the two ends of a limb's joint are apart.</summary>
    public static float Of(LimbScript limb) => limb.hingeJoint is not { ConnectedBody: { } other } joint ? 0
        : Vector2.Distance(limb.Transform.PointToWorld(joint.Anchor), other.Transform.PointToWorld(joint.ConnectedAnchor));
}
