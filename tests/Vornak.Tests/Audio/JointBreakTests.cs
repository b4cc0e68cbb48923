/*
 * Tears a hinge joint with a sudden velocity of 300 against a break force of 500, after one quiet
 * frame has shown that nothing sounds yet.
 */
using Vornak.Audio;
using Vornak.Engine.Audio;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Audio;

public sealed class JointBreakTests
{
    [Fact]
    public void A_torn_joint_is_heard_once_at_its_place()
    {
        SceneList.Open("", static _ => { });
        SceneObject rope = new("Rope");
        rope.Transform.Position = new(7, 3);
        rope.Add<RigidBody>();
        rope.Add<HingeJoint>().BreakForce = 500;
        rope.Add<SoundOnJointBreak>().clip = AudioClip.FromSamples("snap", new short[AudioMixer.Rate], channels: 1);
        Loop.RunFrame(0.02f);
        Assert.Null(Find.First<AudioSource>());
        rope.Get<RigidBody>()!.Velocity = new(300, 0);
        // Five frames make 0.1 s, well within the one-second clip, so a second snap would still be
        // there to be counted.
        for (int i = 0; i < 5; i++) Loop.RunFrame(0.02f);
        AudioSource heard = Assert.Single(Find.All<AudioSource>());
        Assert.InRange(heard.Transform.Position.X, 6, 40);
        SceneList.Open("", static _ => { });
    }
}
