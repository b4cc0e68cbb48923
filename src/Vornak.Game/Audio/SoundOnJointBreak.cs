namespace Vornak.Audio;

/// <summary>What a rope, a fence or a railing sounds like when it tears.</summary>
public sealed class SoundOnJointBreak : Component
{
    public AudioClip? clip;

    protected override void JointBroke(Joint joint) => Sound.Play(clip, Transform.Position);
}
