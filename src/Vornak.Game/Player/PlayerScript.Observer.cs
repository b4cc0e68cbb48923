using Vornak.Mobile;

namespace Vornak.Player;

/// <summary>The second hidden mode: the level goes dark and stands still, and somebody comes.</summary>
public sealed partial class PlayerScript
{
    const float LightLeft = 0.03f;

    /// <summary>The observer begins so far above the player, and comes at this speed, whatever time does.</summary>
    const float ComesFrom = 20, ObserverSpeed = 3;

    /// <summary>Nearer than this, the player is found.</summary>
    const float Near = 1;

    /// <summary>The music grows from so far away on.</summary>
    const float EarShot = 40;

    /// <summary>How likely time stands still in a frame.</summary>
    const float FreezeChance = 0.01f;

    /// <summary>What he asks whoever has called him, on the error screen.</summary>
    public const string ObserverQuestion = "why did you do that";

    /// <summary>The observer is here.</summary>
    public bool observed;
    public Transform observer = null!;

    public void Observify()
    {
        PlayerCall call = new() { Player = this };
        PlayerHooks.Observify.Run(ref call, static (ref c) =>
        {
            if (!c.Player.observed) c.Player.CallObserver();
        });
    }

    void CallObserver()
    {
        observed = true;
        foreach (PointLight light in Find.All<PointLight>()) light.Intensity = LightLeft;
        foreach (GlobalLight light in Find.All<GlobalLight>()) light.Intensity = LightLeft;
        GameManager.main.EnableAllAis();
        foreach (BodyScript body in Find.All<BodyScript>())
            if (!body.isPlayer) body.Active = false;
        foreach (AIScript brain in Find.All<AIScript>()) brain.Active = false;
        DisturbThings();
        Camera.Main?.Background = Color.Black;
        if (!missFinished) ShowHud(false);
        VornakMobileBootstrap.ApplyFrameSync();
        observer.Position = bodyScript.Transform.Position + new Vector2(0, ComesFrom);
        observer.Owner.Active = true;
        NewMusicManager.main?.Observify();
        if (MusicManager.main is { } music)
        {
            music.source.Stop();
            music.source2.Stop();
            music.Active = false;
        }
        EngineCalls.LogError.Call(ObserverQuestion);
    }

    /// <summary>He is gone. What he has left is dark and empty, so the level begins again.</summary>
    public void EndObservation()
    {
        if (!observed) return;
        observed = false;
        observer.Owner.Active = false;
        if (!missFinished) StartRoutine(BeginAgain());
    }

    static IEnumerator<Wait> BeginAgain()
    {
        // Whoever goes to the menu does so in this frame, and comes first.
        yield return Wait.Frame;
        GameManager.main.Restart();
    }

    /// <summary>Weights and sizes are no longer what they were. What had no weight keeps none.</summary>
    static void DisturbThings()
    {
        foreach (RigidBody thing in Find.All<RigidBody>())
            if (thing.GravityScale != 0 && thing.Get<BodyScript>() == null && thing.Get<LimbScript>() == null)
                thing.GravityScale = 0.75f + 0.5f * PlayerHooks.Disorder.Call(thing, 0);
        foreach (CrateScript crate in Find.All<CrateScript>())
            crate.Transform.LocalScale = new Vector2(0.8f) + 0.4f * new Vector2(PlayerHooks.Disorder.Call(crate.rb, 1), PlayerHooks.Disorder.Call(crate.rb, 2));
    }

    void BeObserved()
    {
        if (!observed) return;
        if (Chance.Happens(FreezeChance)) StartRoutine(FreezeGame());
        Vector2 way = bodyScript.Transform.Position - observer.Position;
        float distance = way.Length();
        observer.Position += Maths.ClampLength(way, ObserverSpeed * Time.UnscaledDelta);
        NewMusicManager.main?.intensity = Maths.Lerp(1, 0.1f, distance / EarShot);
        if (distance < Near) EngineCalls.Quit.Call();
        Vector2 gaze = bodyScript.headTransform.Position - observer.Position;
        observer.Angle = Angles.Of(gaze);
        observer.LocalScale = new(1, gaze.X < 0 ? -1 : 1);
    }

    public IEnumerator<Wait> FreezeGame()
    {
        Time.Scale = 0;
        ScreenFXManager.main?.fullStopTime = 1;
        yield return Wait.RealSeconds(1);
        Time.Scale = 1;
    }
}
