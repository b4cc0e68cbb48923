/*
 * Turns a press into a sent number. Activated runs Press through the ButtonPressed operation;
 * Press sends the id, clicks and, if the button works once, removes the component and reddens the
 * face.
 */
namespace Vornak.World;

/// <summary>A button on a wall. Its first child is the lit face.</summary>
public sealed class ButtonScript : Component, IFromLevel
{
    public int id;
    public bool activateOnce;
    public AudioClip? activateSound;

    public void TakeFrom(LevelPart part)
    {
        id = part.id;
        // Unless ButtonMode is replaced, an activId above 0 makes the button work once.
        TriggerHooks.ButtonMode.Call(this, part.activId);
    }

    /// <summary>Somebody presses it.</summary>
    public void Activated()
    {
        ButtonCall call = new() { Button = this };
        TriggerHooks.ButtonPressed.Run(ref call, static (ref c) => c.Button.Press());
    }

    void Press()
    {
        Act();
        if (activateOnce) UseUp();
    }

    internal void Act()
    {
        Activation.Send(id);
        Click();
    }

    internal void Click() => Sound.Play(activateSound, Transform.Position, pitchShift: false);

    internal void UseUp()
    {
        Remove();
        ShowUsed();
    }

    internal void ShowUsed()
    {
        // Needs a first child with both a sprite renderer and a light.
        SceneObject face = Transform.Child(0).Owner;
        face.Get<SpriteRenderer>()!.Sprite = Resources.Load<Sprite>("Spawnables/buttonInactive");
        face.Get<PointLight>()!.Color = new(1, 0, 0);
    }
}
