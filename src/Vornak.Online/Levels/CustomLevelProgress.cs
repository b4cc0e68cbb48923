using System.Security.Cryptography;
using System.Text;
using Vornak.Editor;
using Vornak.Engine.Graphics;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>Tells custom levels apart, and keeps how well the player did in each.</summary>
public static class CustomLevelProgress
{
    /// <summary>What is kept is the place in this row, counted from 1.</summary>
    const string Ranks = "DCBASUX";

    static readonly Color[] colors =
    [
        new(0.8f, 0.25f, 0.25f), new(0.9f, 0.5f, 0.2f), new(0.95f, 0.82f, 0.2f), new(0.3f, 0.78f, 0.45f), new(0.28f, 0.75f, 0.95f), new(0.78f, 0.42f, 0.95f), Color.White
    ];

    /// <summary>Of the level that is being played; empty when no rank is kept for it.</summary>
    public static string ActiveHash { get; private set; } = "";

    /// <summary>The hash of the code exactly as given.</summary>
    public static string GetHash(string? code) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(code ?? "")));

    /// <summary>Ranks belong to the level of that hash from now on, or with an empty one to none.</summary>
    public static void SetActive(string hash) => ActiveHash = hash;

    public static void Attach()
    {
        GameHooks.FinishMission.Attach(HookPlace.OwnLevels, end: static (ref call, ran, ref _) =>
        {
            // The next level is known already while the old one can still be finished.
            if (ran && SceneList.Current.Name == LevelLoader.Scene && SceneLoader.main is not { isLoading: true }) Record(call.Mission.finalRankText.Text);
        });
        // Whoever tests what he builds has not played a level of somebody else.
        EditorHooks.PlayTest.Attach(HookPlace.OwnLevels, end: static (ref _, ran, ref _) =>
        {
            if (ran) SetActive("");
        });
    }

    /// <summary>A worse run lowers nothing.</summary>
    internal static void Record(string rank)
    {
        int reached = rank.Length == 1 ? Ranks.IndexOf(rank[0]) + 1 : 0;
        if (ActiveHash.Length == 0 || reached <= Settings.GetInt(KeyOf(ActiveHash))) return;
        Settings.SetInt(KeyOf(ActiveHash), reached);
        Settings.Save();
    }

    /// <summary>The best one, and the colour in which it shows; nothing for a level that was never finished.</summary>
    public static (string Letter, Color Color)? RankOf(string hash) =>
        Settings.GetInt(KeyOf(hash)) is >= 1 and <= 7 and int reached ? (Ranks[reached - 1].ToString(), colors[reached - 1]) : null;

    static string KeyOf(string hash) => hash + "score";
}
