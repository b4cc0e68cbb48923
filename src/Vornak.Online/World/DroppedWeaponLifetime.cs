namespace Vornak.Online;

/// <summary>Ends a weapon that nobody wants. When the lobby closes, it stays.</summary>
public sealed class DroppedWeaponLifetime : Component
{
    const double Seconds = 60;

    double expiresAt;

    public void Begin() => expiresAt = Time.UnscaledNow + Seconds;

    protected override void Frame()
    {
        if (!MultiplayerSession.IsHosting) Remove();
        else if (Time.UnscaledNow >= expiresAt) Owner.Remove();
    }
}
