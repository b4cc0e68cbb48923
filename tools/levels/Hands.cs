using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Player;

namespace Vornak.Tools.Levels;

/// <summary>What leads the one who walks a mission: the player's own keys and the mouse, unless a test has other hands.</summary>
class Hands
{
    static Key KeyOf(string action) => PlayerScript.player!.keys[action];

    public virtual void Hold(string action, bool isHeld)
    {
        if (isHeld) ScriptedInput.Hold(KeyOf(action));
        else ScriptedInput.Release(KeyOf(action));
    }

    public virtual void Tap(string action) => ScriptedInput.Tap(KeyOf(action));

    /// <summary>At a place in the world.</summary>
    public virtual void Aim(Vector2 place) => ScriptedInput.Point(Camera.Main!.WorldToScreen(place));

    /// <summary>Before each frame.</summary>
    public virtual void Move() { }

    public virtual void LetGo() => ScriptedInput.Reset();
}
