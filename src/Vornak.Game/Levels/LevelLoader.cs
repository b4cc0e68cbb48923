using Vornak.Engine.Interface;

namespace Vornak.Levels;

/// <summary>
/// Builds the scene's own level, or the one that the scene loader carries, before anything else of the scene starts: things
/// as they are listed, ground shapes, the far view, the player's place and the light.
/// </summary>
[StartOrder(20)]
public sealed partial class LevelLoader : Component
{
    /// <summary>Where levels of players are played, and those being built are tested.</summary>
    public const string Scene = "LevelLoader";

    public string levelCode = "";
    public Level level = new();

    /// <summary>That of a mission, whose scene has all that lies behind it. Without one the player's levels are played.</summary>
    public Level? own;

    /// <summary>What the place is built of: parts that have a variant of that name look like it.</summary>
    public string material = "";

    /// <summary>The light of all lamps that have no colour of their own.</summary>
    public Color lampColor = new(1, 0.78f, 0.5f);
    public GlobalLight globalLight = null!;
    public GroundPoint[] pts = [];

    /// <summary>Shows where the player starts.</summary>
    public SceneObject moveBod = null!;
    public PlayerScript? plr;
    public bool firstCamPoint;

    /// <summary>The last spawn point of the level decides.</summary>
    bool keepsStartWeapon = true;

    protected override void Started()
    {
        // A mission is a part of the game itself: nobody puts things into it, least of all those of the level last edited.
        if (own != null)
        {
            Build();
            return;
        }
        LevelCall call = new() { Loader = this };
        LevelHooks.Build.Run(ref call, static (ref c) => c.Loader.Build());
    }

    void Build()
    {
        firstCamPoint = true;
        levelCode = own?.Write() ?? SceneLoader.main!.levelEditString;
        // Nobody has built or chosen a level yet where the scene comes first in a run.
        level = own ?? (levelCode == "" ? new() : Level.Read(levelCode));
        globalLight.Color = level.lightColor;
        globalLight.Intensity = level.lightIntensity;
        PlaceParts();
        MakeGroundShapes();
        PlacePlayer();
        if (own != null) return;
        Enclose();
        GameManager.main.canGoToEditor = true;
        if (level.hasBackground) Template.Named("Building/Background/BackgroundParallax").Create(Vector2.Zero);
        Camera.Main!.Background = level.EmptyColor;
    }

    void Place(LevelPart part, Template template)
    {
        SceneObject made = template.Create(part.pos, part.rot);
        made.Add<LevelPartGame>().part = part;
        if (made.Get<SpriteRenderer>() is { Tiled: true } picture) picture.Size = part.size;
        if (made.Get<PostVolume>() is { } volume) (volume.Size, volume.BlendDistance) = (part.size, part.id);
        if (made.Get<LampLook>() is { } lamp)
        {
            ColorLamp(lamp);
            ShapeLamp(made, part);
        }
        if (made.GetInChildren<WorldText>(includeInactive: true) is { } text)
        {
            text.Text = part.team;
            text.Wrap = true;
            text.Size = part.size;
        }
        foreach (IFromLevel component in made.GetAllInChildren<IFromLevel>(includeInactive: true)) component.TakeFrom(part);
        switch (made.Tag)
        {
            case "Zone": made.Transform.LocalScale = part.size; break;
            case "WepSpawn": PlaceWeapon(made, part); break;
            case "CamFinishPoint": PlaceTourPoint(made.Transform); break;
            case "PlayerSpawn": keepsStartWeapon = part.id >= 1; break;
        }
    }

    Template TemplateOf(LevelPart part)
    {
        Template template = LevelParts.Play(part.path);
        // The player's own kind looks different on the other side.
        return part.team == BodyScript.PlayersTeam ? template : Variant(part.path, "Hostile") ?? Variant(part.path, material) ?? template;
    }

    static Template? Variant(string path, string name) => Resources.Load<Template>($"{path} {name}");

    void ColorLamp(LampLook lamp)
    {
        lamp.Light.Color = lampColor;
        foreach (SpriteRenderer air in lamp.Air) air.Color = lampColor.WithAlpha(air.Color.A);
    }

    static void PlaceWeapon(SceneObject marker, LevelPart part)
    {
        if (GetWeaponByName(part.team) is { } weapon)
            Template.Named("Spawnables/PickupWeapon").Create(part.pos, part.rot).Get<DroppedWeapon>()!.ChangeWeapon(weapon, part.id);
        marker.Remove();
    }

    /// <summary>The camera visits these places after the mission. One stands in the scene already.</summary>
    void PlaceTourPoint(Transform point)
    {
        Transform tour = MissionManager.main!.Transform.Child(1);
        if (firstCamPoint) tour.Child(0).Position = point.Position;
        else point.Parent = tour;
        firstCamPoint = false;
    }

    /// <summary>Without a spawn point the player stays where the scene has put it. The camera is there from the first picture on.</summary>
    void PlacePlayer()
    {
        if (EngineCalls.FindWithTag.Call("PlayerSpawn") is { } spawn)
        {
            moveBod.Transform.Position = spawn.Transform.Position;
            if (!keepsStartWeapon) plr!.removeSpawnWep = true;
            spawn.Remove();
        }
        Camera.Main!.Transform.Position = moveBod.Transform.Position;
    }

    /// <summary>White for a text that is no colour.</summary>
    public static Color HexToColor(string tex) => Color.TryParse(tex, out Color color) ? color : Color.White;

    /// <summary>The first weapon of that name, whatever its letter case.</summary>
    public static WeaponPreset? GetWeaponByName(string name)
    {
        foreach (WeaponPreset weapon in Resources.LoadAll<WeaponPreset>("Weapons"))
            if (weapon.name.Equals(name, StringComparison.OrdinalIgnoreCase)) return weapon;
        return null;
    }

    /// <summary>A lamp shines as wide as its level says, in degrees. Most say nothing.</summary>
    public static void ShapeLamp(SceneObject lamp, LevelPart part)
    {
        const float widestCone = 170;
        if (part.size.X <= 1 || lamp.Get<PointLight>() is not { } light) return;
        float angle = Math.Min(part.size.X, 360);
        // The picture of the cone is drawn for the lamp's own angle.
        Transform cone = lamp.Transform.Child(0).Child(0);
        cone.Owner.Active = angle <= widestCone;
        cone.LocalScale = new(cone.LocalScale.X * HalfWidth(angle) / HalfWidth(light.Angle), cone.LocalScale.Y);
        light.Angle = light.InnerAngle = angle;

        static float HalfWidth(float angle) => MathF.Tan(Math.Min(angle, widestCone) / 2 * Angles.ToRadians);
    }

    /// <summary>Lights a lamp: its light, its first child and, below that, the glow.</summary>
    public static void UpdateLampColor(SceneObject obj, float intensity, Color color)
    {
        PointLight light = obj.Get<PointLight>()!;
        light.Color = color;
        light.Intensity = intensity;
        Transform bulb = obj.Transform.Child(0);
        Color glow = color.WithAlpha(0.2f * intensity);
        bulb.Child(0).Owner.Get<SpriteRenderer>()!.Color = glow;
        if (bulb.Owner.Get<SpriteRenderer>() is { } picture) picture.Color = Color.Lerp(glow, Color.White.WithAlpha(0.2f), 0.8f);
    }
}
