namespace Vornak.Online;

/// <summary>
/// Who steps in first where several do: the places of online play in the rows of hooks, in order. Whoever must come before or after one
/// of them takes a line between.
/// </summary>
static class HookPlace
{
    public const int
        /// <summary>What players do to each other.</summary>
        Players = 0,
        Puppets = 1,
        World = 2,
        /// <summary>The shared editor, which may refuse whatever changes or ends it.</summary>
        Editor = 3,
        Props = 4,
        PropHunt = 5,
        Rules = 6,
        /// <summary>What whoever carries somebody, or is carried, can't do.</summary>
        Carrying = 7,
        Npcs = 10,
        /// <summary>What is told of enemies, once all others have had their say.</summary>
        NpcNews = 11,
        Sounds = 12,
        Time = 20,
        /// <summary>Behind the level editor, which may refuse a load, and before a guest's own restart.</summary>
        Scenes = 21,
        Display = 25,
        /// <summary>What the player keeps of levels: how well he did, once the mission has ended, and those that he has built.</summary>
        OwnLevels = 26,
        Restarts = 30,
        Observer = 40,
        /// <summary>The keys that the display offers.</summary>
        Prompts = 60,
        Stations = 61,
        Graffiti = 62,
        Presence = 70;
}
