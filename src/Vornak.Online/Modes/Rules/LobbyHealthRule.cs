using Vornak.Player;

namespace Vornak.Online;

/// <summary>How much players can bear.</summary>
public static class LobbyHealthRule
{
    /// <summary>No single blow takes more, unless a body can bear more.</summary>
    const float MostDamage = 1000;

    public static float Clamp(float factor) => SettingRange.HealthFactor.Keep(factor);

    public static float ClampUniformHPValue(float value) => SettingRange.UHPValue.Keep(value);

    /// <summary>What others say about lost health, within reason.</summary>
    public static float ClampDamage(BodyScript? body, float amount) =>
        float.IsFinite(amount) ? Math.Clamp(amount, 0, body == null ? MostDamage : Math.Max(MostDamage, Math.Max(body.maxHealth, body.health) + 1)) : 0;

    /// <summary>The same factor twice changes nothing: a body remembers what it could bear by itself.</summary>
    public static void Apply(BodyScript body, float factor)
    {
        LobbyHealthFactorState own = body.Get<LobbyHealthFactorState>() ?? body.Owner.Add<LobbyHealthFactorState>();
        float most = MultiplayerSession.IsActive && MultiplayerSession.UniformHP ? ClampUniformHPValue(MultiplayerSession.UHPValue) : Clamp(factor) * VornTuner.Value(body, 0, own.BaseMaxHealth);
        Bear(body, most, own.BaseMaxHealth, own.BaseDyingStateThreshold);
    }

    /// <param name="own">What it can bear by itself, and below what it then stays down.</param>
    internal static void Bear(BodyScript body, float most, float own, float ownThreshold)
    {
        // A rule that comes in the middle of play would else leave everybody near death.
        float growth = Math.Max(1, most / body.maxHealth);
        body.health *= growth;
        body.stamina *= growth;
        body.maxHealth = most;
        // Whoever has lost a leg lies for good.
        if (!body.noLegs) body.dyingStateTreshold = ownThreshold * (most / own);
        body.stamina = Math.Min(body.stamina, most);
        if (body.health <= most) return;
        body.health = most;
        // No blow: the picture's edge stays as it is.
        if (PlayerScript.player?.bloodBars is { } bars && bars.body == body) bars.prevHealth = most;
    }

    public static void RestoreFull(BodyScript body)
    {
        Apply(body, MultiplayerSession.HealthFactor);
        body.health = body.stamina = body.maxHealth;
        if (PlayerScript.player is { } player && player.bodyScript == body) player.curHealthShow = player.curStaminaShow = body.maxHealth;
    }
}

/// <summary>What a body can bear by itself; gives it back when the lobby is left.</summary>
sealed class LobbyHealthFactorState : Component
{
    BodyScript body = null!;

    public float BaseMaxHealth { get; private set; }
    public float BaseDyingStateThreshold { get; private set; }

    protected override void Created()
    {
        body = Get<BodyScript>()!;
        (BaseMaxHealth, BaseDyingStateThreshold) = (body.maxHealth, body.dyingStateTreshold);
    }

    protected override void Frame()
    {
        if (MultiplayerSession.IsActive) return;
        LobbyHealthRule.Apply(body, 1);
        Remove();
    }
}
