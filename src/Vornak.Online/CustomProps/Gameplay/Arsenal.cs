using System.Globalization;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Input;
using Vornak.Mobile;
using Vornak.Player;

namespace Vornak.Online;

public sealed class ArsenalData
{
    public float radius = 2.5f;

    /// <summary>"All", or names between commas.</summary>
    public string weapons = "All";

    /// <summary>For pistols, rifles, heavy weapons and grenades.</summary>
    public string ammo = "30;60;15;5";
}

/// <summary>Where a player chooses a weapon. Everybody uses it on his own device, for himself.</summary>
public sealed class ArsenalRuntime : CustomPropRuntime<ArsenalData>
{
    /// <summary>Opens it.</summary>
    internal const Key Key = Engine.Input.Key.B;

    const float LeastRadius = 0.5f, PromptHeight = 2;

    bool hasSupplied;
    SpriteRenderer prompt = null!;

    /// <summary>Called when the player opens one. As long as nobody shows a menu, an arsenal offers nothing.</summary>
    public static Action<ArsenalRuntime>? Opened { get; set; }

    /// <summary>The player of this device lives, stands in its reach and may take what he finds. In a gun game and in a hunt he has what he is given.</summary>
    public bool IsOffered => NetworkAvatarManager.LocalBody is { isAlive: true } body
        && Vector2.Distance(body.Transform.Position, Transform.Position) <= Math.Max(LeastRadius, data.radius) && WeaponHooks.MayPickUp.Call();

    private protected override void Begin(Vector2 size)
    {
        PropPicture.Show(Owner, "world/arsenal");
        prompt = new SceneObject("Arsenal Pickup Prompt", Transform).Add<SpriteRenderer>();
        (prompt.Sprite, prompt.Color) = (Resources.Load<Sprite>(TouchScreen.IsUsed ? "hud/key-use" : "hud/key-b"), new(1, 0.757f, 0.302f));
        (prompt.SortingLayer, prompt.Order, prompt.Material, prompt.Active) = (SortingLayer.Foreground, 999, Resources.Load<Material>("SpriteUnlitMat"), false);
        prompt.Transform.SetPose(Transform.Position + PromptHeight * Transform.Up, 0);
    }

    /// <summary>In the pause menu the same key leads to the editor.</summary>
    protected override void Frame()
    {
        prompt.Active = Opened != null && IsOffered && !ArsenalMenu.IsOpen && GameManager.main is { paused: false } && MissionManager.main is not { finished: true };
        if (prompt.Active && (QVInput.GetKeyDown(Key) || TouchScreen.IsUsed && PlayerScript.player!.Pressed("Use"))) Opened!(this);
    }

    /// <summary>In the order of the catalogue.</summary>
    public IReadOnlyList<WeaponPreset> Weapons()
    {
        string[] names = data.weapons.Split(',', StringSplitOptions.TrimEntries);
        return names is [""] || names is [var all] && all.Equals("All", StringComparison.OrdinalIgnoreCase) ? WeaponPresetProvider.AllWeapons
            : [.. WeaponPresetProvider.AllWeapons.Where(weapon => names.Contains(weapon.name, StringComparer.OrdinalIgnoreCase))];
    }

    /// <summary>This player gets the cartridges once.</summary>
    public bool TryGrantAmmo() => !hasSupplied && (hasSupplied = true);

    /// <summary>For pistols, rifles, heavy weapons and grenades.</summary>
    public int[] AmmoAmounts()
    {
        string[] amounts = data.ammo.Split(';');
        return [.. Enumerable.Range(0, 4).Select(i => int.TryParse(amounts.ElementAtOrDefault(i), NumberStyles.Integer, CultureInfo.InvariantCulture, out int amount) ? Math.Max(0, amount) : 0)];
    }
}
