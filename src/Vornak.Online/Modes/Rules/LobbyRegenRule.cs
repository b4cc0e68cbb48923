namespace Vornak.Online;

/// <summary>How fast players recover.</summary>
public static class LobbyRegenRule
{
    public static float Clamp(float factor) => SettingRange.RegenFactor.Keep(factor);

    /// <summary>Once a frame: the game changes what a body has by itself.</summary>
    public static void Apply(BodyScript body, float factor)
    {
        LobbyRegenFactorState own = body.Get<LobbyRegenFactorState>() ?? body.Owner.Add<LobbyRegenFactorState>();
        if (body.healthRegen != own.AppliedHealthRegen) own.BaseHealthRegen = body.healthRegen;
        body.healthRegen = own.AppliedHealthRegen = VornTuner.Value(body, 1, own.BaseHealthRegen) * (MultiplayerSession.PropHuntEnabled ? 0 : Clamp(factor));
    }
}

/// <summary>How fast a body recovers by itself; gives it back when the lobby is left.</summary>
sealed class LobbyRegenFactorState : Component
{
    public float BaseHealthRegen, AppliedHealthRegen = float.NaN;

    protected override void Frame()
    {
        if (MultiplayerSession.IsActive) return;
        LobbyRegenRule.Apply(Get<BodyScript>()!, 1);
        Remove();
    }
}
