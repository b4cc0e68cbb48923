/*
 * Stages a cut at the limb's own place: sounds, gibs, tinted lumps and a camera splash. Sever
 * reaches Spill after the joints are gone and health is set; ShowCut does so only when blood is
 * wanted. Both call it before they remove this component, whose Transform gives the place. The
 * body's isRobot and this cut's lethal and doDeHead choose what appears.
 */
namespace Vornak.Body;

// What flies, drips and sounds when a limb comes off.
public sealed partial class DismemberManager
{
    /// <summary>Seconds that bleeding and lumps last.</summary>
    const float BleedingTime = 10, LumpTime = 120;

    /// <summary>From so near, blood reaches the camera.</summary>
    const float SplashDistance = 4;

    static readonly string[] tears = ["Sounds/dismember1", "Sounds/dismember2", "Sounds/dismember3"];

    void Spill()
    {
        Vector2 place = Transform.Position;
        if (body.isRobot) Play("Sounds/robotDismember");
        else
        {
            Play(Chance.Of(tears));
            Play("Sounds/bloodDrip", body.Transform);
            Template.Named("Spawnables/BloodSplashGoreBleed").Create(Transform).Remove(BleedingTime);
            // The head bursts only if both flags are set; doDeHead without lethal spills neither
            // head nor guts.
            if (doDeHead && lethal) BurstHead(place);
            else if (lethal) Template.Named("Spawnables/GutGib").Create(place);
        }
        body.DropFur();
        // Robots leave lumps too, tinted with their own bloodColor, but never splash the camera.
        SceneObject lumps = Template.Named("Spawnables/GoreChunk").Create(place);
        lumps.Remove(LumpTime);
        foreach (ParticleSystem part in lumps.GetAllInChildren<ParticleSystem>()) part.Color = body.bloodColor;
        foreach (BleedParticle part in lumps.GetAllInChildren<BleedParticle>()) part.color = body.bloodColor;
        if (!body.isRobot) SplashCamera(place);
    }

    void Play(string clip, Transform? follow = null) =>
        Sound.Play(Resources.Load<AudioClip>(clip), Transform.Position, pitchShift: false, follow: follow);

    void BurstHead(Vector2 place)
    {
        // The draw happens once, before the loop: one or two eyes, equally likely.
        for (int eyes = Chance.Happens(0.5f) ? 2 : 1; eyes > 0; eyes--)
        {
            SceneObject eye = Template.Named("Spawnables/EyeGib").Create(place);
            IReadOnlyList<Sprite> ofSpecies = ResourceManager.main.characterEyes;
            // A goreId past the end of the list keeps the template's own sprites.
            if (body.goreId < ofSpecies.Count) eye.Get<ParticleSystem>()!.Sprites = [ofSpecies[body.goreId]];
        }
        Template.Named(Chance.Happens(0.1f) ? "Spawnables/BrainGib" : "Spawnables/BrainDestroyGib").Create(place);
    }

    void SplashCamera(Vector2 place)
    {
        // At exactly SplashDistance nothing reaches the camera any more.
        if (CameraFollow.cam is not { } camera || camera == null || camera.DistanceFromCam(place.X, place.Y) >= SplashDistance) return;
        camera.AddRot(Chance.Range(-2.5f, 2.5f));
        camera.AddOffset(Chance.Range(-0.5f, 0.5f), Chance.Range(-0.5f, 0.5f));
        camera.CreateBloodSplat(place.X, place.Y, body.bloodColor);
    }
}
