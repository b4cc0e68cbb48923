namespace Vornak.Mobile;

/// <summary>
/// Helps whoever plays with few controls: holds on to walls, repeats jumps, reloads empty weapons, lets weapons on the display
/// be tapped. What it aims at for the controls stands beside this.
/// </summary>
[Order(1000)]
public sealed partial class VornakMobileAssist : Component
{
    /// <summary>Unscaled seconds between two jumps, two reloads, and two looks for the weapons on the display.</summary>
    const float JumpInterval = 0.08f, ReloadInterval = 0.4f, BindInterval = 0.75f;

    /// <summary>How far the stick must lean into a wall, and how steep that has to be.</summary>
    const float WallLean = 0.35f, SteepNormal = 0.55f;

    /// <summary>How much further than the edge of a weapon's picture it can be tapped.</summary>
    static readonly Edges tapMargins = new(-28, -34, -28, -34);

    static VornakMobileAssist? instance;

    double nextReload, nextBind, nextJumpAttempt;

    /// <summary>The player's body clings to a wall, whatever the pointer does.</summary>
    public static bool HoldingWall { get; set; }

    /// <summary>Controls hold fixed keys, which the game must know. Keys that the player has chosen stay. Before the first scene.</summary>
    public static void InstallDefaultControlsBeforeSceneAwake()
    {
        KeyBindings.WriteMissing();
        Settings.Save();
    }

    /// <summary>After the first scene.</summary>
    public static void Boot()
    {
        if (instance != null) return;
        EngineCalls.NewObject.Call("Vornak Mobile Assist", typeof(VornakMobileAssist), typeof(VornakMobileControls)).Keep();
    }

    protected override void Created() => instance = this;

    static BodyScript? Body => PlayerScript.player?.bodyScript is { isAlive: true } body ? body : null;

    protected override void Frame()
    {
        HoldingWall = false;
        if (!TouchScreen.IsUsed || Body is not { } body) return;
        LookAhead(body);
        AssistWallMovement(body);
        if (!GameManager.main.paused)
        {
            ContinuousJump(body);
            AutoReload(body);
        }
        if (IsDue(ref nextBind, BindInterval)) BindInventory();
    }

    static bool IsDue(ref double next, float interval)
    {
        if (Time.UnscaledNow < next) return false;
        next = Time.UnscaledNow + interval;
        return true;
    }

    /// <summary>The body decides whether it can.</summary>
    void ContinuousJump(BodyScript body)
    {
        if (QVInput.IsVirtualKeyHeld(KeyBindings.Of("Jump")) && IsDue(ref nextJumpAttempt, JumpInterval)) body.Jump();
    }

    void AutoReload(BodyScript body)
    {
        if (body is { unarmed: false, weapon: { ammo: <= 0, isReloading: false } } && IsDue(ref nextReload, ReloadInterval))
            QVInput.PulseVirtualKey(PlayerScript.player!.keys["Reload"], 2);
    }

    static void AssistWallMovement(BodyScript body)
    {
        float lean = QVInput.VirtualMove.X;
        if (MathF.Abs(lean) < WallLean || body.grounded || !body.CanMove()) return;
        int side = MathF.Sign(lean);
        float reach = Math.Max(0.22f, body.characterScale * 0.32f);
        if (!PhysicsWorld.BoxCast(body.Transform.Position, body.GetFullColliderSize() * 0.62f, 0, new(side, 0), reach, Layers.Mask(Layers.Ground), out RayHit wall)
            || MathF.Abs(wall.Normal.X) < SteepNormal) return;
        HoldingWall = true;
        if (body.isRight != side > 0) body.SwitchDir(true);
        body.MobileHoldWall(side);
    }

    static void BindInventory()
    {
        PlayerScript player = PlayerScript.player!;
        for (int i = 0; i < player.weaponImgs.Length; i++)
        {
            VornakWeaponSlotTap tap = player.weaponImgs[i].Get<VornakWeaponSlotTap>() ?? player.weaponImgs[i].Owner.Add<VornakWeaponSlotTap>();
            tap.slot = i;
            (player.weaponImgs[i].TakesHits, player.weaponImgs[i].HitMargins) = (true, tapMargins);
        }
    }
}
