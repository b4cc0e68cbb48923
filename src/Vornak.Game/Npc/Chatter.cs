using Vornak.Engine.Interface;

namespace Vornak.Npc;

/// <summary>
/// What somebody says, in a bubble above the head. Sits on the head and speaks only where it is seen. A more important line
/// cuts a lesser one short.
/// </summary>
public sealed class Chatter : Component
{
    /// <summary>Which of two lines is heard.</summary>
    const int Alert = 2, Spot = 5, Reload = 8, AllyDeath = 15, Death = 999, Ouch = 2000;

    /// <summary>Friends so near see somebody die.</summary>
    const float MourningDistance = 20;

    /// <summary>Of friends who stand nearer than this to one another only one says a thing.</summary>
    const float ChorusDistance = 8;

    /// <summary>More lines than that, so near, nobody could read.</summary>
    const int MostAtOnce = 3;

    static Transform? textCanvas;
    static readonly List<Collider> nearby = [];

    /// <summary>Who is speaking, in the order in which they began.</summary>
    static readonly List<Chatter> speakers = [];

    /// <summary>How much room the line takes, in units of the canvas.</summary>
    Vector2 size;

    public string[] alertLines = [], spotLines = [], reloadLines = [], allyDeathLines = [], deathLines = [], ouchLines = [];
    public int curPriority;
    /// <summary>Seconds left.</summary>
    public float curShowTime;
    [PlayOnly] public Label text = null!;
    /// <summary>Above the head.</summary>
    public float textHeight;
    /// <summary>A text on a canvas.</summary>
    public Template textPrefab = null!;
    [PlayOnly] public BodyScript? body;
    [PlayOnly] public AIScript? ai;
    /// <summary>Seconds until somebody who searches says something again.</summary>
    public float talkTime = 5;
    public bool saidSpotLine;

    protected override void Started()
    {
        body = GetInParents<BodyScript>();
        ai = GetInParents<AIScript>();
        body?.OnDeath.Add(Died);
        SceneObject bubble = textPrefab.Create(Vector2.Zero);
        bubble.Transform.SetParent(textCanvas != null ? textCanvas : MakeCanvas(), keepWorld: false);
        text = bubble.Get<Label>()!;
        text.Text = "";
    }

    static Transform MakeCanvas()
    {
        textCanvas = EngineCalls.NewObject.Call("TalkerCanvas", typeof(Canvas), typeof(CanvasResFix)).Transform;
        // Whatever they say, the player can read his health, and how he goes on after a death.
        textCanvas.Owner.Get<Canvas>()!.Order = -1;
        return textCanvas;
    }

    protected override void Disabled() => FallSilent();

    protected override void Removed()
    {
        body?.OnDeath.Remove(Died);
        if (text != null) text.Owner.Remove();
    }

    protected override void AfterFrame()
    {
        curShowTime -= Time.Delta;
        if (curShowTime <= 0) FallSilent();
        else PutOverHead();
    }

    void PutOverHead()
    {
        if (Camera.Main is { } camera) text.Transform.Position = FreePlace(camera.WorldToScreen(Transform.Position + new Vector2(0, textHeight)));
    }

    void FallSilent()
    {
        speakers.Remove(this);
        // With the whole scene the bubble may go first.
        if (text != null) text.Text = "";
    }

    /// <summary>Above the lines of others that began earlier and would lie under this one.</summary>
    Vector2 FreePlace(Vector2 place)
    {
        float scale = textCanvas!.LocalScale.X;
        for (int i = 0; i < speakers.Count && speakers[i] != this; i++)
        {
            Chatter other = speakers[i];
            Vector2 there = other.text.Transform.Position, away = place - there;
            bool overlaps = MathF.Abs(away.X) < scale * (size.X + other.size.X) / 2 && away.Y < scale * other.size.Y && away.Y > -scale * size.Y;
            if (!overlaps) continue;
            place.Y = there.Y + scale * other.size.Y + 1;
            // Up here may lie one that was out of the way before.
            i = -1;
        }
        return place;
    }

    protected override void WillBeDrawn()
    {
        if (body is not { isAlive: true, stamina: > 0 } || ai == null) return;
        if (ai.targetBody == null) saidSpotLine = false;
        if (body.weapon.isReloading) SayOneOf(reloadLines, Reload, 3);
        else if (ai.timeSinceLastSeen < 1 && ai.timeSinceFirstSaw < 1 && !saidSpotLine)
        {
            SayOneOf(spotLines, Spot, 2.5f);
            saidSpotLine = true;
        }
        else if (ai.alerted && !ai.isFighting && !ai.followPlayer) TalkToItself();
    }

    void TalkToItself()
    {
        talkTime -= Time.Delta;
        if (talkTime >= 0) return;
        talkTime = Chance.Range(5f, 10);
        SayOneOf(alertLines, Alert, 4);
    }

    void SayOneOf(string[] lines, int priority, float time)
    {
        if (lines.Length > 0 && !IsDrownedOut(priority)) Say(Chance.Of(lines), priority, time);
    }

    /// <summary>
    /// Others leave no room for it: a group does not greet, reload and mourn in chorus. Last words and pain are everybody's own,
    /// but not all at once.
    /// </summary>
    bool IsDrownedOut(int priority)
    {
        int others = 0;
        foreach (Chatter other in speakers)
        {
            if (other == this || Vector2.Distance(other.Transform.Position, Transform.Position) >= ChorusDistance) continue;
            if (priority < Death && other.curPriority == priority) return true;
            others++;
        }
        return others >= MostAtOnce;
    }

    public void Say(string textt, int prior, float time)
    {
        SayCall call = new() { Speaker = this, Text = textt, Priority = prior, Time = time };
        NpcHooks.Say.Run(ref call, static (ref c) => c.Speaker.Show(c.Text, c.Priority, c.Time));
    }

    void Show(string line, int priority, float time)
    {
        if (curPriority >= priority && curShowTime >= 0) return;
        (text.Text, curPriority, curShowTime) = (line, priority, time);
        float width = Math.Min(text.PreferredSize.X, text.Box.Size.X);
        size = new(width, text.HeightAt(text.Box.Size.X));
        speakers.Remove(this);
        speakers.Add(this);
        // Not first where the last line stood: whoever speaks as the picture is drawn is in it already.
        PutOverHead();
    }

    /// <summary>The body has lost a limb.</summary>
    public void Dismembered()
    {
        if (body is { isAlive: true }) SayOneOf(ouchLines, Ouch, 1.5f);
    }

    /// <summary>Somebody near has died.</summary>
    public void AllyDied()
    {
        ChatterCall call = new() { Speaker = this };
        NpcHooks.AllyDied.Run(ref call, static (ref c) => c.Speaker.Mourn());
    }

    void Mourn()
    {
        if (body is { isAlive: true, stamina: > 0 } && ai is { isFighting: true, followPlayer: false }) SayOneOf(allyDeathLines, AllyDeath, 2.5f);
    }

    public void Died()
    {
        ChatterCall call = new() { Speaker = this };
        NpcHooks.Died.Run(ref call, static (ref c) => c.Speaker.SayLastWords());
    }

    void SayLastWords()
    {
        if (body == null || ai == null || body.deHeaded || ai.timeSinceFirstSaw <= 0.5f) return;
        SayOneOf(deathLines, Death, 3);
        PhysicsWorld.OverlapCircle(Transform.Position, MourningDistance, Layers.Mask(Layers.Default), nearby);
        foreach (Collider collider in nearby)
            if (collider.Owner.Tag == "Body") collider.GetInChildren<Chatter>()?.AllyDied();
    }
}
