/*
 * Plays a level in the body of one species and checks its special ability through keys and
 * pointer, as a player would use it. Each test calls Begin, which starts a level with the given
 * parts, and then drives it with Run, which moves time on while holding the pointer at a place in
 * the world. Me is looked up through the current player, so after another Begin it means the new
 * body. A held key has to be released by the test, while Tap is for single presses.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Creatures;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.World;
using static Vornak.Tests.Creatures.OwnBody;

namespace Vornak.Tests.Creatures;

/// <summary>What the player can do in the bodies of some species.</summary>
public sealed class AbilityTests
{
    /// <summary>
    /// A spot far to the right, for when the aim doesn't matter or should meet nothing.
    /// </summary>
    static readonly Vector2 ahead = new(20, 1);

    /// <summary>
    /// The position is the middle of the wall: at x 9 with width 2, its left face is at 8.
    /// </summary>
    static LevelPart Wall(float x, float y, float width, float height) => new(new(x, y), 0, "Building/WhiteTile") { size = new(width, height) };

    static void Tap(Key key, float seconds, Vector2 pointer)
    {
        ScriptedInput.Tap(key);
        Run(seconds, pointer);
    }

    // ---- Tongue ----

    [Fact]
    public void A_tongue_pulls_its_owner_off_the_ground_and_four_times_more_before_the_next_landing()
    {
        Begin("CrystalEnemy", Wall(0, 14, 20, 2));
        CrystalTongue tongue = Me.Get<CrystalTongue>()!;
        Vector2 above = new(0, 30);
        Run(0.5f, above);
        float highest = 0;
        // The first pull starts from the ground and the other four in the air, after which no
        // grabs are left. Each round takes 0.8 seconds, and the tongue must be out within the
        // first 0.1.
        for (int i = 0; i < 5; i++)
        {
            Tap(Key.W, 0.1f, above);
            Assert.True(tongue.line.IsActive, $"tongue {i + 1}");
            Run(0.7f, above, () => highest = Math.Max(highest, Me.Transform.Position.Y));
        }
        Assert.InRange(highest, 8, 13);
        Assert.Equal(0, tongue.grabsLeft);
        Tap(Key.W, 0.1f, above);
        Assert.False(tongue.line.IsActive);
        // Four seconds are enough to fall and land, which fills the grabs up to 4 again.
        Run(4, ahead);
        Assert.Equal(4, tongue.grabsLeft);
    }

    [Fact]
    public void A_tongue_brings_a_crate_and_its_owner_together()
    {
        Begin("CrystalEnemy", new LevelPart(new(8, 0.5f), 0, "Building/Crate"));
        SceneObject crate = Find.First<CrateScript>()!.Owner;
        // Read once, so the pointer stays where the crate was and doesn't follow it as it is
        // pulled.
        Vector2 middle = crate.Transform.Position;
        Run(0.5f, middle);
        Tap(Key.W, 0.2f, middle);
        // The pull works on both ends: the crate has to come from 8 to below 7 and the body has to
        // leave its place near 0.
        Assert.True(crate.Transform.Position.X < 7 && Me.Transform.Position.X > 0.3f, $"crate at {crate.Transform.Position}, body at {Me.Transform.Position}");
    }

    [Fact]
    public void A_tongue_that_meets_nothing_pulls_nowhere_and_none_leaves_the_mouth_of_the_unconscious()
    {
        Begin("CrystalEnemy");
        CrystalTongue tongue = Me.Get<CrystalTongue>()!;
        Run(0.5f, ahead);
        Tap(Key.W, 0.2f, ahead);
        Assert.True(tongue.line.IsActive);
        Run(0.3f, ahead);
        Assert.False(tongue.line.IsActive);
        Assert.InRange(Me.Transform.Position.X, -0.1f, 0.1f);
        // The same wait as before the first tongue, so that only the lost stamina can keep the
        // second one in.
        Run(0.5f, ahead);
        Me.stamina = -1;
        Tap(Key.W, 0.1f, ahead);
        Assert.False(tongue.line.IsActive);
    }

    // ---- Web ----

    [Theory]
    [InlineData(1.2f)]
    [InlineData(8)]
    public void A_web_flies_past_friends_and_slows_the_first_enemy(float distance)
    {
        Begin("VelvetEnemy");
        // The friend stands at 0.7, between the player and the enemy at either distance, so the
        // web has to pass him to hit.
        BodyScript friend = Add(0.7f, team: BodyScript.PlayersTeam), enemy = Add(distance);
        Run(0.5f, enemy.Transform.Position);
        ScriptedInput.Hold(Key.LeftControl);
        Run(1, enemy.Transform.Position);
        // Bodies begin with 50 health here, so the web takes about 3 from the enemy and nothing
        // from the friend. Rounding absorbs small changes during the second.
        Assert.Equal((50, 47), (friend.health, MathF.Round(enemy.health)));
        Assert.InRange(enemy.temporarySlowdown, 1, 2);
        Assert.Null(Find.First<WebScript>());
        Assert.Single(enemy.GetAllInChildren<SpriteRenderer>(), static picture => picture.Sprite == Resources.Load<Sprite>("fx/web-body"));
    }

    [Fact]
    public void A_web_that_meets_nobody_stays_at_the_wall()
    {
        Begin("VelvetEnemy", Wall(9, 4, 2, 8));
        Vector2 wall = new(9, 1.5f);
        Run(0.5f, wall);
        ScriptedInput.Hold(Key.LeftControl);
        Run(1, wall);
        SpriteRenderer web = Find.All<SpriteRenderer>().Single(static picture => picture.Sprite == Resources.Load<Sprite>("fx/web-ground"));
        // The web lies on the wall's near face, at 9 - 1 = 8, and its upward axis points left,
        // away from the wall.
        Assert.Equal(8, web.Transform.Position.X, 0.01f);
        Assert.Equal(-1, web.Transform.Up.X, 0.01f);
    }

    [Theory]
    [InlineData(8, true)]
    [InlineData(16, false)]
    public void No_web_comes_from_outside_the_picture(float distance, bool spits)
    {
        Begin("BaseEnemy");
        BodyScript weaver = FightScene.Place("VelvetEnemy", null, "badguys", new(8, 0.95f));
        // Gives the weaver time to notice the player and start fighting. Health is refilled in
        // each frame so that the player outlives it.
        Run(5, ahead, () => Me.health = Me.maxHealth);
        Assert.True(weaver.Brain!.isFighting);
        VelvetScript mouth = weaver.Get<VelvetScript>()!;
        float last = mouth.cooldown;
        int webs = 0;
        Run(3, ahead, () =>
        {
            Me.health = Me.maxHealth;
            // Put back in each frame, so that the weaver's own walking can't change the distance
            // that is being tested.
            weaver.Transform.Position = weaver.Transform.Position with { X = Me.Transform.Position.X + distance };
            // The cooldown runs down between webs, so a value higher than in the last frame means
            // that one was just spat.
            if (mouth.cooldown > last) webs++;
            last = mouth.cooldown;
        });
        Assert.Equal(spits, webs > 0);
    }

    // ---- Eating ----

    [Theory]
    [InlineData(1, true)]
    [InlineData(0.35f, false)]
    public void Who_crouches_beside_the_fallen_bites_a_part_off_and_heals_but_not_who_gets_up_at_once(float seconds, bool eats)
    {
        Begin("AnglerEnemy");
        BodyScript corpse = Add(0.8f);
        corpse.Death();
        Run(2, ahead);
        // Starts far enough below 70 that only a bite, and not ordinary healing, gets past it.
        Me.health = Me.stamina = 40;
        ScriptedInput.Hold(Key.S);
        // Crouching for 1 second is long enough for a bite, 0.35 is not, although both get the
        // same half second afterwards.
        Run(seconds, ahead);
        ScriptedInput.Release(Key.S);
        Run(0.5f, ahead);
        Assert.Equal(eats, corpse.deHeaded);
        Assert.Equal(eats, Me.health > 70);
        Assert.Equal(eats, Me.Get<AnglerScript>()!.bloodSprite.Owner.Active);
    }

    [Fact]
    public void Nobody_eats_a_machine()
    {
        Begin("AnglerEnemy");
        // Lies as near as the corpse that does get eaten, and the crouch lasts as long, so only
        // the species differs.
        BodyScript corpse = Add(0.8f, species: "RobotEnemy");
        corpse.Death();
        Run(1, ahead);
        ScriptedInput.Hold(Key.S);
        Run(1, ahead);
        Assert.False(corpse.deHeaded);
    }

    // ---- Water ----

    static float Swim(string species)
    {
        // The water is 20 high around a middle at 10, so it stands on the ground, and it reaches
        // from x -150 to 150.
        Begin(species, new LevelPart(new(0, 10), 0, "Building/Water") { size = new(300, 20) });
        Run(1, ahead);
        ScriptedInput.Hold(Key.D);
        // One second to get up to speed, which is not measured.
        Run(1, ahead);
        float start = Me.Transform.Position.X;
        Run(3, ahead);
        return Me.Transform.Position.X - start;
    }

    [Fact]
    public void The_shark_swims_faster_than_others_and_breathes_there_and_is_itself_again_on_land()
    {
        float other = Swim("BaseEnemy");
        // Must be read before the next Swim, which starts a new level and makes Me the shark.
        Assert.InRange(Me.oxygen, 10, 29);
        float shark = Swim("SharkEnemy");
        Assert.True(shark > 1.15f * other, $"{shark} against {other}");
        Assert.Equal(BodyScript.FullOxygen, Me.oxygen);
        Assert.Equal((400, 6), (Me.runForce, Me.healthRegen));
        ScriptedInput.Release(Key.D);
        // Beyond the water's edge at 150, so on land. There the force falls from 400 to 250 and
        // the healing from 6 to 3.
        Me.Transform.Position = new(200, 1);
        Run(1, ahead);
        Assert.Equal((250, 3, 1), (Me.runForce, Me.healthRegen, Me.aimSpeedMult));
    }

    // ---- Wings ----

    [Fact]
    public void Wings_carry_higher_with_each_flap_and_down_from_any_height()
    {
        Begin("AvyEnemy");
        // Jumps once, flaps at intervals of 0.3 seconds and returns the greatest height after the
        // last flap. The 4 seconds also bring the body down, so the next call starts from the
        // ground.
        float JumpHeight(int flaps)
        {
            float highest = 0;
            ScriptedInput.Tap(Key.Space);
            for (int i = 0; i < flaps; i++)
            {
                Run(0.3f, ahead);
                ScriptedInput.Tap(Key.Space);
            }
            Run(4, ahead, () => highest = Math.Max(highest, Me.Transform.Position.Y));
            return highest;
        }
        float plain = JumpHeight(0), once = JumpHeight(1), thrice = JumpHeight(3);
        Assert.True(once > plain + 1.5f && thrice > once + 1, $"{plain} {once} {thrice}");
        float health = Me.health;
        // Dropped from 60, it must be standing within 7 seconds and have lost no more than 1
        // health.
        Me.Transform.Position = new(0, 60);
        Run(7, ahead);
        Assert.True(Me.grounded);
        Assert.Equal(health, Me.health, 1f);
    }

    // ---- Rage ----

    [Fact]
    public void Rage_makes_the_exhausted_fast()
    {
        Begin("IckeEnemy");
        Run(0.5f, ahead);
        float calm = Me.maxSpeed;
        Me.stamina = 10;
        Run(0.1f, ahead);
        // At 10 stamina the top speed about doubles: a calm 7 would have to become more than 13.
        Assert.True(Me.maxSpeed > 2 * calm - 1 && Me.aimSpeedMult > 2 && Me.reloadSpeedMult > 2, $"{calm} {Me.maxSpeed}");
    }

    // ---- Camouflage ----

    [Fact]
    public void Who_stands_still_fades_from_sight_within_four_seconds_and_shows_again_when_running()
    {
        Begin("CarverEnemy");
        Run(4, ahead);
        SpriteRenderer chest = Me.limbs[BodyScript.Chest].Get<SpriteRenderer>()!;
        Assert.Equal((0, 0.25f), (chest.Color.A, Me.susnessMult));
        ScriptedInput.Hold(Key.D);
        // The pointer is much farther off than elsewhere, so that the runner keeps heading towards
        // it.
        Run(2.5f, new(90, 1));
        Assert.InRange(chest.Color.A, 0.9f, 1);
        // Death ends the camouflage altogether, so exact values are expected here, where running
        // only had to come near them.
        Me.Death();
        Run(1.1f, ahead);
        Assert.Equal((1, 1), (chest.Color.A, Me.susnessMult));
    }
}
