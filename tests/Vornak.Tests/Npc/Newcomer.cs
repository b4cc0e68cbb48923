using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Player;

namespace Vornak.Tests.Npc;

/// <summary>
/// Plays for the first time: sees late, follows with a shaky hand, shoots slowly, reloads when it clicks and never dodges.
/// May know that one can duck behind things, or run up to people and kick them.
/// </summary>
sealed class Newcomer(int seed, bool ducks = false, bool kicks = false)
{
    const float FrameLength = 0.02f;

    /// <summary>Seconds until the first shot, and between two clicks at least.</summary>
    const float Surprise = 0.7f, ClickPause = 0.55f;

    /// <summary>Seconds that the hand is late, and how far it may go wrong, in units of the world.</summary>
    const float Lateness = 0.2f, Error = 3.6f;

    /// <summary>Seconds in sight and behind cover, in turn, and how near somebody must be to end that.</summary>
    const float Peek = 0.8f, Rest = 1.4f, TooNear = 3;

    readonly Random chance = new(seed);
    Vector2 hand, error;
    float clock, untilClick = Surprise, untilError;

    static BodyScript Me => PlayerScript.player!.bodyScript;

    /// <summary>Until one side is dead. True for a victory. A barrel is shot at first.</summary>
    public bool Beats(IReadOnlyList<BodyScript> enemies, Vector2? barrel = null)
    {
        hand = Me.Transform.Position;
        for (; clock < 90 && Me.isAlive; clock += FrameLength)
        {
            List<BodyScript> left = [.. enemies.Where(static e => e.isAlive)];
            if (left.Count == 0) break;
            BodyScript enemy = left.MinBy(e => Distance(e) + (kicks && !e.CanMove() ? 5 : 0))!;
            Aim(clock < 2.5f && barrel is { } goal ? goal : enemy.limbs[ducks ? BodyScript.Head : 1].Transform.Position);
            Play(enemy);
            Loop.RunFrame(FrameLength);
        }
        ScriptedInput.Reset();
        return Me.isAlive && enemies.All(static e => !e.isAlive);
    }

    static float Distance(BodyScript enemy) => MathF.Abs(enemy.Transform.Position.X - Me.Transform.Position.X);

    void Aim(Vector2 goal)
    {
        untilError -= FrameLength;
        if (untilError < 0) (untilError, error) = (0.4f, Error * new Vector2(Wrong(), Wrong()));
        hand = Vector2.Lerp(hand, goal + error, FrameLength / Lateness);
        ScriptedInput.Point(Camera.Main!.WorldToScreen(hand));
    }

    /// <summary>From -1 to 1, mostly little.</summary>
    float Wrong() => (chance.NextSingle() + chance.NextSingle() + chance.NextSingle() + chance.NextSingle() - 2) / 2;

    void Play(BodyScript enemy)
    {
        float distance = Distance(enemy);
        bool isHidden = ducks && distance > TooNear && (Me.weapon.isReloading || clock % (Peek + Rest) > Peek);
        Hold(Key.S, isHidden);
        if (Me.weapon.ammo < 1) ScriptedInput.Tap(Key.R);
        if (kicks)
        {
            bool isToTheRight = enemy.Transform.Position.X > Me.Transform.Position.X;
            Hold(Key.A, distance > 1.5f && !isToTheRight);
            Hold(Key.D, distance > 1.5f && isToTheRight);
            if (distance < 2 && chance.NextSingle() < 0.08f) ScriptedInput.Tap(Key.F);
        }
        untilClick -= FrameLength;
        if (untilClick > 0 || isHidden) return;
        untilClick = ClickPause + 0.2f * chance.NextSingle();
        ScriptedInput.Tap(Key.Mouse0);
    }

    static void Hold(Key key, bool isHeld)
    {
        if (isHeld) ScriptedInput.Hold(key);
        else ScriptedInput.Release(key);
    }
}
