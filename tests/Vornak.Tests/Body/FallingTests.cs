using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Body;

public class FallingTests
{
    readonly BodyWorld world = new();

    /// <summary>Fifty bodies, thrown down at random with one limb hit, all in one world.</summary>
    List<BodyScript> ThrowFifty(float slope)
    {
        List<BodyScript> bodies = [];
        for (int i = 0; i < 50; i++)
        {
            BodyScript body = world.Body(x: i * 6, feet: 0.5f + i * 6 * MathF.Tan(slope * Angles.ToRadians));
            if (Chance.Happens(0.5f)) body.SwitchDir(true);
            bodies.Add(body);
        }
        world.Run(0.5f);
        foreach (BodyScript body in bodies)
        {
            Vector2 throwing = Angles.Turn(new(Chance.Range(0f, 9), 0), Chance.Range(0f, 180));
            body.rb.Velocity = body.lastMoveDir = throwing;
            body.shockTime = 0.5f;
            body.EnterHalfControl();
            body.limbs[Chance.Range(8, 14)].rb.AddImpulse(Angles.Turn(new(4, 0), Chance.Range(0f, 360)));
        }
        return bodies;
    }

    [Theory]
    [InlineData(0)]
    [InlineData(20)]
    [InlineData(-20)]
    public void Whoever_falls_gets_up(float slope)
    {
        world.Ground(angle: slope, width: 4000);
        List<BodyScript> bodies = ThrowFifty(slope);
        HashSet<BodyScript> standing = [];
        world.Run(6, () => standing.UnionWith(bodies.Where(static b => b.controlState == RagdollState.FullControl)));
        Assert.Equal(50, standing.Count);
    }
}
