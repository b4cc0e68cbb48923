namespace Vornak.Player;

/// <summary>
/// Picture and sound near a body swim the more, the less health it has, until its death clears them at one blow. Sits below
/// the body, beside a sound that goes on and the volume that changes the picture.
/// </summary>
public sealed class TutorialDistortion : Component
{
    AudioSource source = null!;
    BodyScript body = null!;
    PostVolume vol = null!;

    protected override void Started()
    {
        source = Get<AudioSource>()!;
        body = GetInParents<BodyScript>()!;
        vol = Get<PostVolume>()!;
    }

    protected override void Frame()
    {
        float left = body.health / body.maxHealth;
        source.Volume = 1 - left;
        vol.Weight = (1.4f - left) * 0.4f;
        if (!body.isAlive) End();
    }

    void End()
    {
        Owner.Remove();
        NewMusicManager.main?.intensity = 1;
        Sound.Play(Resources.Load<AudioClip>("Sounds/deathBass"), Transform.Position, twoDimensional: true, pitchShift: false);
        if (ScreenFXManager.main is not { } effects) return;
        effects.bonusSat = 1;
        effects.contrastAmount += 100;
    }
}
