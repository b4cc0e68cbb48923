/*
 * Checks what bodies wear and show: scarves, faces, hats and tails. The constructor lays ground
 * with its top at 0 in a fresh BodyWorld, and the tests add a body or a lone scarf to it. A scarf
 * is judged by its points, from the knot at index 0 to the free end at the last; the other tests
 * change a body's state, run frames and look at sprites, parents or ignored collisions.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Npc;
using Vornak.Player;

namespace Vornak.Tests.Body;

public class CosmeticsTests
{
    readonly BodyWorld world = new();

    public CosmeticsTests() => world.Ground();

    [Theory]
    [InlineData(1 / 30f)]
    [InlineData(1 / 200f)]
    public void A_scarf_hangs_alike_at_every_frame_rate_and_lies_on_the_ground(float frame)
    {
        SceneObject free = Template.Named("Scarf").Create(new Vector2(0, 3)), low = Template.Named("Scarf").Create(new Vector2(5, 0.3f));
        // The same 3 seconds take about 90 long frames or 600 short ones, and the scarf must hang
        // within the same range after both.
        for (float t = 0; t < 3; t += frame) Loop.RunFrame(frame);
        Assert.InRange(Hanging(free), 1.2f, 1.7f);
        // This knot is just 0.3 above the ground, less than the scarf is long, so part of it has
        // to lie down without sinking in.
        Assert.InRange(low.Get<ScarfPhysics>()!.points.Min(static p => p.Y), 0, 0.1f);

        free.Transform.Position += new Vector2(40, 0);
        for (int i = 0; i < 4; i++) Loop.RunFrame(frame);
        // After a leap of 40 the points must be gathered at the knot again, not strung out over
        // the way between.
        Assert.All(free.Get<ScarfPhysics>()!.points, point => Assert.InRange(Vector2.Distance(point, free.Transform.Position), 0, 0.5f));

        static float Hanging(SceneObject scarf) => scarf.Transform.Position.Y - scarf.Get<ScarfPhysics>()!.points[^1].Y;
    }

    [Fact]
    public void A_scarf_streams_in_a_long_curve_behind_a_runner()
    {
        BodyScript runner = world.StandingBody();
        PlayerScript.AddScarfToCreature(runner);
        runner.CurrentState = EntityState.MoveRight;
        world.Run(1.5f);
        Vector2[] points = runner.GetInChildren<ScarfPhysics>()!.points;
        Assert.InRange(points[0].X - points[^1].X, 1.1f, 1.7f);
        Assert.InRange(points[0].Y - points[^1].Y, -0.3f, 0.7f);
        float bend = 0;
        // Adds up the turns between neighbouring pieces: under 20 would be nearly a straight line,
        // over 300 a crumpled one.
        for (int i = 2; i < points.Length; i++) bend += MathF.Abs(Angles.Between(points[i - 1] - points[i - 2], points[i] - points[i - 1]));
        Assert.InRange(bend, 20, 300);
    }

    [Fact]
    public void A_scarf_follows_up_through_a_platform_and_then_lies_on_it()
    {
        Template.Named("Building/Platform").Create(new Vector2(0, 1.75f));
        SceneObject scarf = Template.Named("Scarf").Create(new Vector2(0, 1));
        // Lifts the knot by 0.08 a frame up through the platform; the next loop lowers it at half
        // that speed until it is close above.
        for (; scarf.Transform.Position.Y < 4.4f; world.Frame()) scarf.Transform.Position += new Vector2(0, 0.08f);
        world.Run(0.5f);
        for (; scarf.Transform.Position.Y > 2.4f; world.Frame()) scarf.Transform.Position -= new Vector2(0, 0.04f);
        world.Run(0.5f);
        // The knot is near 2.4 and a free scarf hangs down by more than 1, so a lowest point of
        // about 2 shows that the platform carries it.
        Assert.InRange(scarf.Get<ScarfPhysics>()!.points.Min(static p => p.Y), 1.99f, 2.4f);
    }

    [Fact]
    public void A_scarf_far_out_of_view_rests_at_its_knot_and_hangs_before_it_is_seen()
    {
        float edge = Camera.Main!.View.Max.X;
        SceneObject scarf = Template.Named("Scarf").Create(new Vector2(edge + 10, 3));
        world.Run(0.5f);
        Vector2[] points = scarf.Get<ScarfPhysics>()!.points;
        // Ten beyond the edge of the view the scarf is not simulated, and its points sit exactly
        // on the knot.
        Assert.All(points, point => Assert.Equal(scarf.Transform.Position, point));
        // Still outside the view, but near enough that the scarf must already hang when it comes
        // into sight.
        scarf.Transform.Position = new(edge + 4, 3);
        world.Run(1);
        Assert.InRange(scarf.Transform.Position.Y - points[^1].Y, 1, 2);
    }

    [Fact]
    public void A_face_shows_the_first_thing_that_counts()
    {
        BodyScript body = world.StandingBody();
        FacialExpression face = body.Get<FacialExpression>()!;
        face.dontCloseOnDeath = false;
        AIScript brain = face.ai!;
        // Changes are not undone between calls, so each later picture has to win over the causes
        // of the earlier ones; the order of the calls is the order of rank.
        void Expect(Sprite? picture, Action? change = null)
        {
            change?.Invoke();
            // Puts off the next blink, which would otherwise replace the expected picture by
            // chance.
            face.blinkTime = 1;
            world.Frame();
            Assert.Same(picture, face.head.Sprite);
        }
        Expect(face.normalFace);
        Expect(face.alertFace, () => brain.alerted = true);
        Expect(face.fightFace, () => brain.timeSinceLastSeen = 1);
        Expect(face.worriedFace, () => body.stamina = 10);
        Expect(face.halfClosedFace, () => body.oxygen = 20);
        Expect(face.sadFace, () => body.shockTime = 2);
        // Just longer than one frame, so the special picture lasts through this check and has run
        // out soon after.
        Expect(face.specialSprite, () => face.specialSpriteTime = 0.01f + BodyWorld.FrameLength);
        Expect(face.deadFace, body.Death);
        body.deHeaded = true;
        // On a severed head even a running special picture no longer shows.
        Expect(face.deadFace, () => face.specialSpriteTime = 1);
    }

    [Fact]
    public void Eyes_close_for_a_moment_every_few_seconds()
    {
        BodyScript body = world.StandingBody();
        FacialExpression face = body.Get<FacialExpression>()!;
        int shut = 0, half = 0;
        world.Run(30, () =>
        {
            // Closed eyes use the same picture as death, so on a living body it marks a blink.
            if (face.head.Sprite == face.deadFace) shut++;
            if (face.head.Sprite == face.halfClosedFace) half++;
        });
        Assert.InRange(shut * BodyWorld.FrameLength, 0.4f, 2);
        Assert.InRange(half, 5, 60);
    }

    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(0, 0, false)]
    [InlineData(1, 1, false)]
    public void A_hat_is_worn_in_its_month_only_and_lost_upside_down(int monthsAhead, int setting, bool isWorn)
    {
        Settings.SetInt("seasonalHats", setting);
        BodyScript body = world.Body();
        // Counts months from 0 for the remainder and back to 1 to 12: December and one ahead gives
        // 12 % 12 + 1 = 1, January.
        body.GetInChildren<SantaHatScript>()!.month = (DateTime.Now.Month - 1 + monthsAhead) % 12 + 1;
        world.Run(0.5f);
        Transform? hat = body.headTransform.Find("Hat");
        // A missing hat and one whose renderer is off both count as not worn.
        Assert.Equal(isWorn, hat is not null && hat.Owner.Get<SpriteRenderer>()!.Active);
        if (!isWorn) return;

        SantaHatScript worn = hat!.Owner.Get<SantaHatScript>()!;
        body.shockTime = 9;
        body.EnterHalfControl();
        // Sets the head's angle again after each frame, since physics would turn it away in
        // between.
        void TurnOver(float seconds, float angle) => world.Run(seconds, () => body.limbs[BodyScript.Head].rb.Rotation = angle);
        TurnOver(0.2f, 180);
        // Being upright in between starts the count anew: twice 0.2 s upside down keeps the hat,
        // while 0.2 and 0.3 s in a row lose it.
        TurnOver(0.3f, 0);
        TurnOver(0.2f, 180);
        Assert.False(worn == null);
        TurnOver(0.3f, 180);
        // The variable still holds the object; the comparison with null tells that the component
        // has been removed, while the hat itself lives on and falls.
        Assert.True(worn == null);
        Assert.Null(hat.Parent);
        world.Run(1.5f);
        Assert.InRange(hat.Position.Y, 0, 0.5f);
    }

    [Fact]
    public void Tails_pass_through_loose_things()
    {
        BodyScript body = world.StandingBody();
        SceneObject crate = Template.Named("Building/MetalCrate").Create(new Vector2(-1.2f, 0.8f));
        Collider[] tail = [.. body.Transform.Root.Owner.GetAllInChildren<TailPart>().Select(static t => t.Get<Collider>()!)];
        world.Run(1);
        // The crate stands where the tail reaches it; an ignored pair shows that the tail gave way
        // instead of pushing.
        Assert.Contains(tail, part => PhysicsWorld.IsPairIgnored(part, crate.Get<Collider>()!));
    }

    [Fact]
    public void The_players_scarf_has_the_chosen_colours()
    {
        // A hue of one third at full saturation and value is pure green, (0, 1, 0); the settings
        // must be in place before the scarf is added.
        foreach ((string name, float value) in (ReadOnlySpan<(string, float)>)[("Hue", 1 / 3f), ("Sat", 1), ("Val", 1)]) Settings.SetFloat("scSt" + name, value);
        BodyScript body = world.StandingBody();
        PlayerScript.AddScarfToCreature(body);
        LineRenderer scarf = body.limbs[BodyScript.Chest].Owner.GetInChildren<ScarfPhysics>()!.Get<LineRenderer>()!;
        Assert.InRange(Vector3.Distance(new(0, 1, 0), new(scarf.StartColor.R, scarf.StartColor.G, scarf.StartColor.B)), 0, 0.01f);
    }
}
