namespace Vornak.World;

/// <summary>Switches lamps off and on again each time its number is sent.</summary>
public sealed class LampSwitch : Component
{
    public int id;
    public PointLight[] lamps = [];

    /// <summary>Heard by name from whatever activates things.</summary>
    public void Activate(int sent)
    {
        if (sent != id) return;
        foreach (PointLight lamp in lamps)
            if (lamp != null) lamp.Active = !lamp.Active;
    }
}
