namespace Vornak.Player;

/// <summary>What the player hears through the ears of the body: explosions, water and weakness muffle the world.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Low-pass frequencies in hertz.</summary>
    const float UnderWater = 600, Unconscious = 850, Dying = 1380;

    /// <summary>Decibels that ringing ears take from everything else, and in a second: the blast itself is heard.</summary>
    const float RingingDip = 18, Deafening = 25;

    /// <summary>Below this much oxygen an alarm sounds.</summary>
    const float LastBreath = 3;

    /// <summary>Speed at which the wind is heard.</summary>
    const float WindSpeed = 7;

    public AudioSource tinnitus = null!, windSource = null!, heartbeatSource = null!;
    public AudioSource underwaterSource = null!, oxygenAlert = null!;

    /// <summary>What explosions did to the ears, 0 to 1, and how loud they ring from it.</summary>
    public float actTin, tinnitusAmount;

    /// <summary>Volume of the ringing that the player chose.</summary>
    public float tinVol;

    /// <summary>Low-pass frequencies of now and of the body's condition alone.</summary>
    public float cutoffFreq = AudioGroup.Open, maxFreq = AudioGroup.Open;

    void SetUpHearing()
    {
        tinVol = Settings.GetFloat("tinnitus");
        underwaterSource = Sound.AddLoop(Owner, Resources.Load<AudioClip>("Sounds/Underwater"), twoDimensional: true);
        oxygenAlert = Sound.AddLoop(Owner, Resources.Load<AudioClip>("Sounds/oxygenAlert"), twoDimensional: true);
        // Not even ringing ears miss the alarm.
        oxygenAlert.Group = AudioMixer.Default;
        underwaterSource.Play();
        oxygenAlert.Play();
    }

    void RingEars()
    {
        actTin = Maths.Clamp01(actTin - 0.25f * Time.Delta);
        tinnitusAmount = Maths.Clamp01(Maths.Lerp(tinnitusAmount, 2 * actTin, 3.5f * Time.Delta));
        tinnitus.Volume = tinnitusAmount * tinVol;
        bool rings = tinnitusAmount > 0.001f;
        if (rings && !tinnitus.IsPlaying) tinnitus.Play();
        if (!rings && tinnitus.IsPlaying) tinnitus.Stop();
        AudioGroup world = ResourceManager.main.mixer;
        world.SetFloat("OverallVolume", Math.Max(-RingingDip * tinnitusAmount, world.GetFloat("OverallVolume") - Deafening * Time.Delta));
    }

    void MuffleHearing()
    {
        float dt = Time.Delta;
        BodyScript body = bodyScript;
        underwaterSource.Volume = Maths.Lerp(underwaterSource.Volume, body.headInWater ? 1 : 0, 7 * dt);
        float water = body.headInWater ? UnderWater : AudioGroup.Open;
        float condition = body.isAlive && body.stamina < 0 ? Unconscious : body.health < body.dyingStateTreshold ? Dying : AudioGroup.Open;
        maxFreq = Maths.Lerp(maxFreq, condition, 3 * dt);
        cutoffFreq = Maths.Lerp(cutoffFreq, Math.Min(water, maxFreq), 7 * dt);
        ResourceManager.main.mixer.SetFloat("Cutoff", cutoffFreq);

        bool suffocates = body.oxygen < LastBreath && body.isAlive;
        oxygenAlert.Volume = suffocates ? 0.65f : 0;
        if (suffocates) oxygenAlert.Pitch = body.IsConsc() ? 1 : 1.15f;

        float wind = missFinished ? 0 : (body.lastMoveDir.Length() - WindSpeed) * 0.015f;
        windSource.Volume = Maths.Lerp(windSource.Volume, wind, 10 * dt);
    }
}
