namespace Vornak.Game;

public struct GameCall
{
    public GameManager Game;
}

public struct OnscreenCall
{
    public GameManager Game;
    public BodyScript Body;
    public bool IsOnscreen;
}

public struct SwitchCall
{
    public GameManager Game;
    public LimbScript Limb;
}

public struct MissionCall
{
    public MissionManager Mission;
}

/// <summary>Where other layers step into the run of a level, and the calls they may replace.</summary>
public static class GameHooks
{
    public static readonly Operation<GameCall> Frame = new(), Pause = new(), Restart = new(), MainMenu = new(), BackToEditor = new();
    public static readonly Operation<OnscreenCall> IsOnscreen = new();
    public static readonly Operation<SwitchCall> Switch = new();
    public static readonly Operation<MissionCall> MissionFrame = new(), EnemyKilled = new(), FinishMission = new();

    /// <summary>Switches the object of a character that comes near or is left behind.</summary>
    public static readonly Replaceable<Action<SceneObject?, bool>> SetAiActive = new(static (character, active) =>
    {
        if (character != null && character.Active != active) character.Active = active;
    });

    /// <summary>Whether the dead player may go on in the body of somebody else, or in one of leftovers.</summary>
    public static readonly Replaceable<Func<bool>> MayTakeBody = new(static () => true);

    /// <summary>The key that makes a new body.</summary>
    public static readonly Replaceable<Func<Key>> ReformKey = new(static () => Key.R);

    /// <summary>Whether somebody watches the player from the dark, given the player's own mark. Then there is no pause.</summary>
    public static readonly Replaceable<Func<bool, bool>> IsObserved = new(static observed => observed);

    /// <summary>Whether the level is the place where players meet, from which the editor's key leads to the menu.</summary>
    public static readonly Replaceable<Func<bool>> IsInPlaza = new(static () => false);
    public static readonly Replaceable<Action> LeavePlaza = new(static () => { });
}
