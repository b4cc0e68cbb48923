namespace Vornak.Menu;

/// <summary>A mission as the menu lists it.</summary>
public sealed class Mission
{
    public string name = "", description = "", sceneName = "";

    /// <summary>How far in the campaign the player must be to start it.</summary>
    public int progressReq;

    /// <summary>Under this name the best rank is stored, plus 1.</summary>
    public string ScoreSetting => sceneName + "score";
}

/// <summary>The campaign: all missions in their order.</summary>
[StartOrder(20)]
public sealed class MissionSelect : Component
{
    public static MissionSelect? main;

    public List<Mission> missions = [];

    protected override void Started() => main = this;

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
    }

    public void TryLoadMission(int index)
    {
        if (index < 0 || index >= missions.Count || Settings.GetInt("progress") < missions[index].progressReq) return;
        MissionChoice call = new() { Mission = missions[index] };
        MenuHooks.MissionChosen.Run(ref call, static (ref c) => SceneLoader.Ensure().LoadScene(c.Mission.sceneName));
    }
}
