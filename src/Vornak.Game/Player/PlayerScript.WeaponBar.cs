using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>Weapons and cartridges on screen.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Spare cartridges of each type that are worth having.</summary>
    static readonly float[] plenty = [50, 30, 15, 100, 3];

    const float OffScreen = 100000000;

    static readonly Color idle = new(0.7f, 0.7f, 0.7f), absent = new(0.5f, 0.5f, 0.5f);

    /// <summary>Two weapons feed on the same cartridges.</summary>
    static readonly Color shared = new(1, 100 / 255f, 100 / 255f);

    /// <summary>Canvas units from the right edge to the middle of the shown and the hidden panel, and from the middle down.</summary>
    static readonly Vector2 ammoShown = new(-59.342f, -274.39f), ammoHidden = new(150, -274.39f);

    /// <summary>Room for pictures in a slot, in canvas units.</summary>
    static readonly Vector2 weaponRoom = new(104, 40), cartridgeRoom = new(12, 15);

    /// <summary>One for each weapon slot.</summary>
    public Image[] weaponImgs = [], weaponBackImgs = [], wepAmmoTypeImg = [];
    public Sprite emptyWep = null!, emptyAmmo = null!;
    /// <summary>Marks the weapon in hand.</summary>
    public Box curWeaponMenu = null!;
    public Label weaponNameText = null!, ammoText = null!, maxAmmoText = null!;

    /// <summary>One for each type of cartridge.</summary>
    public Sprite[] ammoImages = [];
    public Image[] ammoAmountImages = [];
    public List<Label> ammoTexts = [];
    public Box ammoTrans = null!;
    /// <summary>Seconds that the panel of cartridges stays.</summary>
    public float ammoShowTime;

    public Image reloadBar = null!;
    /// <summary>0 to 1.</summary>
    public float reloadProgress;
    public SceneObject reloadText = null!;

    // ---- When something changed ----

    public void BodyWeaponChanged()
    {
        BodyScript body = bodyScript;
        for (int i = 0; i < weaponImgs.Length; i++)
        {
            WeaponPreset? preset = body.weapons[i];
            Sprite picture = preset?.sprite is { } sprite ? IconOf(sprite) : emptyWep;
            ShowIn(weaponImgs[i], picture, weaponRoom);
            ShowIn(weaponBackImgs[i], picture, weaponRoom);
            weaponImgs[i].Color = preset == null ? absent : i == body.currentWeapon && !body.unarmed ? Color.White : idle;
        }
        float mark = OffScreen;
        if (!body.unarmed)
        {
            maxAmmoText.Text = NumberTexts.Of(body.weapon.stats.magSize);
            weaponNameText.Text = body.weapon.stats.name;
            mark = weaponImgs[body.currentWeapon].Box.AnchoredPosition.X;
        }
        curWeaponMenu.AnchoredPosition = curWeaponMenu.AnchoredPosition with { X = mark };
        ShowAmmoTypes();
    }

    /// <summary>Weapons on screen are plain, like all signs there.</summary>
    static Sprite IconOf(Sprite weapon) => Resources.Load<Sprite>("hud/weapons/" + Path.GetFileName(weapon.Name)) ?? weapon;

    /// <summary>At its own size, or as large as there is room.</summary>
    static void ShowIn(Image image, Sprite sprite, Vector2 room)
    {
        image.Sprite = sprite;
        Vector2 size = image.NativeSize;
        image.Box.Size = size * Math.Min(1, Math.Min(room.X / size.X, room.Y / size.Y));
    }

    void ShowAmmoTypes()
    {
        for (int i = 0; i < wepAmmoTypeImg.Length; i++)
        {
            WeaponPreset? preset = bodyScript.weapons[i];
            ShowIn(wepAmmoTypeImg[i], preset == null ? emptyAmmo : ammoImages[preset.ammoType], cartridgeRoom);
            wepAmmoTypeImg[i].Color = Color.White;
            int first = preset == null ? i : bodyScript.weapons.FindIndex(w => w?.ammoType == preset.ammoType);
            if (first < i) wepAmmoTypeImg[i].Color = wepAmmoTypeImg[first].Color = shared;
        }
    }

    public void BodyAmmoChanged()
    {
        PlayerCall call = new() { Player = this };
        PlayerHooks.AmmoChanged.Run(ref call, static (ref c) => c.Player.ShowReserves());
    }

    void ShowReserves()
    {
        for (int i = 0; i < ammoTexts.Count; i++)
        {
            int reserve = bodyScript.ammoAmount[i];
            ammoTexts[i].Text = reserve != 0 ? NumberTexts.Of(reserve) : "-";
            ammoTexts[i].Color = Color.White.WithAlpha(reserve != 0 ? 1 : 128 / 255f);
        }
        ammoShowTime = 3;
    }

    /// <summary>How much of a type of cartridge is missing, 0 to 1.</summary>
    public float minAmmoAmount(int slot) =>
        slot >= 0 && slot < plenty.Length ? Maths.Clamp01(1 - bodyScript.ammoAmount[slot] / plenty[slot]) : 0;

    // ---- Every frame ----

    void SlideAmmoPanel()
    {
        if (Held("ViewAmmo")) ammoShowTime = 1;
        ammoShowTime -= Time.Delta;
        ammoTrans.AnchoredPosition = Maths.Lerp(ammoTrans.AnchoredPosition, ammoShowTime > 0 ? ammoShown : ammoHidden, 10 * Time.Delta);
    }

    void ShowMagazine() => ammoText.Text = NumberTexts.Of(bodyScript.weapon.ammo);

    void ShowReloading()
    {
        WeaponScript weapon = bodyScript.weapon;
        if (!weapon.isReloading)
        {
            reloadProgress = 0;
            reloadBar.Color = crossColor.WithAlpha(Math.Max(0, reloadBar.Color.A - 3 * Time.Delta));
            return;
        }
        float length = weapon.stats.hasSpecialReload ? weapon.lastAnimLength : weapon.stats.ReloadAnim?.Length ?? weapon.lastAnimLength;
        if (length > 0) reloadProgress += Time.Delta / length * bodyScript.reloadSpeedMult;
        reloadBar.Color = crossColor.WithAlpha(reloadProgress);
        reloadBar.Fill = reloadProgress;
    }

    /// <summary>Blinks while half of the magazine is gone and there are cartridges to fill it.</summary>
    void PromptReload()
    {
        BodyScript body = bodyScript;
        if (body.unarmed) return;
        WeaponScript weapon = body.weapon;
        bool isDue = !died && !weapon.isReloading && weapon.ammo <= 0.5f * weapon.stats.magSize && body.ammoAmount[weapon.stats.ammoType] >= 1;
        reloadText.Active = isDue && Maths.PingPong((float)(Time.Now % 0.7), 0.35f) > 0.1525f && !GameManager.main.hardMode;
    }

    void BlinkAmmoType()
    {
        for (int i = 0; i < ammoAmountImages.Length; i++)
        {
            bool isUsed = !bodyScript.unarmed && i == bodyScript.weapon.stats.ammoType;
            ammoAmountImages[i].Color = Color.White.WithAlpha(isUsed ? Maths.PingPong((float)(2.35 * Time.Now % 2), 1) : 1);
        }
    }
}
