namespace Vornak.Player;

/// <summary>
/// Lets the player control one body: reads the bound keys and the pointer each frame and turns them into what the body
/// wants and does. The body changes when the player takes over another one (<see cref="GameManager.Switch"/>). What the
/// player sees of it on screen stands in the other parts of this class.
/// </summary>
[StartOrder(60)]
public sealed partial class PlayerScript : Component
{
    /// <summary>The player of the current level.</summary>
    public static PlayerScript? player;
    public static Transform? globalBody;

    /// <summary>In a scene it first names the placeholder that shows where the player starts.</summary>
    public BodyScript bodyScript = null!;
    /// <summary>The level starts with no weapon.</summary>
    public bool removeSpawnWep;
    /// <summary>Key of each bound action.</summary>
    public readonly Dictionary<string, Key> keys = [];
    /// <summary>The mission is over.</summary>
    public bool missFinished;
    /// <summary>Whom the player is without a choice.</summary>
    public const string FirstCharacter = "Enemies/BaseEnemy";

    protected override void Created()
    {
        player = this;
        PlayerCall call = new() { Player = this };
        PlayerHooks.Created.Run(ref call, static (ref c) => KeyBindings.Read(c.Player.keys));
    }

    protected override void Removed()
    {
        if (ReferenceEquals(player, this)) player = null;
    }

    protected override void Started()
    {
        PlayerCall call = new() { Player = this };
        PlayerHooks.Started.Run(ref call, static (ref c) => c.Player.SetUp());
    }

    protected override void Frame()
    {
        PlayerCall call = new() { Player = this };
        PlayerHooks.Frame.Run(ref call, static (ref c) => c.Player.Play());
    }

    void SetUp()
    {
        // Taking the first body hides the death screen, whose look must be known by then.
        SetUpDeathScreen();
        bloodBars = GetInChildren<BloodBars>();
        BodyScript placeholder = bodyScript, body = TakeChosenBody();
        levit = body.Owner.Add<LevitatorScript>();
        GameManager.main.Switch(body.limbs[BodyScript.Head]);
        placeholder.Transform.Parent!.Owner.Remove();
        bodyScript = body;
        globalBody = body.Transform;
        GiveFirstWeapon();
        BodyWeaponChanged();
        BodyAmmoChanged();
        SetUpActions();
        SetUpSurroundings();
        SetUpHearing();
        SetUpCrosshair();
        SetUpVitals();
        if (CameraFollow.cam is { } camera) camera.target = body.Transform;
    }

    /// <summary>The character chosen in the menu stands where the placeholder stood.</summary>
    BodyScript TakeChosenBody()
    {
        SceneObject character = ChosenCharacter().Create(bodyScript.Transform.Position);
        // Its tails hang beside the body.
        bodyScript.Transform.Parent!.Owner.Active = false;
        BodyScript body = character.GetInChildren<BodyScript>()!;
        body.WakeUp();
        return body;
    }

    /// <summary>Whoever is no character, whatever the settings say, is the first one.</summary>
    static Template ChosenCharacter()
    {
        string chosen = Settings.GetText("charPrefab");
        Template? template = chosen.StartsWith("Enemies/", StringComparison.Ordinal) ? Resources.Load<Template>(chosen) : null;
        return template?.GetInChildren<BodyScript>() != null ? template : Template.Named(FirstCharacter);
    }

    void GiveFirstWeapon()
    {
        BodyScript body = bodyScript;
        if (removeSpawnWep)
        {
            for (int i = 0; i < body.weapons.Count; i++) body.EmptySlot(i);
            body.ChangeToUnarmed();
            return;
        }
        body.EmptySlot(0);
        if (body.desiredStartWep is not { } first) { body.ChangeToUnarmed(); return; }
        body.Arm(first);
    }

    /// <summary>One frame of play, in order.</summary>
    void Play()
    {
        BeObserved();
        RingEars();
        GetOffFence();
        Debug();
        MuffleHearing();
        ShowReloading();
        SlideAmmoPanel();
        Move();
        ToggleHud();
        ShowLungs();
        AimAndFace();
        Restart();
        FireAndReload();
        ShowMagazine();
        ShowPointerInfo();
        PlaceCrosshair();
        FadeInStatic();
        SwitchWeapons();
        ShowVitals();
        ShowLimbs();
        Levitate();
        CrouchAndLook();
        OpenCrosshair();
        ShowCondition();
        ReadSequences();
        PromptReload();
        ShowPowers();
        SlowTime();
        TintPicture();
        BlinkAmmoType();
        OfferButton();
        OfferVehicle();
    }

    protected override void AfterFrame()
    {
        DrawAimLine();
        SwayHud();
    }
}
