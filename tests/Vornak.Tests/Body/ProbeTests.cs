/*
 * Knocks down fifty bodies at random and prints how far their joints are pulled apart. The bodies
 * first stand for half a second, then get a random velocity, a shock and a blow to one limb, and
 * are watched for 200 frames. The result is the printed text; there are no assertions.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
namespace Vornak.Tests.Body;

public class ProbeTests
{
    /// <summary>
    /// The distance in the world between the two anchors that the joint should hold together; 0 for
    /// a limb without a joint or without a connected body.
    /// </summary>
    static float Stretch(LimbScript limb) => limb.hingeJoint is not { ConnectedBody: { } other } joint ? 0
        : Vector2.Distance(limb.Transform.PointToWorld(joint.Anchor), other.Transform.PointToWorld(joint.ConnectedAnchor));
    [Fact]
    public void Probe()
    {
        BodyWorld world = new();
        world.Ground(width: 4000);
        List<BodyScript> bodies = [];
        // The bodies stand 6 apart, from x = 0 to 294, well within the ground.
        for (int i = 0; i < 50; i++) { var b = world.Body(i * 6, 0.5f); if (Chance.Happens(0.5f)) b.SwitchDir(true); bodies.Add(b); }
        world.Run(0.5f);
        foreach (var l in bodies[0].limbs) Console.WriteLine($"standing {l.index} {Stretch(l):F4}");
        foreach (BodyScript body in bodies)
        {
            body.rb.Velocity = body.lastMoveDir = Angles.Turn(new(Chance.Range(0f, 9), 0), Chance.Range(0f, 180));
            body.shockTime = 0.5f;
            body.EnterHalfControl();
            RigidBody hit = body.limbs[Chance.Range(8, 14)].rb;
            // An impulse of 8 times the mass changes the limb's speed by 8, whatever it weighs.
            Console.Write($"{bodies.IndexOf(body)}:{hit.Get<LimbScript>()!.index} "); hit.AddImpulse(Angles.Turn(new(8 * hit.Mass, 0), Chance.Range(0f, 360)));
        }
        foreach (int i in new[] { 2, 24, 46, 5 }) Console.WriteLine($"body{i} {string.Join(" ", bodies[i].limbs.Skip(8).Select(l => $"{l.index}:{Stretch(l):F3} {Angles.Wrap180(l.Transform.Angle):F0} v{l.rb.Velocity.Length():F1}"))}");
        for (int f = 0; f < 200; f++)
        {
            world.Frame();
            // Follows body 24 closely through the first frames; the 144 taken off is where it was
            // placed, 24 * 6.
            if (f < 8) foreach (int i in new[] { 24 }) Console.WriteLine($"T{f} v{bodies[i].rb.Velocity} lastMove {bodies[i].lastMoveDir} root {bodies[i].Transform.Position} " + string.Join(" ", bodies[i].limbs.Where(l => l.rb.Simulated).Select(l => $"{l.index}:{l.Transform.Position.X - 144:F2},{l.Transform.Position.Y:F2} v{l.rb.Velocity.X:F1},{l.rb.Velocity.Y:F1}")));
            foreach (var b in bodies) foreach (var l in b.limbs) if (b.controlState == RagdollState.HalfControl && l.rb.Simulated && Stretch(l) > 0.1f) Console.WriteLine($"f{f} body{bodies.IndexOf(b)} right{b.isRight} limb{l.index} {Stretch(l):F3} shock{b.shockTime:F2} pos {b.Transform.Position}");
        }
    }
}
