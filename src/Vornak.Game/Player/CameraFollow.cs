namespace Vornak.Player;

/// <summary>
/// Keeps the camera on the player's body, further ahead the further away the pointer is. Hits and shots push, tilt and
/// shake it; blood and cracks stick to it. Its first child is the backdrop of the view.
/// </summary>
[StartOrder(40)]
public sealed class CameraFollow : Component
{
    /// <summary>Half the height of what is seen in play.</summary>
    public const float ViewHeight = 6.4f;

    /// <summary>How far the camera stands before play.</summary>
    public const float Distance = 4;

    /// <summary>World units that the view moves with the pointer at the picture's edge, with and without a far sight.</summary>
    const float LookAhead = 10, FarLookAhead = 20;

    const float MostShake = 1.5f;
    /// <summary>Canvas units that the display runs ahead for each unit of the camera's way.</summary>
    const float HudSway = 12;

    /// <summary>Height and part of the view for which the backdrop is drawn.</summary>
    const float BackdropHeight = 18.285715f, BackdropSize = 2.5f;

    public static CameraFollow? cam;

    /// <summary>Part of the way to the goal that is made in a second.</summary>
    public float dampTime = 0.15f;
    public Transform? target;
    /// <summary>0 to 1.5.</summary>
    public float screenShakeAmount;
    public bool active = true;
    /// <summary>Offset that hits push in.</summary>
    public Vector2 desiredOffset;
    public Vector2 curOffset;
    /// <summary>Tilt that hits push in, in degrees.</summary>
    public float desiredRot;
    public AudioClip? screenCrackSound;
    /// <summary>How strong offsets and tilts are.</summary>
    public float camEffectMult = 1;
    /// <summary>No glide: the camera stands where it wants to be.</summary>
    public bool simpleCam;
    public int framesPassed;
    /// <summary>Where it stood when it last followed.</summary>
    public Vector2 oldPos;
    public BodyScript? followedBody;

    Camera view = null!;

    protected override void Created()
    {
        cam = this;
        view = Get<Camera>()!;
        view.ViewHeight = ViewHeight;
    }

    protected override void Removed()
    {
        if (ReferenceEquals(cam, this)) cam = null;
    }

    protected override void Started()
    {
        simpleCam = Settings.GetInt("simpleCam") > 0;
        camEffectMult = !GameManager.main.hardMode ? 1 : simpleCam ? 2 : 4;
        oldPos = Transform.Position;
        if (Transform.ChildCount > 0)
            Transform.Child(0).LocalScale = new Vector2(view.Aspect, 1) * (ViewHeight / BackdropHeight * BackdropSize);
    }

    protected override void Frame()
    {
        CameraCall call = new() { Camera = this };
        CameraHooks.Frame.Run(ref call, static (ref c) => c.Camera.ShakeAndTilt());
    }

    protected override void AfterFrame()
    {
        CameraCall call = new() { Camera = this };
        CameraHooks.AfterFrame.Run(ref call, static (ref c) => c.Camera.Follow());
    }

    // ---- What others do to the picture ----

    /// <summary>Onto the player's body at once.</summary>
    public void CenterToPlayer()
    {
        if (!simpleCam && PlayerScript.player?.bodyScript is { } body) Transform.Position = body.Transform.Position;
    }

    public void AddOffset(float x, float y)
    {
        CameraPushCall call = new() { Camera = this, Offset = new(x, y) };
        CameraHooks.AddOffset.Run(ref call, static (ref c) => c.Camera.desiredOffset += c.Offset * c.Camera.camEffectMult);
    }

    public void AddRot(float degrees)
    {
        CameraTiltCall call = new() { Camera = this, Degrees = degrees };
        CameraHooks.AddRot.Run(ref call, static (ref c) => c.Camera.desiredRot += c.Degrees * c.Camera.camEffectMult);
    }

    public float DistanceFromCam(float x, float y) => Vector2.Distance(Transform.Position, new(x, y));

    public void CreateBloodSplat(float x, float y, Color color)
    {
        CameraBloodCall call = new() { Camera = this, Place = new(x, y), Color = color };
        CameraHooks.CreateBloodSplat.Run(ref call, static (ref c) => c.Camera.StickBlood(c.Place, c.Color));
    }

    public void CreateScreenCrack()
    {
        CameraCall call = new() { Camera = this };
        CameraHooks.CreateScreenCrack.Run(ref call, static (ref c) => c.Camera.StickCrack());
    }

    // ---- Its own work ----

    void ShakeAndTilt()
    {
        float dt = Time.Delta;
        if (screenShakeAmount > 0) screenShakeAmount -= 1.5f * dt;
        screenShakeAmount = Math.Clamp(screenShakeAmount, 0, MostShake);
        if (screenShakeAmount > 0)
        {
            float s = screenShakeAmount;
            // While time stands, so does the camera.
            Transform.Position += s * Time.Scale * new Vector2(Chance.Range(-s, s), Chance.Range(-s, s));
        }
        curOffset = Maths.Lerp(curOffset, desiredOffset, 3 * dt);
        desiredOffset = Maths.Lerp(desiredOffset, Vector2.Zero, 10 * dt);
        if (desiredRot == 0 && Transform.LocalAngle == 0) return;
        desiredRot = Angles.Lerp(desiredRot, 0, 3 * dt);
        Transform.Angle = Angles.Lerp(Transform.Angle, desiredRot, 3 * dt);
        if (MathF.Abs(Angles.Wrap180(Transform.Angle)) < 0.2f && MathF.Abs(desiredRot) < 0.2f) Transform.Angle = desiredRot = 0;
    }

    void Follow()
    {
        // A camera without glide would start where the body was placed in the scene, not where the level puts it.
        if ((!simpleCam || framesPassed > 3) && target != null && active)
        {
            Vector2 goal = target.Position + AheadOfPointer();
            if (simpleCam) Transform.Position = goal + curOffset;
            else
            {
                if (followedBody != null && followedBody.inVehicle) goal += followedBody.rb.Velocity * 0.3f;
                Transform.Position = Maths.Lerp(Transform.Position, goal + curOffset, dampTime * Time.Delta);
            }
            Transform.Z = -Distance;
            if (PlayerScript.player is { } player) player.moveCanvasPos += HudSway * (Transform.Position - oldPos);
            oldPos = Transform.Position;
        }
        framesPassed++;
    }

    static Vector2 AheadOfPointer()
    {
        Vector2 size = GameWindow.Size, middle = new((int)size.X / 2, (int)size.Y / 2);
        // Whoever aims with a stick looks to all sides alike.
        bool hasStick = Device.IsMobile || Settings.GetInt("vornak_force_mobile_ui") != 0;
        Vector2 pointer = hasStick ? middle : QVInput.mousePosition;
        bool farAim = PlayerScript.player?.bodyScript?.weapon?.stats?.farAim == true;
        return (pointer - middle) / size * (farAim ? FarLookAhead : LookAhead);
    }

    void StickBlood(Vector2 place, Color color)
    {
        if (IsStopped || Resources.Load<Template>("Spawnables/ScreenBlood") is not { } template) return;
        SceneObject splat = template.Create(place);
        splat.Transform.SetParent(Transform);
        splat.Get<SpriteRenderer>()!.Color = color;
    }

    void StickCrack()
    {
        if (IsStopped || MissionManager.main is { finished: true } || Resources.Load<Template>("Spawnables/ScreenCrack") is not { } template) return;
        Vector2 size = GameWindow.Size;
        SceneObject crack = template.Create(view.ScreenToWorld(new(Chance.Range(0, size.X), Chance.Range(0, size.Y))));
        crack.Transform.SetParent(Transform);
        crack.Transform.Z = 0;
        Sound.Play(screenCrackSound, Vector2.Zero, twoDimensional: true);
    }

    static bool IsStopped => ScreenFXManager.main is { fullStopTime: > 0 };
}
