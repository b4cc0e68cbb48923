namespace Vornak.Weapons;

/// <summary>Shows the two weapons on the back that are not in hand.</summary>
public sealed class WeaponBackShow : Component
{
    public BodyScript body = null!;
    public SpriteRenderer sprite1 = null!, sprite2 = null!;
    /// <summary>Only the player's body shows them.</summary>
    public bool active;

    protected override void Started()
    {
        body = Get<BodyScript>()!;
        body.OnWeaponChanged.Add(WepChanged);
        if (!active) sprite1.Sprite = sprite2.Sprite = null;
        WepChanged();
    }

    public void WepChanged()
    {
        BackShowCall call = new() { Show = this };
        WeaponHooks.BackShow.Run(ref call, static (ref c) => c.Show.ShowSpares());
    }

    void ShowSpares()
    {
        if (!active || body.currentWeapon is < 0 or > 2) return;
        sprite1.Sprite = body.weapons[body.currentWeapon == 0 ? 1 : 0]?.sprite;
        sprite2.Sprite = body.weapons[body.currentWeapon == 2 ? 1 : 2]?.sprite;
    }
}
