/*
 * Copies the sprites of the player's body into separate objects drawn with whiteMat, over a
 * backdrop and a splash. CoolDeathEffect sends AddSilhouette each sprite below the body's first
 * child that is active and not fully transparent. The copies are made even without a CameraFollow,
 * while backdrop and splash need one.
 */
namespace Vornak.Game;

/// <summary>The moment of the player's death: time stands still, everything is black but the body's white shape.</summary>
public sealed partial class GameManager
{
    const int SilhouetteOrder = 10000;

    public Material whiteMat = null!;
    public Template deathBlackBack = null!, deathSplash = null!;

    public void CoolDeathEffect()
    {
        Time.Scale = 0;
        Get<AudioSource>()?.Play();
        CameraFollow? camera = CameraFollow.cam;
        // Comes before the backdrop, which is placed at the camera's position.
        camera?.CenterToPlayer();
        Transform body = player.bodyScript.Transform;
        foreach (SpriteRenderer sprite in body.Child(0).Owner.GetAllInChildren<SpriteRenderer>())
            if (sprite.IsActive && sprite.Color.A > 0) AddSilhouette(sprite);
        if (camera == null) return;
        deathBlackBack.Create(camera.Transform.Position);
        deathSplash.Create(body.Position, Chance.Range(0f, 360f)).Transform.LocalScale = new(Chance.Range(0.7f, 1f));
        // What stuck to the picture goes; the backdrop stays.
        for (int i = 1; i < camera.Transform.ChildCount; i++) camera.Transform.Child(i).Owner.Remove();
    }

    void AddSilhouette(SpriteRenderer source)
    {
        SceneObject made = EngineCalls.NewObject.Call("LimbDeathSprite", typeof(SpriteRenderer), typeof(DelIfTimeScale));
        made.Transform.SetPose(source.Transform.Position, source.Transform.Angle);
        // The copy is not put under the limb's parents, so it takes their scaling along as world
        // scale.
        made.Transform.LocalScale = source.Transform.WorldScale;
        SpriteRenderer sprite = made.Get<SpriteRenderer>()!;
        sprite.Sprite = source.Sprite;
        sprite.Material = whiteMat;
        (sprite.SortingLayer, sprite.Order) = (SortingLayer.Foreground, SilhouetteOrder);
    }
}
