using Vornak.Engine.Interface;

namespace Vornak.Audio;

/// <summary>The click of the menu control on the same object.</summary>
public sealed class ButtonSound : Component
{
    public AudioClip? sound;

    /// <summary>Seconds until a change of value is heard again. Menus set their values while they open.</summary>
    public float cooldown = 0.5f;

    /// <summary>To every control of a menu.</summary>
    public static void AddBelow(SceneObject menu, AudioClip? sound)
    {
        foreach (Control control in menu.GetAllInChildren<Control>(includeInactive: true)) control.Owner.Add<ButtonSound>().sound = sound;
    }

    protected override void Started()
    {
        if (Get<Button>() is { } button) button.Clicked.Add(DoSound);
        if (Get<Toggle>() is { } toggle) toggle.Changed.Add(DoSoundBool);
        if (Get<Slider>() is { } slider) slider.Changed.Add(DoSoundFloat);
    }

    // Menus live on while the world is paused.
    protected override void Frame() => cooldown -= Time.UnscaledDelta;

    public void DoSound() => Sound.PlayInterface(sound);
    public void DoSoundBool(bool yes) => DoSoundAgainAfter(0.05f);
    public void DoSoundFloat(float yes) => DoSoundAgainAfter(0.07f);

    void DoSoundAgainAfter(float seconds)
    {
        if (cooldown >= 0) return;
        DoSound();
        cooldown = seconds;
    }
}
