/*
 * Compares the body of the own player with the puppet that grows from his own packets, sent back
 * as those of the peer Mirrored. A test calls Begin, then Join for the peer, then Mirror, after
 * which Puppet can be used. Packets sent by hand go through others, and snapshots among them take
 * the next number of the shared sequence. Until waits for something that must happen, while Run
 * lets a fixed span of game time pass.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Net;
using Vornak.Online;
using Vornak.Tests.Session;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Players;

/// <summary>The others do what the own player does: what he sends comes back under their numbers.</summary>
public sealed class PuppetTests : MirrorGame
{
    [Theory]
    [InlineData("with a second weapon"), InlineData("facing left"), InlineData("lying"), InlineData("dead"), InlineData("without an arm"), InlineData("burning")]
    public void A_puppet_looks_like_its_player(string how)
    {
        Begin();
        Join(Mirrored);
        if (how == "with a second weapon")
        {
            (Own.weapons[1], Own.weaponAmmos[1]) = (Resources.Load<WeaponPreset>("Weapons/AssaultRifle"), 7);
            Own.ChangeWeapon(1);
        }
        else if (how == "facing left")
        {
            ScriptedInput.Hold(Key.A);
            Run(0.5f);
            ScriptedInput.Release(Key.A);
        }
        else if (how == "lying")
        {
            // Long enough that he is still down after the run of 4 below and while he is mirrored.
            Own.shockTime = 100;
            Own.EnterHalfControl();
        }
        else if (how == "dead") Own.health = -1000;
        else if (how == "burning") FireScript.Light(Own.limbs[BodyScript.Chest].Owner, Own.limbs[BodyScript.Chest].Transform.Position).fuel = 100;
        else if (how == "without an arm")
            Own.GetAllInChildren<DismemberManager>().First(static cut => cut.Get<LimbScript>()!.limbType == LimbScript.Arm).currentDamage = 1e6f;
        // Health, damage and fire were only set above; the game needs some frames to turn them
        // into a fallen, maimed or burning body.
        Run(4);
        // The look is taken before Mirror, because the game goes on meanwhile and the own body may
        // move.
        Dictionary<string, Look> look = LookOf(Own);
        int bleeding = Find.All<BleedParticle>().Length;
        Mirror();
        AssertAlike(look, LookOf(Puppet!));
        // The puppet of a burning player has a fire on its chest, but an inactive one. The pattern
        // is also false if there is no fire, which is what the other cases expect.
        Assert.Equal(how == "burning", Puppet!.limbs[BodyScript.Chest].GetInChildren<FireScript>() is { Active: false });
        Assert.True(Find.All<BleedParticle>().Length <= bleeding, "Old wounds bleed.");
        Assert.Equal((Own.isAlive, Own.controlState, Own.unarmed, Own.weapon.stats, Own.weapon.ammo),
            (Puppet!.isAlive, Puppet.controlState, Puppet.unarmed, Puppet.weapon.stats, Puppet.weapon.ammo));
    }

    [Fact]
    public void Bullet_holes_are_where_its_player_has_them()
    {
        Begin();
        Join(Mirrored);
        Own.Arm(Resources.Load<WeaponPreset>("Weapons/Pistol")!);
        // Two holes in the same spot of the chest and one in another limb: equal holes must not be
        // merged, so three are expected.
        foreach (int limb in (int[])[BodyScript.Chest, BodyScript.Chest, 3]) Own.weapon.DoWound(Own.limbs[limb], Own.limbs[limb].Transform.Position, Vector2.UnitX, null);
        Mirror();
        others.Send(Mirrored, new BulletHolesPacket(0, BulletHoles.In(Own)));
        // Waits only for the first hole and then compares all of them, so one packet has to bring
        // them together.
        Until(static () => BulletHoles.In(Puppet!).Length > 0);
        Assert.Equal(3, BulletHoles.In(Own).Length);
        Assert.Equal(BulletHoles.In(Own), BulletHoles.In(Puppet!));
    }

    [Theory]
    [InlineData("CrystalEnemy"), InlineData("VelvetEnemy"), InlineData("RobotEnemy"), InlineData("AnglerEnemy")]
    public void So_does_one_of_another_species(string species)
    {
        // Must be set before Begin, so that the own player starts as this species; Join then tells
        // the same prefab for the peer.
        Settings.SetText("charPrefab", $"Enemies/{species}");
        Begin();
        Join(Mirrored, LocalPlayerReplication.CharacterPrefab);
        Run(1);
        Dictionary<string, Look> look = LookOf(Own);
        Mirror();
        AssertAlike(look, LookOf(Puppet!));
        Assert.Equal(Own.speciesName, Puppet!.speciesName);
    }

    [Fact]
    public void Each_step_is_told_once_and_heard_where_it_was_made()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        // Throws away the sounds told so far, so that the count below starts at zero.
        ToldUntilCry();
        int steps = 0;
        const int place = 100;
        // Counts only the steps of the own body, since the puppet's pass through the same hook.
        // The number of the place is needed again to detach.
        BodyHooks.StepSound.Attach(place, end: (ref call, _, ref _) => steps += call.Body == Own ? 1 : 0);
        ScriptedInput.Hold(Key.D);
        Run(3);
        ScriptedInput.Release(Key.D);
        Run(0.5f);
        BodyHooks.StepSound.Detach(place);
        List<PlayerSoundPacket> told = ToldUntilCry();
        PlayerSoundPacket[] footsteps = [.. told.Where(static sound => sound.SoundId >= PlayerSoundIds.Footstep)];
        // Without this range, no steps and no packets would also count as equal.
        Assert.InRange(steps, 5, 30);
        Assert.Equal(steps, footsteps.Length);
        // Lets the own steps fade first. Otherwise a source still playing at that position could
        // be taken for the one sent back.
        Run(2);
        Assert.DoesNotContain(Sounding(), source => source.Transform.Position == footsteps[0].Position);
        others.Send(Mirrored, footsteps[0]);
        others.Send(Mirrored, told[^1]);
        Until(() => Sounding().Any(source => source.Transform.Position == footsteps[0].Position && source.SpatialBlend == 1));
        // The last sound told is the cry. It must be played with a clip of the puppet's own, not
        // just any.
        Until(() => Sounding().Any(static source => Puppet!.deathNoises.Contains(source.Clip!)));
    }

    [Fact]
    public void Sounds_from_before_a_player_had_a_body_are_over()
    {
        Begin();
        Join(Mirrored);
        // In this scene the peer has no body from which the sound could come. Back in the level it
        // must not be made up for.
        SceneLoader.Ensure().LoadScene("LevelSelect");
        Until(static () => SceneList.Current.Name == "LevelSelect" && !SceneLoader.main!.isLoading);
        others.Tell(Mirrored, new PlayerSoundPacket(PlayerSoundIds.Kick, default, 64, 64));
        Run(0.1f);
        Play();
        Assert.DoesNotContain(Sounding(), static source => source.Clip!.Name == "Kick");
    }

    /// <summary>All sounds since the last time.</summary>
    List<PlayerSoundPacket> ToldUntilCry()
    {
        // The cry serves as an end mark: packets are read in order until one has 0x11 in the top
        // byte of its id, and that one is last in the list.
        Own.DoScream();
        List<PlayerSoundPacket> told = [];
        do
        {
            PacketReader fields = others.Expect(PacketType.PlayerSound).Fields;
            told.Add(PlayerSoundPacket.Read(ref fields));
        }
        while (told[^1].SoundId >> 24 != 0x11);
        return told;
    }

    static IEnumerable<AudioSource> Sounding() => Find.All<AudioSource>().Where(static source => source.IsPlaying);

    [Fact]
    public void What_makes_no_sense_changes_nothing()
    {
        Begin();
        PlayerSnapshotPacket good = LocalPlayerReplication.Serialize(1, Own);
        // Names of nothing, of things that are no character, a path out of the folder, and an
        // empty one: none may lead to a body, though the snapshot itself is good.
        foreach (string character in (string[])["Enemies/Nobody", "Building/Crate", "../Enemies/BaseEnemy", "Enemies/AllyMarker", ""])
        {
            Join(Mirrored, character);
            others.Send(Mirrored, good with { Sequence = ++sequence });
            // Nothing is supposed to happen, so there is nothing to wait for with Until. The pause
            // gives the packet real time to arrive before the frames run.
            Thread.Sleep(50);
            Run(0.1f);
            Assert.Null(Puppet);
        }
        Join(Mirrored);
        Mirror();
        Dictionary<string, Look> look = LookOf(Puppet!);
        PlayerStatePacket state = new LocalPlayerReplication().SerializeState(Own, 0);
        PlayerSnapshotPose nowhere = new(float.NaN, float.PositiveInfinity, 0);
        // Each packet has one kind of nonsense and a fresh sequence number, so that an old number
        // cannot be why it has no effect.
        others.Send(Mirrored, good with { Sequence = ++sequence, Body = nowhere });
        others.Send(Mirrored, good with { Sequence = ++sequence, ArmsTransform = nowhere, GunTransform = nowhere, Tails = [new(float.NaN, 0, 0, false, [])] });
        others.Send(Mirrored, state with { Health = float.NaN, CharacterScale = float.NaN, ControlState = 200, WeaponSlot = 900, WeaponAmmo = -5, IsAlive = true });
        others.Send(Mirrored, state with { InventorySpriteIds = new ulong[65], InventoryChanged = true });
        Thread.Sleep(50);
        Run(0.5f);
        // Comparisons with NaN are false, so a NaN that got through to health or scale fails here
        // as well.
        Assert.True(Puppet!.health > 0 && Puppet.characterScale == 1 && Puppet.weapons.Count < 65);
        // The highest limb must stay where it was, within 0.05; a body thrown away or collapsed by
        // the bad poses would show here.
        Assert.Equal(look.Values.Select(static l => l.Position).Max(static p => p.Y), LookOf(Puppet).Values.Max(static l => l.Position.Y), 0.05f);
        Assert.NotNull(PlayerSoundIds.Clip(PlayerSoundIds.Footstep | 64, Puppet));
    }

    [Fact]
    public void Who_comes_back_from_death_has_his_name_from_the_first_moment()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        // Taken while he lives, so the same state can later bring him back.
        PlayerStatePacket state = new LocalPlayerReplication().SerializeState(Own, 0);
        others.Send(Mirrored, state with { IsAlive = false });
        Until(static () => Puppet is { isAlive: false });
        others.Send(Mirrored, state);
        // The word that he lives again removes the dead puppet. A new one comes only with the next
        // snapshot.
        Until(static () => Puppet == null);
        others.Send(Mirrored, LocalPlayerReplication.Serialize(++sequence, Own));
        Until(static () => Puppet != null);
        // No frame runs between the appearance of the body and this check, so a name that arrives
        // later would fail.
        Assert.Equal("Ben", NetworkAvatarManager.ReplicaForBody(Puppet)!.remoteName);
    }

    [Fact]
    public void Who_leaves_leaves_nothing_behind()
    {
        Begin();
        int before = 0;
        for (int time = 0; time < 100; time++)
        {
            ushort id = (ushort)(2 + time);
            Join(id);
            // Sequence 1 is enough each time, as each round has a new id.
            others.Send(id, LocalPlayerReplication.Serialize(1, Own));
            Until(() => NetworkAvatarManager.RemoteBodyForPeer(id) != null);
            others.Send(id, DisconnectPacket.ClientClosed());
            Until(() => !MultiplayerSession.HasPeer(id));
            Run(0.1f);
            // The first rounds may create things that are kept and used again. After the sixth,
            // the count, with inactive components included, must not grow any more.
            if (time == 5) before = Find.All<Component>(includeInactive: true).Length;
        }
        Assert.InRange(Find.All<Component>(includeInactive: true).Length, 0, before);
    }

    [Fact]
    public void Addons_get_the_bodies_of_all_players()
    {
        Begin();
        Join(Mirrored);
        Mirror();
        Assert.Same(Puppet!, VornakMultiplayer.MultiplayerApi.GetPlayerBody(Mirrored));
        // The own player has number 1 here, and 0 belongs to nobody.
        Assert.Same(Own, VornakMultiplayer.MultiplayerApi.GetPlayerBody(1));
        Assert.Null(VornakMultiplayer.MultiplayerApi.GetPlayerBody(0));
    }
}
