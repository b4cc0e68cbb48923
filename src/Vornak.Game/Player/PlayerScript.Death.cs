namespace Vornak.Player;

/// <summary>The player's body dies, and the player goes on in another.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Seconds for which enemies hold fire when the player comes back.</summary>
    const float Truce = 3;

    /// <summary>The body has died and no other was taken yet.</summary>
    public bool died;

    public void Listen(BodyScript body)
    {
        body.OnWeaponChanged.Add(BodyWeaponChanged);
        body.OnDeath.Add(OnDied);
        body.OnAmmoChanged.Add(BodyAmmoChanged);
    }

    public void StopListening(BodyScript body)
    {
        body.OnWeaponChanged.Remove(BodyWeaponChanged);
        body.OnDeath.Remove(OnDied);
        body.OnAmmoChanged.Remove(BodyAmmoChanged);
    }

    public void OnDied()
    {
        if (died) return;
        died = true;
        // Whoever runs on and falls while the results show needs no other body.
        if (missFinished) return;
        ShowFlatLine();
        Sound.Play(Resources.Load<AudioClip>("Sounds/FlatlineSound"), Vector2.Zero, twoDimensional: true, pitchShift: false);
        if (GameManager.main.swapAmount > 0)
        {
            GameManager.main.CoolDeathEffect();
            StartRoutine(ReenableCanvas());
        }
        Settings.SetInt("deaths", Settings.GetInt("deaths") + 1);
        if (GameManager.main.gameType != 0) return;
        ShowSwapsLeft(GameManager.main.swapAmount);
        if (GameManager.main.swapAmount > 0) { ScreenFXManager.main?.PreSwap(); return; }
        Sound.Play(Resources.Load<AudioClip>("Sounds/DeathBass"), Vector2.Zero, twoDimensional: true, pitchShift: false);
        ScreenFXManager.main?.PlayerDeath();
    }

    public void UnDie()
    {
        died = false;
        HideDeathScreen();
        if (GameManager.main.gameType != 0) return;
        foreach (AIScript brain in Find.All<AIScript>())
            if (brain.alerted) brain.HoldFire(Truce);
    }
}
