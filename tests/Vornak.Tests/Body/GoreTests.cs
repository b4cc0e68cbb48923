/*
 * Checks what happens when limbs come off and where blood, bullet marks and the red picture edge
 * appear. The constructor lays the ground, so the tests only add bodies. Limbs are cut by raising
 * currentDamage on the limb's DismemberManager and stepping the world, which does the cutting
 * during the frame. Cut wraps this for a standing body, and tests then look at the severed limb,
 * the body's control state or the renderers found in the scene.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Player;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Body;

public class GoreTests
{
    readonly BodyWorld world = new();

    public GoreTests() => world.Ground();

    /// <summary>
    /// Matches by the start of the name, so copies with something added after it are counted too.
    /// </summary>
    static int Count(string name) => Find.All<Renderer>().Count(r => r.Owner.Name.StartsWith(name));

    BodyScript Cut(int limb)
    {
        BodyScript body = world.StandingBody();
        DismemberManager place = body.limbs[limb].Get<DismemberManager>()!;
        // Sets the damage 10 above what is required, so that one frame's fall still leaves enough
        // to sever the limb. The manager is gone from the limb afterwards, so callers cannot cut
        // the same place twice.
        place.currentDamage = place.damageReq + 10;
        world.Frame();
        Assert.Null(body.limbs[limb].Get<DismemberManager>());
        Assert.NotEqual(RagdollState.FullControl, body.controlState);
        return body;
    }

    [Fact]
    public void Damage_adds_up_only_when_it_comes_fast_enough()
    {
        BodyScript body = world.StandingBody();
        DismemberManager head = body.limbs[BodyScript.Head].Get<DismemberManager>()!;
        for (int i = 0; i < 20; i++)
        {
            // Each second adds 0.9 of what drains away in a second. The 20 hits together come to
            // 18 times damageFall, yet nothing is left at the end.
            head.currentDamage += 0.9f * head.damageFall;
            world.Run(1);
        }
        Assert.Equal(0, head.currentDamage);
        Assert.True(body.isAlive);
        // Adds just what one frame drains, so after the drain the damage equals damageReq, and
        // reaching it exactly must not take the head off.
        head.currentDamage = head.damageReq + head.damageFall * BodyWorld.FrameLength;
        world.Frame();
        Assert.True(body.isAlive);
    }

    [Fact]
    public void A_lost_arm_falls_and_the_body_rises_without_a_weapon()
    {
        BodyScript body = Cut(BodyScript.NearUpperArm);
        float height = body.limbs[BodyScript.NearUpperArm].Transform.Position.Y;
        world.Run(2.5f);
        Assert.InRange(body.limbs[BodyScript.NearUpperArm].Transform.Position.Y, 0, height - 0.5f);
        Assert.Equal(RagdollState.FullControl, body.controlState);
        Assert.True(body.unarmed);
        // Asking for a weapon again must not undo the loss of the arm.
        body.ChangeWeapon(0);
        Assert.True(body.unarmed);

        Vector2 lostAt = body.limbs[BodyScript.NearUpperArm].Transform.Position;
        body.CurrentState = EntityState.MoveRight;
        world.Run(0.5f);
        // Falling down moves the body's own limbs; the severed arm must stay where it lies and not
        // be drawn back to the shoulder.
        body.EnterHalfControl();
        world.Run(0.5f);
        Assert.InRange(Vector2.Distance(body.limbs[BodyScript.NearUpperArm].Transform.Position, lostAt), 0, 0.1f);
    }

    [Fact]
    public void What_is_done_to_a_lost_arm_hurts_nobody()
    {
        BodyScript body = Cut(BodyScript.NearUpperArm);
        world.Run(2.5f);
        float health = body.health;
        LimbScript arm = body.limbs[BodyScript.NearUpperArm];
        body.targetLookPos = arm.Transform.Position;
        // Puts the body 0.7 behind the arm on the side it faces, so the kick has the arm within
        // reach.
        body.Transform.Position = new(arm.Transform.Position.X - 0.7f * body.Facing, 0.9f);
        body.Kick();
        Assert.True(arm.rb.Velocity.Length() > 5);
        // Carries the arm away from its former body, so the blast, with a range of 3, can reach
        // the arm alone. Any harm passed on from limb to body would show as lost health.
        arm.Transform.Position = new(30, 1);
        ExplosionHandler.CreateExplosion(null, new(29, 1), range: 3, force: 5, damage: 50, fireAmount: 0, sound: null);
        Assert.InRange(body.health, health, health + 1);
    }

    [Fact]
    public void An_arm_lost_while_lying_does_not_hang_in_the_air()
    {
        BodyScript body = world.StandingBody();
        body.rb.Velocity = new(0, 12);
        // The shock outlasts the whole test, so the body does not get up and lift the arm.
        body.shockTime = 3;
        body.EnterHalfControl();
        world.Run(0.4f);
        body.limbs[BodyScript.FarUpperArm].Get<DismemberManager>()!.currentDamage = 999;
        world.Run(2);
        // Looks at the hand, not the cut upper arm: the rest of the arm must come down with the
        // piece that was severed.
        Assert.InRange(body.limbs[BodyScript.FarHand].Transform.Position.Y, 0, 0.4f);
    }

    [Fact]
    public void Without_a_leg_a_body_never_stands_again()
    {
        BodyScript body = Cut(BodyScript.FarThigh);
        // Plenty of health keeps blood loss from ending the test before the 4 seconds are over.
        body.health = body.maxHealth = 1000;
        world.Run(4, () => Assert.NotEqual(RagdollState.FullControl, body.controlState));
        Assert.True(body.isAlive);
    }

    [Theory]
    [InlineData(BodyScript.Head, true, "EyeGib")]
    [InlineData(BodyScript.Chest, false, "GutGib")]
    public void Nobody_survives_the_loss_of_head_or_chest(int limb, bool isHead, string gib)
    {
        BodyScript body = Cut(limb);
        Assert.Equal(isHead, body.deHeaded);
        Assert.InRange(Count(gib), 1, 2 + 2);
        // Cut has run the frame that severs the limb; death is expected only after this further
        // one.
        world.Frame();
        Assert.False(body.isAlive);
        Assert.NotNull(body.limbs[limb].GetAllInChildren<SpriteRenderer>().FirstOrDefault(static r => r.Sprite?.Name.Contains("cut-") == true));
        // Flings the severed part away. Were it still joined to the body, it could not end up more
        // than 0.6 from the pelvis so easily.
        body.limbs[limb].rb.Velocity = new(25, 5);
        world.Run(1);
        if (isHead) Assert.EndsWith("face-dead", body.Get<FacialExpression>()!.head.Sprite!.Name);
        Assert.True(Vector2.Distance(body.limbs[limb].Transform.Position, body.limbs[BodyScript.Pelvis].Transform.Position) > 0.6f);
    }

    [Theory]
    [InlineData(0.1f, 3, 60)]
    [InlineData(1, 0, 0)]
    public void Drops_of_blood_leave_stains_that_stay(float cooldown, int least, int most)
    {
        ResourceManager.main.bloodCooldown = cooldown;
        // The source is removed after 6 seconds and the world runs for 8, so the stains counted
        // are those that outlast it. With a cooldown of 1 none may form, and the check of their
        // height then has nothing to look at.
        Template.Named("Spawnables/BloodSplashGoreBleed").Create(new Vector2(0, 1)).Remove(6);
        world.Run(8);
        SpriteRenderer[] stains = [.. Find.All<SpriteRenderer>().Where(static r => r.Owner.Name == "BloodDrop")];
        Assert.InRange(stains.Length, least, most);
        Assert.All(stains, static stain => Assert.InRange(stain.Transform.Position.Y, -0.02f, 0.02f));
    }

    [Fact]
    public void Of_many_marks_in_one_spot_the_last_ones_stay()
    {
        SceneObject wall = new("wall") { Transform = { Position = new(7, 1), Angle = 30 } };
        // Places marks in the wall's own coordinates, so x = 0.1 is the same spot on it although
        // the wall is tilted by 30 degrees.
        SpriteRenderer Hole(float x) => Marks.On(wall).Leave("BulletHole", wall.Transform.PointToWorld(new(x, 0.1f)), 0, Vector2.One, 0.25f);
        SpriteRenderer[] holes = [.. Enumerable.Range(0, 100).Select(_ => Hole(0.1f))];
        SpriteRenderer aside = Hole(0.3f);
        // Of 101 marks only seven remain on the wall, and the one set aside must be a renderer not
        // handed out before.
        Assert.Equal(7, wall.Transform.ChildCount);
        Assert.DoesNotContain(aside, holes);
        // One that others have taken away makes room.
        holes[^1].Owner.RemoveNow();
        // Removal leaves six; the first new marks may fill the gap, and the others must not push
        // the count above seven.
        for (int i = 0; i < 10; i++) Hole(0.1f);
        Assert.Equal(7, wall.Transform.ChildCount);
    }

    [Fact]
    public void A_pool_spreads_below_a_corpse_and_a_new_one_where_it_is_dragged()
    {
        BodyScript body = world.StandingBody();
        body.health = 0;
        body.Damaged(false);
        world.Run(6);
        float width = Pools().Max(static p => p.LocalScale.X);
        Assert.InRange(width, 0.2f, 0.6f);
        int before = Pools().Length;
        // Moves the limbs and the main body by the same 6 units, so the joints are not stretched
        // by the jump.
        foreach (LimbScript limb in body.limbs) limb.rb.Position += new Vector2(6, 0);
        body.rb.Position += new Vector2(6, 0);
        world.Run(2);
        Assert.Equal(before + 1, Pools().Length);
        Assert.Contains(Pools(), pool => MathF.Abs(pool.Position.X - body.mainTorso.Position.X) < 0.8f);

        static Transform[] Pools() => [.. Find.All<SpriteRenderer>().Where(static r => r.Owner.Name.StartsWith("BloodPool")).Select(static r => r.Transform)];
    }

    [Fact]
    public void The_edge_of_the_picture_reddens_with_harm_and_stays_red_near_death()
    {
        BodyScript body = world.StandingBody();
        // Without regeneration health changes only where the test sets it, so the redness can be
        // traced to those steps.
        body.healthRegen = 0;
        body.health = body.maxHealth = 100;
        BloodBars bars = new SceneObject("Blood").Add<BloodBars>();
        Image image = bars.Owner.Add<Image>();
        (bars.body, bars.bloodImg, bars.constTreshold) = (body, [image], 40);
        world.Run(0.1f);
        Assert.Equal(0, image.Color.A);
        body.health = 90;
        world.Run(0.1f);
        Assert.InRange(image.Color.A, 0.4f, 0.5f);
        body.health = 100;
        world.Run(1);
        Assert.Equal(0, image.Color.A);
        body.health = 30;
        world.Run(0.1f);
        // curOpacity may exceed 1: losing 70 health brings it close to 3. After 6 more seconds the
        // image settles at 0.6 instead of clearing, since 30 lies below the threshold of 40.
        Assert.InRange(bars.curOpacity, 2.9f, 3);
        world.Run(6);
        Assert.Equal(0.6f, image.Color.A, 0.01f);
    }
}
