/*
 * Fires the weapons at bodies, walls and things in a small physics world and checks damage, push,
 * recoil, sound and traces. Shooter gives a standing body a full weapon, Target places a body with
 * 1000 health, and Lost reads how much of it is gone. Aim turns the arm while the world runs, and
 * must be followed by Shoot before the aim can drift. A hit is worked out within Shoot itself, so
 * damage can be read at once, while movement needs the world to run on. Tests that compare shots
 * build a new world for each and seed Chance alike.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Tests.Body;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Weapons;

public class ShotTests
{
    /// <summary>
    /// Not readonly, because tests that compare shots put a new world here; each new one needs its
    /// ground laid again.
    /// </summary>
    BodyWorld world = new();

    public ShotTests() => world.Ground();

    /// <summary>A body that points a loaded weapon straight ahead.</summary>
    BodyScript Shooter(string weapon, bool facesRight = true, string team = "goodguys")
    {
        BodyScript shooter = world.StandingBody(team: team);
        if (!facesRight) shooter.SwitchDir(false);
        WeaponPreset preset = Resources.Load<WeaponPreset>(weapon)!;
        (shooter.weapons[preset.slot], shooter.weaponAmmos[preset.slot]) = (preset, preset.magSize);
        // Takes the rounds from the slot, so the slot has to be filled first.
        shooter.ChangeWeapon(preset.slot);
        world.Run(1);
        return shooter;
    }

    BodyScript Target(float x, string team = "badguys")
    {
        BodyScript target = world.Body(x, team: team);
        target.health = target.maxHealth = target.stamina = 1000;
        return target;
    }

    /// <summary>
    /// Holds only for bodies from Target, which start at 1000; others have to be judged by their
    /// health.
    /// </summary>
    static float Lost(BodyScript target) => 1000 - target.health;

    [Fact]
    public void A_shot_wounds_and_pushes_away_from_the_shooter()
    {
        BodyScript shooter = Shooter("Garand");
        BodyScript target = Target(5);
        world.Run(0.5f);
        shooter.Shoot();

        Assert.InRange(Lost(target), 18, 50);
        Assert.Equal(7, shooter.weapon.ammo);
        // The slot keeps its own count, which must follow the weapon's from 8 down to 7.
        Assert.Equal(7, shooter.weaponAmmos[1]);
        Assert.Contains(target.GetAllInChildren<SpriteRenderer>(), static s => s.Owner.Name == "gunshotwound");
        float recoil = 0, push = 0;
        // Keeps the highest speed of any frame, since a single reading would depend on the moment
        // at which it is taken. Recoil is negated because a shooter who faces right is pushed to
        // the left.
        world.Run(0.1f, () =>
        {
            recoil = Math.Max(recoil, -shooter.rb.Velocity.X);
            push = Math.Max(push, target.rb.Velocity.X);
        });
        Assert.InRange(push, 0.2f, 3);
        Assert.InRange(recoil, 0.05f, 1);
    }

    [Theory]
    [InlineData("Garand")]
    [InlineData("Shotgun")]
    [InlineData("SniperRifle")]
    public void Shots_to_the_left_and_to_the_right_do_the_same(string weapon)
    {
        (float Damage, float Way, float Recoil) ShootTo(int side)
        {
            // The hurt heave by the clock.
            Time.Now = 0;
            world = new();
            world.Ground();
            BodyScript shooter = Shooter(weapon, side > 0);
            BodyScript target = Target(5 * side);
            // A new body faces right, so only the one on the right has to turn. In both runs the
            // target then faces the shooter and the scenes mirror each other.
            if (side > 0) target.SwitchDir(false);
            world.Run(0.5f);
            // Seeded right before the shot, after the world has settled, so that both sides draw
            // the same numbers for it.
            Chance.Seed(7);
            float stood = target.Transform.Position.X, before = shooter.Transform.Position.X;
            shooter.Shoot();
            world.Run(0.2f);
            // Multiplying by the side makes the ways comparable: a target pushed from -5 to -5.1
            // gives -0.1 * -1 = 0.1, the same as one pushed from 5 to 5.1.
            return (Lost(target), (target.Transform.Position.X - stood) * side, (before - shooter.Transform.Position.X) * side);
        }
        (float Damage, float Way, float Recoil) right = ShootTo(1), left = ShootTo(-1);
        Assert.Equal(right.Damage, left.Damage);
        Assert.Equal(right.Way, left.Way, 0.001f);
        Assert.Equal(right.Recoil, left.Recoil, 0.001f);
    }

    /// <summary>
    /// The place is asked for again in each frame, because limbs move while the arm swings towards
    /// them. The second that passes also lets earlier recoil fade.
    /// </summary>
    void Aim(BodyScript shooter, Func<Vector2> at) => world.Run(1, () => shooter.armRotation = Angles.Of(at() - shooter.Arms.Position));

    [Theory]
    [InlineData(BodyScript.Head, 2, 11)]
    [InlineData(BodyScript.Chest, 1, 11)]
    [InlineData(BodyScript.NearShin, 1, 5.5f)]
    public void A_head_is_hurt_twice_a_hit_leg_jumps_half_as_high_and_enough_hits_sever(int limb, float damage, float jump)
    {
        BodyScript shooter = Shooter("Pistol");
        BodyScript target = Target(3);
        LimbScript aimedAt = target.limbs[limb];
        Aim(shooter, () => aimedAt.Transform.Position);
        shooter.Shoot();
        // Dividing by the factor brings all limbs to one range: a head that costs 30 to 42 counts
        // as 15 to 21.
        Assert.InRange(Lost(target) / damage, 15, 21);
        // The damage that severs is not doubled for the head, so it is compared without the
        // factor.
        Assert.InRange(target.GetAllInChildren<DismemberManager>().Max(static cut => cut.currentDamage), 15, 21);
        world.Run(0.3f);
        target.Jump();
        Assert.Equal(jump, target.rb.Velocity.Y, 0.8f);
    }

    [Theory]
    [InlineData("Pistol")]
    [InlineData("Garand")]
    public void From_the_front_every_fifth_shot_meets_an_arm(string held)
    {
        BodyScript shooter = Shooter("Pistol");
        BodyScript target = Target(6);
        target.SwitchDir(false);
        target.Arm(Resources.Load<WeaponPreset>(held)!);
        int arms = 0;
        // Counts the shots for which the limb chosen as closest turns out to be an arm.
        BodyHooks.ClosestLimb.Attach(0, end: (ref c, _, ref _) => arms += c.Limb.limbType == LimbScript.Arm ? 1 : 0);
        for (int shot = 0; shot < 200; shot++)
        {
            (shooter.currentRecoil, shooter.weapon.ammo) = (0, 12);
            (target.currentRecoil, target.temporarySlowdown, target.health, target.stamina) = (0, 0, 1000, 1000);
            // Health, recoil and the damage to the joints are put back before each shot, so that
            // the last one meets the same whole body as the first.
            foreach (DismemberManager joint in target.GetAllInChildren<DismemberManager>()) joint.currentDamage = 0;
            // The shots sweep the body evenly from bottom to top: shot 0 aims 0.85 below the
            // middle, shot 100 at the middle and shot 199 about 0.84 above it.
            Vector2 aimedAt = target.Transform.Position + new Vector2(0, -0.85f + 1.7f * shot / 200);
            world.Run(0.4f, () => shooter.armRotation = Angles.Of(aimedAt - shooter.Arms.Position));
            shooter.Shoot();
        }
        // The hook is static and would go on counting in other tests.
        BodyHooks.ClosestLimb.Detach(0);
        // Half the count of 200 shots is the percentage, so 40 arms make 20, every fifth shot.
        Assert.InRange(arms / 2, 15, 25);
    }

    [Fact]
    public void A_hit_in_the_arm_throws_off_the_aim_and_crouching_steadies_it()
    {
        BodyScript shooter = Shooter("Pistol");
        BodyScript target = Target(3);
        Aim(shooter, () => target.limbs[BodyScript.NearUpperArm].Transform.Position);
        shooter.Shoot();
        Assert.NotEqual(0, target.currentRecoil);

        // Read right after the shot; the two seconds that follow let the recoil die away, so that
        // the next shot does not add to it.
        float standing = shooter.currentRecoil;
        world.Run(2);
        shooter.isCrouching = true;
        shooter.Shoot();
        Assert.Equal(0.7f * standing, shooter.currentRecoil, 0.02f);
    }

    [Fact]
    public void Shots_lose_force_on_a_long_way()
    {
        float LostAt(float distance)
        {
            world = new();
            world.Ground();
            BodyScript shooter = Shooter("Pistol"), target = Target(distance);
            Aim(shooter, () => target.limbs[BodyScript.Chest].Transform.Position);
            // The same seed for both distances leaves the way as the only difference between the
            // two shots.
            Chance.Seed(1);
            shooter.Shoot();
            return Lost(target);
        }
        // The shots differ by 17 in distance and lose 0.2 for each unit, so about 3.4 of damage.
        Assert.Equal(17 * 0.2f, LostAt(3) - LostAt(20), 0.2f);
    }

    [Theory]
    [InlineData("Building/Lamp")]
    [InlineData("Building/Glass")]
    [InlineData("Building/SmallCrate")]
    public void Shots_break_lamps_glass_and_wood(string thing)
    {
        BodyScript shooter = Shooter("AssaultRifle");
        SceneObject hit = Template.Named(thing).Create(new Vector2(4, thing == "Building/Lamp" ? 3 : 0.5f));
        // Kept apart from the object, because Aim still needs the place after the thing has
        // broken.
        Vector2 place = hit.Transform.Position;
        Aim(shooter, () => place);
        // Ends as soon as the thing is gone and allows 6 shots at most. The arm is aimed anew
        // after each, as recoil lifts it.
        for (int shot = 0; shot < 6 && hit != null; shot++)
        {
            shooter.Shoot();
            Aim(shooter, () => place);
        }
        Assert.True(hit == null);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Blood_stains_the_wall_behind_whoever_is_hit(bool hasWall)
    {
        // The background has to be entered in this static list to count as a wall that can take
        // stains.
        if (hasWall) GameManager.wallColls.Add(Template.Named("Building/WhiteTileBackground").Create(new Vector2(5, 1)).Get<BoxCollider>()!);
        BodyScript shooter = Shooter("Garand");
        Target(5);
        world.Run(0.5f);
        shooter.Shoot();
        Assert.Equal(hasWall, Find.All<SpriteRenderer>().Any(static stain => stain.Owner.Name == "BloodOnWall"));
    }

    [Fact]
    public void A_barrel_that_was_shot_burns_before_it_bursts()
    {
        BodyScript shooter = Shooter("Pistol");
        SceneObject barrel = Template.Named("Building/ExplodingBarrel").Create(new Vector2(9, 0.5f));
        Aim(shooter, static () => new(9, 0.5f));
        shooter.Shoot();
        world.Run(0.1f);
        // The barrel outlives the hit and carries a fire among its children before it bursts.
        Assert.True(barrel != null && barrel.GetInChildren<FireScript>() != null);
        Assert.InRange(world.Until(() => barrel == null, 20), 0.2f, 15);
    }

    [Theory]
    [InlineData("WhiteTile", "hitConcrete", "ricochet")]
    [InlineData("MetalTile", "hitMetal")]
    [InlineData("WoodTile", "hitWood")]
    [InlineData("SnowTile", "stepSnow")]
    public void What_is_hit_answers_with_its_own_sound(string tile, params string[] sounds)
    {
        BodyScript shooter = Shooter("Pistol");
        Template.Named("Building/" + tile).Create(new Vector2(5, 1));
        world.Run(0.1f);
        shooter.Shoot();
        // Just one source may play a clip whose name starts with one of the given sounds. Concrete
        // has two, and either will do.
        Assert.Single(Find.All<AudioSource>(), source => Array.Exists(sounds, source.Clip!.Name.StartsWith));
    }

    [Fact]
    public void A_laser_ends_where_the_shot_will_hit()
    {
        BodyScript shooter = Shooter("LaserPistol");
        Target(5);
        world.Run(0.5f);
        LineRenderer laser = shooter.wepLaserLine!;
        // The points of the line are local to it, so the end is turned into a world position
        // before it is compared with the target at 5.
        Assert.InRange(laser.Transform.PointToWorld(laser.Points[1]).X, 4.5f, 5.2f);
        shooter.ChangeToUnarmed();
        // The line is gone only after a further frame.
        world.Frame();
        Assert.True(laser == null);
    }

    [Fact]
    public void Who_stands_closer_than_the_barrel_is_long_is_hit_too()
    {
        BodyScript shooter = Shooter("SniperRifle");
        // At 0.6 the target stands nearer than the muzzle reaches, yet it must lose as much as one
        // hit from further off.
        BodyScript target = Target(0.6f);
        world.Run(0.1f);
        shooter.Shoot();
        Assert.InRange(Lost(target), 60, 160);
    }

    [Fact]
    public void Who_comes_into_the_level_in_the_line_of_fire_is_hit_in_the_same_frame()
    {
        BodyScript shooter = Shooter("Pistol");
        BodyScript target = Template.Named("Enemies/BaseEnemy").Create(new Vector2(3, 0.92f)).GetInChildren<BodyScript>()!;
        // Set so that the body counts as an enemy and is not shot past. No frame runs between its
        // creation and the shot.
        target.team = "badguys";
        shooter.Shoot();
        Assert.InRange(target.health, 20, 90);
    }

    [Fact]
    public void A_pane_right_before_the_shooter_stops_the_shot()
    {
        BodyScript shooter = Shooter("Pistol");
        SceneObject pane = Template.Named("Building/Glass").Create(new Vector2(0.36f, 1));
        BodyScript target = Target(3);
        world.Run(0.1f);
        shooter.Shoot();
        Assert.Equal((0, 1), (Lost(target), pane.Transform.ChildCount));
    }

    [Fact]
    public void A_rocket_from_a_barrel_that_reaches_through_a_wall_bursts_before_it()
    {
        BodyScript shooter = Shooter("RocketLauncher"), target = Target(3);
        // The wall reaches from 0.31 to 0.41, so it stands between the shooter's body and the
        // muzzle.
        SceneObject wall = new("Wall") { Layer = Layers.Ground, Transform = { Position = new(0.36f, 2) } };
        wall.Add<BoxCollider>().Size = new(0.1f, 4);
        world.Run(0.1f);
        float before = shooter.health;
        shooter.Shoot();
        world.Run(0.5f);
        // The blast hurts the shooter and leaves the target alone, which shows on which side of
        // the wall the rocket burst.
        Assert.Equal((true, 0), (shooter.health < before, Lost(target)));
    }

    [Fact]
    public void A_body_behind_a_body_is_hit_less_and_one_behind_a_wall_not_at_all()
    {
        BodyScript shooter = Shooter("SniperRifle");
        BodyScript first = Target(4), second = Target(6), third = Target(10);
        SceneObject wall = new("Wall") { Layer = Layers.Ground, Transform = { Position = new(8, 2) } };
        wall.Add<BoxCollider>().Size = new(0.5f, 4);
        world.Run(0.5f);
        shooter.Shoot();

        Assert.InRange(Lost(first), 60, 160);
        // The shot goes on through the first body with at most 0.7 of its damage: after a loss of
        // 100 the second may lose no more than 70.
        Assert.InRange(Lost(second), 15, Lost(first) * 0.7f);
        Assert.Equal(0, Lost(third));
    }

    [Fact]
    public void A_weapon_shoots_as_often_as_it_can_and_no_more_than_it_holds()
    {
        BodyScript shooter = Shooter("Vitya");
        int shots = 0;
        // The cooldown equals the full delay only right after a real shot, so calls made while the
        // weapon is still cooling down are not counted.
        WeaponHooks.Shoot.Attach(0, end: (ref c, _, ref _) => shots += c.Weapon.cooldown == c.Weapon.stats.fireDelay ? 1 : 0);
        float seconds = 0;
        for (; shooter.weapon.ammo > 0 && seconds < 10; seconds += BodyWorld.FrameLength)
        {
            shooter.Shoot();
            world.Frame();
        }
        // Half a second more on the trigger of the empty weapon must add no shots to the 30.
        world.Run(0.5f, shooter.Shoot);
        WeaponHooks.Shoot.Detach(0);
        Assert.Equal(30, shots);
        // Thirty shots in about 2.4 seconds come to roughly 0.08 seconds for each.
        Assert.InRange(seconds, 2.2f, 2.6f);
        Assert.Same(shooter.weapon.stats.emptySprite, shooter.weapon.Picture.Sprite);
    }

    [Fact]
    public void Friends_of_the_player_are_shot_past_and_comrades_of_others_end_the_shot()
    {
        BodyScript shooter = Shooter("Shotgun");
        BodyScript friend = Target(2, "goodguys"), enemy = Target(4);
        world.Run(0.5f);
        shooter.Shoot();
        Assert.Equal(0, Lost(friend));
        Assert.InRange(Lost(enemy), 5, 200);

        // Now all sides are swapped: the friend in front shares the shooter's team but is no
        // longer on the player's side, so he stops the shot unhurt and covers the enemy.
        shooter.team = friend.team = "badguys";
        enemy.team = "goodguys";
        // Lost counts from 1000, so the first wound has to be healed before the second shot.
        enemy.health = 1000;
        world.Run(1);
        shooter.Shoot();
        Assert.Equal((0, 0), (Lost(friend), Lost(enemy)));
    }

    [Fact]
    public void A_fallen_body_is_hit_by_its_limbs()
    {
        BodyScript shooter = Shooter("SniperRifle");
        BodyScript target = Target(5);
        world.Run(0.5f);
        target.shockTime = 3;
        target.EnterHalfControl();
        world.Run(1);
        // Read once the body has fallen, because the shot has to go down to where it lies.
        Vector2 pelvis = target.limbs[BodyScript.Pelvis].Transform.Position;
        world.Run(1, () => shooter.armRotation = Angles.Of(pelvis - shooter.Arms.Position));
        shooter.Shoot();
        Assert.InRange(Lost(target), 60, 300);
    }

    [Fact]
    public void The_hand_cannon_throws_its_shooter_down()
    {
        BodyScript shooter = Shooter("HandCannon");
        shooter.Shoot();
        // The fall begins with the shot itself, so no time has to pass before the check.
        Assert.Equal(RagdollState.HalfControl, shooter.controlState);
    }
}
