/*
 * Gives ammunition to whoever uses the box: Begin hands Use to a StationRuntime on the same
 * object, which settles who may use it and then calls back.
 */
using Vornak.Engine.Audio;
using Vornak.Player;

namespace Vornak.Online;

public sealed class AmmoBoxData
{
    public int ammoType, amount = 30, oneTimeUse;

    /// <summary>Seconds.</summary>
    public int cooldown = 30;
}

public sealed class AmmoBoxRuntime : CustomPropRuntime<AmmoBoxData>
{
    internal const int MostAmount = 999_999;

    private protected override void Begin(Vector2 size)
    {
        PropPicture.Show(Owner, "world/ammo-box");
        Owner.Add<StationRuntime>().Configure(data.oneTimeUse > 0, data.cooldown, 0.8f, Use);
    }

    void Use(BodyScript? body, bool isOwn)
    {
        Sound.Play(Resources.Load<AudioClip>("Sounds/SmgReload1"), Transform.Position, pitchShift: false);
        // The sound plays whoever used the box; only the device of that player goes on to add
        // ammunition.
        if (!isOwn || body is not { isAlive: true }) return;
        // An amount of 0 or less still gives 1, and a type of 7 counts as 3.
        LobbyAmmoRules.Add(body, Math.Clamp(data.ammoType, 0, 3), Math.Clamp(data.amount, 1, MostAmount));
        PlayerScript.player!.BodyAmmoChanged();
    }
}
