using Vornak.Mobile;

namespace Vornak.Player;

/// <summary>What the bound keys make the body do.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Seconds that a body stays down after the key is let go.</summary>
    const float LieDownTime = 0.5f;

    /// <summary>The wheel switches weapons.</summary>
    public bool scrollSwap;
    /// <summary>Pulling the trigger of an empty weapon reloads it.</summary>
    public bool autoReload;
    /// <summary>Degrees that a hit throws the aim off, to the other side each time.</summary>
    public float aimPunchAmount = 65;

    /// <summary>The last frame in which the trigger was pulled. A finger does so without a key.</summary>
    int pulledIn = -2;

    void SetUpActions()
    {
        scrollSwap = Settings.GetInt("scrollSwap") > 0;
        autoReload = Settings.GetInt("autoReload") > 0;
    }

    bool Held(string action) => QVInput.GetKey(keys[action]);
    internal bool Pressed(string action) => QVInput.GetKeyDown(keys[action]);

    /// <summary>
    /// The pause menu has stopped time, and the body obeys no key: a kick would hurt whoever stands before it, and a jump would follow
    /// once the menu is closed.
    /// </summary>
    internal static bool IsHeldStill => GameManager.main.paused && Time.Scale <= LimbScript.PausedTimeScale;

    /// <summary>Where the pointer is in the world.</summary>
    internal static Vector2 PointerInWorld => Camera.Main?.ScreenToWorld(QVInput.mousePosition) ?? Vector2.Zero;

    void Move()
    {
        BodyScript body = bodyScript;
        if (IsHeldStill)
        {
            // For his friends time goes on: the kart that he drives would not stop any more.
            (body.CurrentState, body.upVector) = (EntityState.Idle, 0);
            return;
        }
        body.CurrentState = Held("MoveRight") ? EntityState.MoveRight : Held("MoveLeft") ? EntityState.MoveLeft : EntityState.Idle;
        body.upVector = SwimDirection();
        if (Pressed("Jump")) body.Jump();
        body.isWalking = Held("Walk");
        if (Pressed("PickUp") && body.isWalking && body.isAlive) body.DropWeaponSingle();
        if (Held("MoveUp")) body.ClimbUp();
        if (Pressed("Ragdoll") && body.IsConsc()) body.EnterHalfControl();
        if (Held("Ragdoll")) body.shockTime = LieDownTime;
        if (Pressed("Kick")) body.Kick();
        if (Pressed("Unarmed")) body.ChangeToUnarmed();
        if (Pressed("EnterVehicle")) body.TryEnterVehicle();
    }

    /// <summary>The axis knows only its own keys, so rebound ones count by themselves.</summary>
    float SwimDirection()
    {
        bool up = Held("MoveUp"), down = Held("MoveDown");
        if (!up && !down) return 0;
        float axis = QVInput.GetAxisRaw("Vertical");
        return axis != 0 ? axis : (up ? 1 : 0) - (down ? 1 : 0);
    }

    void AimAndFace()
    {
        if (Window.HaveKeys) return;
        BodyScript body = bodyScript;
        Vector2 pointer = PointerInWorld;
        if (body.IsConsc()) body.armRotation = body.ArmAngleTo(pointer);
        if (GameManager.main.paused || VornakMobileAssist.HoldingWall) return;
        float ahead = pointer.X - body.Transform.Position.X;
        if (ahead < 0 && body.isRight || ahead > 0 && !body.isRight) body.SwitchDir(false);
    }

    void Restart()
    {
        if (Pressed("Restart") && !observed) SceneLoader.Ensure().LoadScene(SceneList.Current.Name);
    }

    /// <summary>Until the button that chose this body is up again. It pulls no trigger: what stands beside a new body may explode.</summary>
    internal bool tookBody;

    void FireAndReload()
    {
        tookBody &= Held("Fire") || Pressed("Fire");
        if (bodyScript.weapon.stats.fullAuto ? Held("Fire") : Pressed("Fire")) Fire();
        if (Pressed("Reload") && !missFinished && !IsHeldStill) bodyScript.weapon.ReloadWeapon();
    }

    bool MayFire => !missFinished && !GameManager.main.paused && !tookBody;

    /// <summary>
    /// By key or finger. Friends and webs follow it, whatever gun the player has; those who look before the finger see its pull
    /// of the last frame.
    /// </summary>
    internal bool HoldsTrigger => MayFire && (Held("Fire") || Time.FrameNumber - pulledIn <= 1);

    /// <summary>Pulls the trigger, if there is anything to shoot at now.</summary>
    internal void Fire()
    {
        if (!MayFire) return;
        pulledIn = Time.FrameNumber;
        if (bodyScript.weapon.ammo < 1 && autoReload) bodyScript.weapon.ReloadWeapon();
        bodyScript.Shoot();
    }

    void SwitchWeapons()
    {
        BodyScript body = bodyScript;
        if (!body.IsConsc() || IsHeldStill) return;
        if (Pressed("Switch1")) body.ChangeWeapon(0);
        else if (Pressed("Switch2")) body.ChangeWeapon(1);
        else if (Pressed("Switch3")) body.ChangeWeapon(2);
        float wheel = scrollSwap ? PlayerHooks.Wheel.Call().Y : 0;
        if (wheel == 0) return;
        int slots = body.weapons.Count;
        body.ChangeWeapon((body.currentWeapon + (wheel > 0 ? 1 : slots - 1)) % slots);
    }

    void CrouchAndLook()
    {
        bodyScript.isCrouching = Held("MoveDown");
        if (!Window.HaveKeys) bodyScript.targetLookPos = PointerInWorld;
        if (Pressed("MoveDown") && !IsHeldStill) bodyScript.DropLedge();
    }
}
