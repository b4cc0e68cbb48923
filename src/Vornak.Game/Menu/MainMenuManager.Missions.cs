using Vornak.Engine.Interface;

namespace Vornak.Menu;

/// <summary>The list of missions, of which one is shown between its neighbours.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>At half its strength, beside the chosen mission, pure red can't be read in the dark.</summary>
    static readonly Color lockedBeside = new(1, 0.45f, 0.4f);

    static readonly Color locked = new(1, 0, 0), faint = Color.White.WithAlpha(0.25f);

    public Label curName = null!, nextName = null!, prevName = null!, curNum = null!, nextNum = null!, prevNum = null!;
    public Label description = null!, rankText = null!, startText = null!;

    /// <summary>The mission shown.</summary>
    public int curIndex;

    /// <summary>From D to X.</summary>
    public Color[] rankColors = [];

    /// <summary>On the title: the mission that comes next, and the best rank of all.</summary>
    public Label comingText = null!, bestRankText = null!;

    void OpenMissions()
    {
        List<Mission> missions = MissionSelect.main!.missions;
        if (!Settings.Has("newRanks"))
        {
            // Ranks were once counted in another way.
            Settings.SetInt("newRanks", 1);
            foreach (Mission mission in missions) Settings.SetInt(mission.ScoreSetting, 0);
        }
        int newest = missions.Where(IsOpen).Max(static m => m.progressReq);
        curIndex = missions.FindIndex(m => m.progressReq == newest);
        comingText.Text = $"MISSION {curIndex + 1}";
        if (Settings.GetInt("levelPref") is not 0 and var wanted)
        {
            currentScreen = Missions;
            curIndex = Math.Clamp(wanted, 0, missions.Count - 1);
            Settings.SetInt("levelPref", 0);
        }
        UpdateLevelText();
    }

    bool IsOpen(Mission mission) => progress >= mission.progressReq;

    public void UpdateLevelText()
    {
        List<Mission> missions = MissionSelect.main!.missions;
        ShowNeighbour(curIndex - 1, prevName, prevNum);
        ShowNeighbour(curIndex + 1, nextName, nextNum);
        Mission mission = missions[curIndex];
        bool isOpen = IsOpen(mission);
        curName.Text = mission.name;
        curNum.Text = $"{curIndex + 1}";
        curName.Color = isOpen ? Color.White : locked;
        description.Text = isOpen ? mission.description : "???";
        startText.Text = isOpen ? "Press SPACE to start" : "Mission locked\nComplete the previous mission to unlock";
        ShowRank(rankText, Settings.GetInt(mission.ScoreSetting));
    }

    void ShowNeighbour(int index, Label name, Label number)
    {
        List<Mission> missions = MissionSelect.main!.missions;
        bool exists = index >= 0 && index < missions.Count;
        name.Text = exists ? missions[index].name : "";
        number.Text = exists ? $"{index + 1}" : "";
        name.Color = number.Color = (exists && !IsOpen(missions[index]) ? lockedBeside : Color.White).WithAlpha(0.5f);
    }

    void ShowBestRank() => ShowRank(bestRankText, MissionSelect.main!.missions.Max(static m => Settings.GetInt(m.ScoreSetting)));

    /// <param name="score">As it is stored: the rank plus 1.</param>
    void ShowRank(Label text, int score)
    {
        text.Text = score > 0 ? MissionManager.IntToRank(score - 1) : "--";
        text.Color = score > 0 && score <= rankColors.Length ? rankColors[score - 1] : faint;
    }

    public void StartMission()
    {
        Click();
        MissionSelect.main!.TryLoadMission(curIndex);
    }

    /// <summary>Begins the campaign anew. The best ranks stay.</summary>
    public void ResetProgress()
    {
        Settings.SetInt("progress", 0);
        for (int i = 0; i < MostCharacters; i++) Settings.SetInt($"charUnlocked{i}", 0);
        Settings.SetInt("charIndex", 0);
        Settings.SetText("charPrefab", characters[0].prefabPath);
        SceneList.Load(Scene);
    }
}
