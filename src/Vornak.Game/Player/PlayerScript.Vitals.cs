using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>How the body is: heartbeat, health, breath and limbs on screen, and the colours of the picture.</summary>
public sealed partial class PlayerScript
{
    static readonly Color red = new(0.886f, 0.275f, 0.353f);
    static readonly Color yellow = new(0.941f, 0.694f, 0.227f), green = new(0.435f, 0.89f, 0.627f);

    /// <summary>The lungs empty in so many steps.</summary>
    const int LungSteps = 29;

    /// <summary>Canvas units from the left edge to the shown and the hidden lungs.</summary>
    const float LungsShown = 80.7f, LungsHidden = -300;

    public Box lungRect = null!;
    public Image lungImage = null!, lungBackImage = null!;
    /// <summary>Height at which the lungs rest.</summary>
    public float lungVerticalPos;

    /// <summary>The point that draws the heartbeat, and its picture.</summary>
    public Box heartBeatLine = null!;
    public Image heartBeatImg = null!;
    public Image heartBeatBackground = null!;
    /// <summary>Seconds, more or less, since the trace began.</summary>
    public float heartBeatProgress;

    public ColorGradient healthGradient = new((0, red), (0.5f, yellow), (1, green));
    public Label healthText = null!, staminaText = null!, statusText = null!;
    public Image healthBar = null!, staminaBar = null!;
    /// <summary>What texts and bars show, which follows the body smoothly.</summary>
    public float curHealthShow, curStaminaShow;

    static readonly int[] watchedLimbs = [BodyScript.Head, BodyScript.Chest, BodyScript.NearUpperArm, BodyScript.NearThigh];

    /// <summary>Head, chest, arm and leg of the body, and their pictures.</summary>
    public DismemberManager?[] dismemberMananagers = new DismemberManager?[4];
    public Image[] limbImages = [];

    /// <summary>Colour of the picture, -100 to 0, by the share of health and of oxygen.</summary>
    public Curve healthSaturationCurve = Curve.Straight((0, -80), (0.5f, 0)), oxygenSaturationCurve = Curve.Straight((0, -80), (0.5f, 0));
    public bool doSaturation, doWaterBlur;
    /// <summary>The red edge of the picture.</summary>
    public BloodBars? bloodBars;

    void SetUpVitals()
    {
        lungVerticalPos = lungRect.AnchoredPosition.Y;
        doSaturation = Settings.GetInt("saturation") > 0;
        doWaterBlur = Settings.GetInt("underBlur") > 0;
    }

    void ShowLungs()
    {
        float oxygen = bodyScript.oxygen, missing = (BodyScript.FullOxygen - oxygen) / BodyScript.FullOxygen;
        Vector2 place = lungRect.AnchoredPosition, goal = place with { X = LungsHidden };
        if (oxygen < 29)
        {
            // They sink as they empty, and heave faster and wider.
            float heave = MathF.Abs(MathF.Sin((float)(4 * Time.Now % Math.Tau))) * 70;
            goal = new(LungsShown, lungVerticalPos + (heave - 35) * missing);
            lungImage.Color = healthText.Color;
            lungBackImage.Color = staminaText.Color;
        }
        lungRect.AnchoredPosition = Maths.Lerp(place, goal, 3 * Time.Delta);
        lungImage.Fill = (float)Maths.Round(oxygen / BodyScript.FullOxygen * LungSteps) / LungSteps;
    }

    void ShowVitals()
    {
        float dt = Time.Delta;
        BodyScript body = bodyScript;
        float health = body.health / body.maxHealth, stamina = body.stamina / body.maxHealth;
        Color color = healthGradient.At(health);
        heartBeatImg.Color = color;
        heartBeatProgress += dt * Maths.Lerp(3, 0.8f, health);
        heartBeatLine.AnchoredPosition = new(3 * Maths.Round((121 * heartBeatProgress - 30.3f) / 3), 0);
        if (heartBeatLine.AnchoredPosition.X > 180) heartBeatProgress = 0;

        curHealthShow = Maths.Lerp(curHealthShow, body.health, 8 * dt);
        curStaminaShow = Maths.Lerp(curStaminaShow, body.stamina, 8 * dt);
        healthText.Text = curHealthShow > 0 ? NumberTexts.Percent(Maths.Round(curHealthShow / body.maxHealth * 100)) : "--";
        staminaText.Text = curStaminaShow > 0 ? NumberTexts.Percent(Maths.Round(curStaminaShow / body.maxHealth * 100)) : "K/O";
        healthBar.Fill = curHealthShow / body.maxHealth;
        staminaBar.Fill = curStaminaShow / body.maxHealth;
        healthText.Color = statusText.Color = color;
        staminaText.Color = color.WithAlpha(0.5f);

        heartbeatSource.Volume = body.isAlive ? Maths.Clamp01((0.5f - stamina) * 2) : 0;
        if (ScreenFXManager.main is { } effects) effects.targetVign = Math.Clamp((1 - stamina) * 0.9f, 0.45f, 0.9f);
    }

    public void WatchLimbs(BodyScript body) =>
        dismemberMananagers = [.. watchedLimbs.Select(limb => body.limbs[limb].Get<DismemberManager>())];

    void ShowLimbs()
    {
        for (int i = 0; i < limbImages.Length; i++)
        {
            DismemberManager? limb = dismemberMananagers[i];
            limbImages[i].Color = limb == null ? new(0.5f, 0, 0, 0.8f)
                : limb.currentDamage > 0.8f * limb.damageReq ? new(1, 0, 0, 0.75f)
                : limb.currentDamage > 0.5f * limb.damageReq ? new(1, 1, 0, 0.5f)
                : Color.Clear;
        }
    }

    /// <summary>The pause menu counts kills and deaths in the same place.</summary>
    void ShowCondition()
    {
        BodyScript body = bodyScript;
        statusText.Text = GameManager.main is { paused: true } ? ""
            : !body.isAlive ? "DECEASED"
            : body.stamina < 0 ? "KNOCKED OUT"
            : body.health < body.dyingStateTreshold ? "DOWNED"
            : body.temporarySlowdown > 0 ? "LEG INJURY"
            : "";
    }

    /// <summary>
    /// Weakness and want of air take the colours away, but for those near the body: they tell it from its enemies. Water blurs what is far.
    /// </summary>
    void TintPicture()
    {
        if (ScreenFXManager.main is not { } effects) return;
        BodyScript body = bodyScript;
        effects.saturation = !doSaturation ? 0
            : Math.Min(healthSaturationCurve.At(body.health / body.maxHealth), oxygenSaturationCurve.At(body.oxygen / BodyScript.FullOxygen));
        effects.volume.ColorfulPlace = body.Transform.Position;
        bool isBlurred = body.headInWater && doWaterBlur;
        effects.targetBlur = isBlurred ? Maths.Lerp(effects.targetBlur, 2.3f, 2 * Time.Delta) : Maths.Lerp(effects.targetBlur, 4, Time.Delta);
        effects.doFogBlur = !isBlurred;
    }
}
