/*
 * Shows an AI's susness as two sprites that Started makes, the inner one a child of the outer.
 * Frame places them over the head and lets curSusness glide after susness, which sets inner width
 * and opacity alike. From susness 1 on it glides to 0 instead, and the full bar fades out.
 */
namespace Vornak.Npc;

/// <summary>A bar above the head that fills as somebody grows suspicious, and fades once they are sure.</summary>
public sealed class SusnessShow : Component
{
    const float Opacity = 0.6f;

    public BodyScript body = null!;
    public AIScript ai = null!;
    [PlayOnly] public SpriteRenderer squareOut = null!, squareIn = null!;
    /// <summary>What the bar shows, on its way to what holds.</summary>
    public float curSusness;

    protected override void Started()
    {
        if (Get<AIScript>() is not { } brain || GetInChildren<BodyScript>() is not { } watched)
        {
            // Leaves before any sprite is made, which is why Disabled and Removed test squareOut
            // for null.
            Remove();
            return;
        }
        (ai, body) = (brain, watched);
        squareOut = MakeSquare("SusBar", 100);
        squareIn = MakeSquare("SusBarInner", 101);
        squareIn.Transform.SetParent(squareOut.Transform, keepWorld: false);
    }

    static SpriteRenderer MakeSquare(string name, int order)
    {
        SpriteRenderer made = EngineCalls.NewObject.Call(name, typeof(SpriteRenderer)).Get<SpriteRenderer>()!;
        (made.Sprite, made.Color) = (Resources.Load<Sprite>("Spawnables/susBar"), Color.White with { A = 0 });
        (made.SortingLayer, made.Order) = (SortingLayer.Foreground, order);
        made.Material = Resources.Load<Material>("PaleMat");
        return made;
    }

    protected override void Disabled()
    {
        if (squareOut != null) Show(0);
    }

    protected override void Removed()
    {
        if (squareOut != null) squareOut.Owner.Remove();
    }

    protected override void Frame()
    {
        if (ai.susness <= 0 || !body.isAlive)
        {
            Show(0);
            return;
        }
        bool isSure = ai.susness >= 1;
        // Closes part of the gap each frame: at 0.02 seconds 12 * 0.02 = 0.24 of it, so 0 becomes
        // 0.12 for a susness of 0.5.
        curSusness = isSure ? Maths.Lerp(curSusness, 0, 7 * Time.Delta) : Maths.Lerp(curSusness, ai.susness, 12 * Time.Delta);
        squareOut.Transform.Position = body.headTransform.Position + Vector2.UnitY;
        // Once sure, curSusness only drives the fade, so the width must not follow it down.
        squareIn.Transform.LocalScale = new(isSure ? 1 : curSusness, 1);
        Show(curSusness);
    }

    void Show(float strength)
    {
        squareOut.Color = Color.White with { A = Opacity * strength };
        squareIn.Color = Color.White with { A = strength };
    }
}
