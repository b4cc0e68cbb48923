/*
 * Holds the trigger for a single frame with each of three weapons and expects the whole effect of
 * the shot to be there when that frame ends. The test opens a scene, arms the player, aims at the
 * nearest other body and notes health and charge. It then fires and looks for damage, light,
 * tracer, sound, recoil, shake and an alerted enemy.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Weapons;

public class TriggerPullTests
{
    [Theory]
    [InlineData("Pistol")]
    [InlineData("AssaultRifle")]
    [InlineData("SniperRifle")]
    public void A_shot_is_seen_heard_and_felt_in_the_frame_in_which_the_trigger_goes(string weapon)
    {
        TestScenes.TryOpen("range");
        Played.Run(0.5f);
        BodyScript me = PlayerScript.player!.bodyScript;
        me.Arm(Resources.Load<WeaponPreset>(weapon)!);
        BodyScript target = Find.All<BodyScript>().Where(body => body != me).MinBy(body => Vector2.Distance(body.Transform.Position, me.Transform.Position))!;
        // Sixty frames make one second, in which the new weapon and the aim can settle before the
        // values to compare are read.
        for (int i = 0; i < 60; i++) Frame();
        PlayerScript player = PlayerScript.player!;
        float health = target.health, charge = player.slowmoBar;
        // Made last, so that the frame of the shot is the first one in which it can hear anything.
        BodyScript listener = Template.Named("Enemies/BaseEnemy").Create(me.Transform.Position - new Vector2(5, 0)).GetInChildren<BodyScript>()!;

        ScriptedInput.Hold(Key.Mouse0);
        Frame();
        ScriptedInput.Release(Key.Mouse0);

        Assert.True(target.health < health);
        Assert.Contains(Find.All<PointLight>(), light => Vector2.Distance(light.Transform.Position, me.gunTransform.Position) < 2);
        Assert.Contains(Find.All<LineRenderer>(), static line => line.Owner.Name.StartsWith("Tracer"));
        Assert.Contains(Find.All<AudioSource>(), source => source.IsPlaying && source.Clip == me.weapon.stats.fireSound);
        Assert.NotEmpty(Find.All<DamageNumber>());
        Assert.True(me.currentRecoil > 0);
        Assert.True(listener.Brain!.alerted && player.slowmoBar > charge);
        Assert.InRange(CameraFollow.cam!.screenShakeAmount, 0.1f, 0.28f);

        void Frame()
        {
            // Aimed anew before each frame, because the target and the camera may have moved in
            // the last one.
            ScriptedInput.Point(Camera.Main!.WorldToScreen(target.mainTorso.Transform.Position));
            Loop.RunFrame(1 / 60f);
        }
    }
}
