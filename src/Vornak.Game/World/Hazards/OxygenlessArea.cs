namespace Vornak.World;

/// <summary>There is nothing to breathe here.</summary>
public sealed class OxygenlessArea : Component
{
    /// <summary>Frames that the loss of breath goes on after leaving.</summary>
    const byte Aftermath = 30;

    protected override void TriggerStays(Collider other)
    {
        if (other.Get<BodyScript>() is { } body) body.forcedOxyLoss = Aftermath;
        if (other.Get<LimbScript>() is { isCritical: true } limb) limb.body.forcedOxyLoss = Aftermath;
    }
}
