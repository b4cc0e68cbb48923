using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>The picture's edge turns red when the player's body is hurt, and stays so while it is badly hurt.</summary>
public sealed class BloodBars : Component
{
    /// <summary>Opacity for each health lost, and lost per second.</summary>
    const float Harm = 0.05f, Fading = 0.6f;

    /// <summary>What one blow can add, and what all together come to.</summary>
    const float MostAtOnce = 5, Most = 3;

    /// <summary>Least opacity of the badly hurt.</summary>
    const float Constant = 0.6f;

    public BodyScript? body;
    public Image[] bloodImg = [];
    public float prevHealth;
    /// <summary>Above 1 it takes a while to begin to fade.</summary>
    public float curOpacity;
    /// <summary>Health below which the red stays.</summary>
    public float constTreshold;

    protected override void Step()
    {
        BloodBarsCall call = new() { Bars = this };
        PlayerHooks.BloodBarsStep.Run(ref call, static (ref c) => c.Bars.Show());
    }

    void Show()
    {
        if (body == null) return;
        curOpacity += Math.Clamp((prevHealth - body.health) * Harm, 0, MostAtOnce);
        prevHealth = body.health;
        curOpacity = Math.Clamp(curOpacity - Fading * Time.StepLength, 0, Most);
        if (body.health < constTreshold) curOpacity = Math.Max(curOpacity, Constant);
        foreach (Image image in bloodImg) image.Color = Color.White.WithAlpha(Maths.Clamp01(curOpacity));
    }
}
