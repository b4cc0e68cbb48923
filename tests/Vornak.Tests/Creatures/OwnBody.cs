using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Player;

namespace Vornak.Tests.Creatures;

/// <summary>A level played in the body of some species, by keys and pointer.</summary>
static class OwnBody
{
    public static BodyScript Me => PlayerScript.player!.bodyScript;

    public static void Begin(string species, params LevelPart[] parts)
    {
        Settings.SetText("charPrefab", "Enemies/" + species);
        Played.BeginOnFloor(parts);
        Played.Run(0.5f);
    }

    /// <summary>Somebody who only stands there.</summary>
    public static BodyScript Add(float x, string team = "badguys", string species = "BaseEnemy")
    {
        BodyScript body = TestScenes.AddBody(new Vector2(x, 0.92f), species);
        body.team = team;
        return body;
    }

    /// <summary>The pointer stays at that place of the world, whatever the camera does.</summary>
    public static void Run(float seconds, Vector2 pointer, Action? everyFrame = null)
    {
        for (float t = 0; t < seconds; t += 0.02f)
        {
            ScriptedInput.Point(Camera.Main!.WorldToScreen(pointer));
            Loop.RunFrame(0.02f);
            everyFrame?.Invoke();
        }
    }
}
