/*
 * Sets off explosions in a small physics world and checks what they do to bodies, walls, floors
 * and the attention of others. Some blasts come from a direct call through Explode, others from
 * grenades and rockets that burst by themselves. xUnit makes a new instance for each test, so the
 * constructor lays fresh ground every time. A test then places its bodies and walls, lets the
 * world run so that they settle, reads what it wants to compare, and only then causes the blast.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Tests.Body;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Weapons;

public class ExplosionTests
{
    readonly BodyWorld world = new();

    public ExplosionTests() => world.Ground();

    /// <summary>
    /// Health of 1000 is far above the 60 of a blast, so the body survives and its loss can be read
    /// as a plain difference.
    /// </summary>
    BodyScript Tough(float x, string team = "badguys")
    {
        BodyScript body = world.Body(x, team: team);
        body.health = body.maxHealth = body.stamina = 1000;
        return body;
    }

    /// <summary>
    /// A position is the middle of the box, so half the height puts the foot of the wall at y = 0.
    /// </summary>
    static SceneObject Wall(float x, float height = 4, float width = 0.5f)
    {
        SceneObject wall = new("Wall") { Layer = Layers.Ground, Transform = { Position = new(x, height / 2) } };
        wall.Add<BoxCollider>().Size = new(width, height);
        return wall;
    }

    /// <summary>
    /// The blast sits 1 above the ground and reaches 5, so bodies placed at 4 or nearer are within
    /// range. The thing is what explodes, or null for a blast out of nowhere.
    /// </summary>
    static void Explode(float x, int fires = 0, SceneObject? thing = null) =>
        ExplosionHandler.CreateExplosion(thing, new(x, 1), range: 5, force: 20, damage: 60, fires, sound: null);

    [Fact]
    public void Everybody_in_sight_is_thrown_and_hurt_once_and_a_wall_shelters()
    {
        BodyScript near = Tough(2), far = Tough(4), fireproof = Tough(3), sheltered = Tough(-3), lying = Tough(1);
        fireproof.fireImmune = true;
        Wall(-1);
        world.Run(0.5f);
        lying.shockTime = 3;
        // The second that follows lets the body fall, so the blast meets its separate limbs on the
        // floor.
        lying.EnterHalfControl();
        world.Run(1);
        // Read after the fall, so that only the blast counts. The order must match the list in the
        // assertion, because Zip pairs the two by position.
        float[] before = [.. new[] { near, far, fireproof, sheltered, lying }.Select(static b => b.health)];
        Explode(0);
        // The lying body loses 60 once and not once for each limb, the fireproof one a fifth of
        // that, 12, and the one behind the wall nothing.
        Assert.Equal([60f, 60f, 12f, 0f, 60f], before.Zip([near.health, far.health, fireproof.health, sheltered.health, lying.health], static (a, b) => MathF.Round(a - b)));
        Assert.Equal(RagdollState.FullControl, sheltered.controlState);
        bool IsTorn(BodyScript body) => body.GetAllInChildren<DismemberManager>().Any(static cut => cut.currentDamage > 10);
        Assert.Equal((true, false), (IsTorn(near), IsTorn(sheltered)));

        float pelvis = far.limbs[BodyScript.Pelvis].Transform.Position.X;
        world.Run(0.1f);
        // Way divided by time gives the mean speed over the first tenth of a second; a way of 1.5
        // would be a speed of 15.
        Assert.InRange((far.limbs[BodyScript.Pelvis].Transform.Position.X - pelvis) / 0.1f, 12, 21);
    }

    [Fact]
    public void What_explodes_shelters_nobody_and_throws_its_fires_to_all_sides()
    {
        BodyScript body = Tough(3);
        // The blast at (0, 1) lies in the middle of this box. Only because the box is handed over
        // as the exploding thing does it not shelter the body at 3.
        SceneObject barrel = Wall(0, height: 2, width: 1);
        // These walls catch the fires that fly sideways. Their inner faces are at -3.75 and 3.75,
        // which is why the fires are looked for beyond 3 on either side.
        foreach (float x in (float[])[-4, 4]) Wall(x, height: 9);
        world.Run(0.5f);
        float before = body.health;
        Explode(0, fires: 4, barrel);
        Assert.Equal(60, before - body.health, 0.1f);
        Vector2[] fires = [.. Find.All<ParticleSystem>().Where(static p => p.Owner.Name.StartsWith("FireParticle")).Select(static p => p.Transform.Position)];
        // The one that goes up meets nothing.
        Assert.Equal(3, fires.Length);
        Assert.Contains(fires, static place => place.X < -3);
        Assert.Contains(fires, static place => place.X > 3);
        Assert.Contains(fires, static place => place.Y < 0.1f);
        // Nobody has to wait for long.
        world.Run(14);
        Assert.Empty(Find.All<FireScript>());
    }

    /// <summary>Cracks fit on what has cracked, and flames stand on a platform.</summary>
    [Theory]
    [InlineData(6, 3, 1)]
    [InlineData(6, 0.5f, 0.4f)]
    [InlineData(0.6f, 0.5f, 0)]
    public void What_an_explosion_leaves_lies_on_the_floor_not_in_the_air(float width, float thickness, float crackSize)
    {
        // Subtracting half the thickness keeps the top of the platform at y = 5 in all three
        // cases, 1 below the blast.
        SceneObject platform = new("Platform") { Layer = Layers.Ground, Transform = { Position = new(40, 5 - thickness / 2) } };
        platform.Add<BoxCollider>().Size = new(width, thickness);
        world.Run(0.1f);
        ExplosionHandler.CreateExplosion(null, new(40, 6), range: 5, force: 20, damage: 60, fireAmount: 16, sound: null);
        Transform[] cracks = [.. Find.All<SpriteRenderer>().Select(static picture => picture.Transform).Where(static t => t.Owner.Name.StartsWith("FloorCrack"))];
        // A crackSize of 0 expects no crack at all, any other value exactly one of that scale. The
        // platform 0.5 thick gets 0.4 if it is wide, and none if it is only 0.6 wide.
        Assert.Equal(crackSize == 0 ? [] : [crackSize], cracks.Select(static crack => crack.LocalScale.X));
        // Only flames attached to the platform count; others may have flown past it.
        Vector2[] fires = [.. Find.All<FireScript>().Where(fire => fire.Transform.Parent == platform.Transform).Select(static fire => fire.Transform.Position)];
        Assert.NotEmpty(fires);
        // Flames keep 0.2 away from the edge. On the platform 0.6 wide that leaves 0.1 to either
        // side of the middle.
        Assert.All(fires, place => Assert.InRange(MathF.Abs(place.X - 40), 0, width / 2 - 0.2f));
        Assert.All(fires, static place => Assert.Equal(5, place.Y, 0.01f));
    }

    [Fact]
    public void Others_look_there_and_those_who_are_near_come()
    {
        BodyScript near = Tough(8, "goodguys"), far = Tough(30), deaf = Tough(60);
        world.Run(0.1f);
        // All three stand beyond the range of 5, so what changes in them comes from noticing the
        // blast and not from being hurt by it.
        Explode(0);
        (bool, float)[] brains = [.. new[] { near, far, deaf }.Select(static b => b.GetInParents<AIScript>()!).Select(static b => (b.alerted, b.customLookTime))];
        Assert.Equal((true, true, false), (brains[0].Item1, brains[1].Item1, brains[2].Item1));
        // The near one heads for x = 0, the place of the blast.
        Assert.Equal(0, near.GetInParents<AIScript>()!.targetX);
    }

    [Theory]
    // A wall of 2 between the thrower and the blast; the same throw without it hurts.
    [InlineData(2, false)]
    [InlineData(0.01f, true)]
    public void A_grenade_behind_a_wall_hurts_nobody_in_front_of_it(float wallHeight, bool isHurt)
    {
        BodyScript thrower = Tough(0);
        // A height of 0.01 stands for no wall, so both cases run through the same steps.
        Wall(2, wallHeight);
        world.Run(0.5f);
        float before = thrower.health;
        SceneObject grenade = Template.Named("Spawnables/Grenade").Create(new Vector2(3.5f, 2.5f), -80);
        grenade.Send("SetBody", thrower);
        // The grenade compares equal to null once it has burst, which must happen within 0.3
        // seconds.
        Assert.InRange(world.Until(() => grenade == null, 2), 0, 0.3f);
        Assert.Equal(isHurt, thrower.health < before);
    }

    [Theory]
    [InlineData(false, 0.2f, false)]
    [InlineData(false, 2.6f, true)]
    [InlineData(true, 0.2f, true)]
    public void A_fresh_grenade_bursts_only_on_the_ground(bool isWall, float distance, bool bursts)
    {
        // The wall is 0.5 wide, so its near face is 0.25 beyond the given distance.
        if (isWall) Wall(distance + 0.5f);
        else Tough(distance + 0.35f);
        world.Run(0.3f);
        SceneObject grenade = Template.Named("Spawnables/Grenade").Create(new Vector2(0, 1.2f));
        world.Run(0.2f);
        // A body at 0.2 does not set the fresh grenade off, while one at 2.6 does; a wall does so
        // even at 0.2. The grenade has 0.2 seconds for it.
        Assert.Equal(bursts, grenade == null);
    }

    [Fact]
    public void A_rocket_leaves_its_shooter_alone_and_stops_at_the_thinnest_wall_however_fast()
    {
        BodyScript shooter = Tough(0), victim = Tough(17), sheltered = Tough(24);
        Wall(20, width: 0.05f);
        world.Run(0.5f);
        float before = shooter.health;
        SceneObject rocket = Template.Named("Spawnables/Rocket").Create(shooter.Transform.Position + new Vector2(0, 1.2f));
        rocket.Send("SetBody", shooter);
        // At 600 a second the rocket covers 6 in a hundredth of a second, 120 times the thickness
        // of the wall, so looking only at where it stands in each frame would miss the wall.
        rocket.Get<RocketProjectile>()!.moveSpeed = 600;
        world.Run(0.1f);
        // The projectile component goes first and the object follows within the next half second,
        // so the two are checked in this order.
        Assert.Null(rocket.Get<RocketProjectile>());
        Assert.Equal((before, 1000f), (shooter.health, sheltered.health));
        Assert.True(victim.health < 950);
        world.Run(0.5f);
        Assert.True(rocket == null);
    }

    [Fact]
    public void A_rocket_that_leaves_the_level_is_gone_without_a_sound()
    {
        SceneObject rocket = Template.Named("Spawnables/Rocket").Create(new Vector2(0, 5), 90);
        Assert.InRange(world.Until(() => rocket == null, 20), 3, 10);
        // An explosion would show as a root object of that name.
        Assert.DoesNotContain(SceneList.Current.Roots, static o => o.Name.StartsWith("Explosion"));
    }
}
