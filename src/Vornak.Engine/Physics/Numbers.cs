using System.Numerics;
using System.Runtime.CompilerServices;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Physics;

/// <summary>
/// Levels and other players supply places, sizes and speeds. One that is no number, or so large that reckoning with it ends in none,
/// would spread over the whole world within a few steps, so it is refused at the door.
/// </summary>
static class Numbers
{
    /// <summary>Far more than any level needs; its square is still a number, and so is what the solver makes of it.</summary>
    const float Largest = 1e7f;

    /// <summary>True if the value is fit for use and another than before.</summary>
    public static bool Take(ref float kept, float value, Component of, [CallerMemberName] string name = "")
    {
        if (!AreFine(value, of, name) || kept == value) return false;
        kept = value;
        return true;
    }

    public static bool Take(ref Vector2 kept, Vector2 value, Component of, [CallerMemberName] string name = "")
    {
        if (!AreFine(value, of, name) || kept == value) return false;
        kept = value;
        return true;
    }

    public static bool AreFine(float value, Component of, [CallerMemberName] string name = "")
    {
        if (MathF.Abs(value) <= Largest) return true;
        Warn(of, name);
        return false;
    }

    public static bool AreFine(Vector2 value, Component of, [CallerMemberName] string name = "")
    {
        if (MathF.Abs(value.X) <= Largest && MathF.Abs(value.Y) <= Largest) return true;
        Warn(of, name);
        return false;
    }

    static void Warn(Component of, string name) =>
        Log.Warning($"{of.Owner.Name}: {of.GetType().Name}.{name} was given something that is no number or far too large, and ignores it.");
}
