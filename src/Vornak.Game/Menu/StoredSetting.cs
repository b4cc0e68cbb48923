using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>Keeps a setting as the slider or toggle on the same object shows it, and shows it as it is stored.</summary>
public sealed class StoredSetting : Component
{
    public string key = "";

    protected override void Started()
    {
        if (Get<Toggle>() is { } toggle)
        {
            toggle.SetQuietly(Settings.GetInt(key) > 0);
            toggle.Changed.Add(isOn => Settings.SetInt(key, isOn ? 1 : 0));
        }
        if (Get<Slider>() is not { } slider) return;
        if (slider.WholeNumbers)
        {
            slider.SetQuietly(Settings.GetInt(key));
            slider.Changed.Add(value => Settings.SetInt(key, Maths.Round(value)));
        }
        else
        {
            slider.SetQuietly(Settings.GetFloat(key));
            slider.Changed.Add(value => Settings.SetFloat(key, value));
        }
    }
}
