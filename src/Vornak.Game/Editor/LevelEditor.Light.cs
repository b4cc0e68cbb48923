using Vornak.Engine.Interface;

namespace Vornak.Editor;

/// <summary>Light and far view of the level, and the walls behind it, which are edited by themselves.</summary>
public sealed partial class LevelEditor
{
    const string BackWall = "Backwall";

    /// <summary>Reaches everything alike.</summary>
    public GlobalLight light = null!;
    public SceneObject backGround = null!;
    public Slider RSlid = null!, GSlid = null!, BSlid = null!, ISlid = null!;
    public Toggle backToggle = null!;

    /// <summary>Lamps rest, and everything is as bright as it is painted.</summary>
    public bool lightingOff;
    public Box lightSwitch = null!;

    /// <summary>Clicks reach back walls alone, and otherwise all but them.</summary>
    public bool wallMode;
    public Box wallSwitch = null!;
    public SceneObject backEditText = null!;

    public void ToggleLighting()
    {
        lightingOff = !lightingOff;
        UpdateLighting();
    }

    public void UpdateLighting()
    {
        foreach (PointLight lamp in GetAllInChildren<PointLight>()) lamp.Active = !lightingOff;
        ShowGlobalLight();
    }

    void ShowGlobalLight()
    {
        light.Color = lightingOff ? Color.White : level.lightColor;
        light.Intensity = lightingOff ? 1 : level.lightIntensity;
    }

    public void UpdateBackground()
    {
        ShowGlobalLight();
        backGround.Active = level.hasBackground;
        Camera.Main!.Background = level.EmptyColor;
    }

    /// <summary>Brings the controls in line with the level.</summary>
    public void UpdateSliders()
    {
        RSlid.SetQuietly(level.lightColor.R);
        GSlid.SetQuietly(level.lightColor.G);
        BSlid.SetQuietly(level.lightColor.B);
        ISlid.SetQuietly(level.lightIntensity);
        backToggle.SetQuietly(level.hasBackground);
    }

    public void SliderUpdated() => Change(nameof(SliderUpdated), static (ref c) => c.Editor.TakeLight());

    void TakeLight()
    {
        level.lightColor = new(RSlid.Value, GSlid.Value, BSlid.Value);
        level.lightIntensity = ISlid.Value;
        level.hasBackground = backToggle.IsOn;
        UpdateBackground();
    }

    public void SwitchWallMode()
    {
        wallMode = !wallMode;
        backEditText.Active = wallMode;
        for (int i = 0; i < Transform.ChildCount; i++) ShowLook(Transform.Child(i).Owner);
    }

    /// <summary>What a part looks like beyond its template: walls by the mode, coloured lamps and signs by their record.</summary>
    public void ShowLook(SceneObject placed)
    {
        if (placed.Tag == BackWall && placed.Get<SpriteRenderer>() is { } wall) wall.Color = wall.Color.WithAlpha(wallMode ? 1 : 0.3f);
        if (placed.Get<LevelPartGame>() is { fullName: "Colored Lamp", part: var lamp })
            LevelLoader.UpdateLampColor(placed, lamp.force.X, LevelLoader.HexToColor(lamp.team));
        if (placed.Get<PointLight>() != null) LevelLoader.ShapeLamp(placed, placed.Get<LevelPartGame>()!.part);
        if (placed.GetInChildren<WorldText>() is { } words)
        {
            words.Text = placed.Get<LevelPartGame>()!.part.team;
            words.Size = placed.Get<SpriteRenderer>()!.Size;
        }
    }
}
