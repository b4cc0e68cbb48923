namespace Vornak.Tools.Levels;

/// <summary>A picture that belongs to no part: decals, pieces of the place, chains. Some repeat over a length.</summary>
record Decor(string Picture, Vector2 Pos, float Turn, float Size, string Tint, float Length, bool Front);

/// <summary>The middle of a picture that shows a room as a player sees it.</summary>
record Frame(string Name, Vector2 Pos);

/// <summary>
/// One step of the way through a level: to a place of the feet, then shots at what stands at another one, then the use of what is
/// at hand, then a pause in seconds.
/// </summary>
record struct Step(Vector2? Place = null, Vector2? Target = null, bool Presses = false, float Pause = 0);

/// <summary>What a mission needs beside its level. It brings the player on in the campaign, or is none of it: then 0.</summary>
record Mission(string Scene, string Name, Place Place, int ProgressToSet, string[] Music, string Behind, List<string> Notes,
    List<Frame> Frames, List<Decor> Decor, List<Step> Way);
