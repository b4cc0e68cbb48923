/*
 * Plays the body's footsteps, breath and cries at its place in the world. Step, grunt and scream
 * each run through a hook in BodyHooks, which gets the private method as its action and the body
 * inside a BodyCall; breath is played directly. A grunt keeps the result of its cry in screamTime,
 * which the frame counts down while the body is on screen.
 */
namespace Vornak.Body;

// Footsteps, breath and voice.
public sealed partial class BodyScript
{
    public void DoStepSound()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.StepSound.Run(ref call, static (ref c) => c.Body.StepOn(c.Body.currentSurface));
    }

    void StepOn(SType surface)
    {
        // Only a body in full control and on its own feet is heard stepping.
        if (controlState != RagdollState.FullControl || inVehicle) return;
        Sound.Play(ResourceManager.main.FootSound(surface), Transform.Position, twoDimensional: isPlayer, volume: 0.6f);
        if (surface == SType.Snow)
            Spawn("Spawnables/SnowParticle", Transform.Position - new Vector2(0, GetFullColliderSize().Y / 2), 1);
    }

    public void DoBreathNoise()
    {
        // The first case that fits wins, so a corpse stays at 0.1 whatever its oxygen. With low
        // health, stamina at a quarter of maxHealth gives 0.15.
        float volume = !isAlive ? 0.1f
            : oxygen < 28 ? 0.35f
            : health / maxHealth < 0.5f ? Maths.Lerp(0.3f, 0, 2 * stamina / maxHealth)
            : 0;
        if (volume > 0)
            Sound.Play(Chance.Of(ResourceManager.main.breathNoises), Transform.Position, pitchShift: false, follow: Transform,
                volume: volume, pitch: gaspPitch);
    }

    /// <summary>A cry of pain, unless the last one still sounds.</summary>
    public void DoGrunt()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.Grunt.Run(ref call, static (ref c) => c.Body.Grunt());
    }

    void Grunt()
    {
        if (screamTime < 0 && IsConsc() && CanCry(painNoises)) screamTime = Cry(painNoises);
    }

    /// <summary>A cry of death.</summary>
    public void DoScream()
    {
        BodyCall call = new() { Body = this };
        BodyHooks.Scream.Run(ref call, static (ref c) => c.Body.Scream());
    }

    void Scream()
    {
        // Unlike a grunt, this neither waits for screamTime nor needs consciousness.
        if (CanCry(deathNoises)) Cry(deathNoises);
    }

    /// <summary>
    /// The count is checked because Cry must have a clip to choose.
    /// </summary>
    static bool CanCry(List<AudioClip> cries) => GameManager.main.whinesEnabled && cries.Count > 0;

    float Cry(List<AudioClip> cries) =>
        Sound.Play(Chance.Of(cries), headTransform.Position, pitchShift: false, follow: headTransform, pitch: voicePitch);

    void PlayHere(string clip) => Sound.Play(Resources.Load<AudioClip>(clip), Transform.Position);

    /// <summary>A short-lived copy of a template, standing in the world.</summary>
    static SceneObject? Spawn(string template, Vector2 position, float seconds) =>
        Resources.Load<Template>(template)?.Show(position, 0, seconds);
}
