namespace Vornak.Body;

/// <summary>What a shot, a kick, a fall or a flame does to a body.</summary>
/// <param name="Damage">Health that it takes anywhere.</param>
public readonly record struct Blow(float Damage, float Stamina = 0)
{
    public bool IsCritical { get; init; }

    /// <summary>Health that it takes beyond that, as the limb is critical.</summary>
    public float CriticalDamage { get; init; }

    /// <summary>Seconds that it adds to those for which the body lies. Null for a blow that throws down nobody but the dying.</summary>
    public float? Shock { get; init; }

    public float Health => Damage + CriticalDamage;
}
