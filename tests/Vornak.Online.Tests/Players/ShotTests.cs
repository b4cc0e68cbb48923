/*
 * Checks what shots of another player do here, and to whom the own shots are told. Most tests
 * begin a level, join and mirror the peer, send a ShotVisualPacket or ProjectileImpactPacket in
 * his name and wait for the sound, splash, rocket, fire or explosion. One turns this round: it
 * plays as a guest, fires the own weapon and looks at the target of the packet that leaves.
 */
using System.Numerics;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Players;

public sealed class ShotTests : MirrorGame
{
    [Theory]
    [InlineData(-6)]
    [InlineData(6)]
    public void A_shot_of_another_player_is_heard_once_and_from_his_side(float side)
    {
        Begin();
        Join(Mirrored);
        Mirror();
        Run(1);
        // Add returns false for a source already in the set, so this leaves out what played before
        // the shot and counts each later source once.
        HashSet<AudioSource> known = [.. Find.All<AudioSource>().Where(static source => source.IsPlaying)];
        others.Send(Mirrored, PistolShot(side));
        List<(string Clip, float Side, float Spatial)> heard = [];
        void Listen()
        {
            foreach (AudioSource source in Find.All<AudioSource>())
                if (source.IsPlaying && known.Add(source)) heard.Add((source.Clip!.Name, source.Transform.Position.X - Own.Transform.Position.X, source.SpatialBlend));
        }

        // The condition itself listens, so that a short sound is caught in the frame in which it
        // starts.
        Until(() =>
        {
            Listen();
            return heard.Count > 0;
        });
        for (int i = 0; i < 15; i++)
        {
            Run(0.02f);
            Listen();
        }
        (string clip, float place, float spatial) = Assert.Single(heard);
        Assert.Equal(("pistol", 1), (clip, spatial));
        Assert.Equal(side, place, 0.1f);
    }

    /// <summary>From beside the own player to the right.</summary>
    static ShotVisualPacket PistolShot(float side) =>
        new(Own.Transform.Position + new Vector2(side, 0), Vector2.UnitX, Vector2.UnitY, "Pistol", false, [], 1, [], []);

    [Fact]
    public void Drops_fly_where_a_shot_of_another_player_goes_into_water()
    {
        // The water is 1.6 high around a centre at 0.8, so its surface is at 1.6 and the shot from
        // height 4 straight down must cross it.
        Begin(new LevelPart(new(8, 0.8f), 0, "Building/Water") { size = new(3, 1.6f) });
        Join(Mirrored);
        Mirror();
        Assert.False(Splashes());
        others.Send(Mirrored, new ShotVisualPacket(new(8, 4), -Vector2.UnitY, Vector2.UnitX, "Pistol", false, [], 1, [], []));
        Until(Splashes);

        static bool Splashes() => Find.All<ParticleSystem>().Any(static drops => drops.Owner.Name.StartsWith("WaterSplash", StringComparison.Ordinal));
    }

    /// <summary>As on the device of the one who shot it. The wall ends it at 9 units.</summary>
    [Theory]
    [InlineData(false, 7, 9.5f)]
    [InlineData(true, -2, 0)]
    public void A_rocket_of_another_player_flies_past_whom_he_may_not_hurt(bool mayHurt, float least, float most)
    {
        // The rocket starts 6 units left of the own player. If it may hurt him it ends at his
        // body, between -2 and 0; if not, it passes him and reaches the wall.
        rules.Pvp = mayHurt;
        Begin(new LevelPart(new(10, 3), 0, "Building/WhiteTile") { size = new(2, 6) });
        Join(Mirrored);
        Mirror();
        others.Send(Mirrored, PistolShot(-6) with { WeaponSprite = "Rocket launcher" });
        SceneObject? rocket = null;
        Until(() => (rocket = Find.All<RocketProjectile>(includeInactive: true).SingleOrDefault()?.Owner) != null);
        float end = float.NegativeInfinity;
        // The sprite is hidden at the impact while the object stays, because its smoke still hangs
        // on it. So end keeps the last place where the rocket was seen.
        while (rocket!.Get<SpriteRenderer>()!.IsActive)
        {
            end = rocket.Transform.Position.X - Own.Transform.Position.X;
            Run(0.02f);
        }
        Assert.InRange(end, least, most);
        Assert.True(Find.All<ParticleSystem>().Any(trail => trail.Owner == rocket), "Its smoke is gone with it.");
    }

    [Fact]
    public void A_barrel_that_another_player_shoots_burns_at_the_host()
    {
        Begin(new LevelPart(new(12, 0.8f), 0, "Building/ExplodingBarrel"));
        Join(Mirrored);
        Mirror();
        CrateScript barrel = Find.All<CrateScript>().Single();
        // Several hits on the same barrel must still light only one fire, which the last line
        // checks.
        for (int i = 0; i < 3; i++) others.Send(Mirrored, PistolShot(2));
        Until(() => barrel.GetInChildren<FireScript>() != null);
        Run(0.2f);
        Assert.Single(barrel.GetAllInChildren<FireScript>());
    }

    /// <summary>What may not get lost goes to each player by himself, all else as one copy for all.</summary>
    [Theory]
    [InlineData("Crate", 0)]
    [InlineData("ExplodingBarrel", Host)]
    public void The_host_is_sure_to_hear_of_a_shot_that_lights_a_barrel(string thing, int target)
    {
        BeginAsGuest(new LevelPart(new(5, 0.8f), 0, "Building/" + thing));
        Own.Arm(Resources.Load<WeaponPreset>("Weapons/Pistol")!);
        for (int i = 0; i < 50; i++)
        {
            // The place on the screen depends on the camera, so the aim is set anew in each of the
            // 50 frames before the shot.
            ScriptedInput.Point(Camera.Main!.WorldToScreen(Find.All<CrateScript>().Single().Transform.Position));
            Run(0.02f);
        }
        Own.weapon.Shoot();
        Assert.Equal(target, others.Expect(PacketType.ShotVisual).Target);
    }

    [Fact]
    public void Whoever_claims_a_hundred_explosions_stops_nobody()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        int explosions = 0;
        const int place = 100;
        ExplosionHooks.Explosion.Attach(place, end: (ref _, _, ref _) => explosions++);
        for (int i = 0; i < 100; i++) others.Send(Mirrored, new ProjectileImpactPacket(new(50, 1), "Rocket launcher", default));
        Until(() => explosions > 0);
        // The hundred impacts are already sent, yet each frame may work off just one. RunFrame is
        // used because the count must be taken after every single frame.
        for (int frame = 0; frame < 20; frame++)
        {
            int before = explosions;
            Loop.RunFrame(0.02f);
            Assert.Equal(before + 1, explosions);
        }
        // Hooks outlast the test, so the counter has to be taken off.
        ExplosionHooks.Explosion.Detach(place);
    }
}
