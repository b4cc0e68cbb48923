using System.Numerics;

namespace Vornak.Engine.Input;

/// <summary>Hands for tests. What they do counts from the next frame on, like the player's.</summary>
public static class ScriptedInput
{
    static readonly Fingers fingers = new();

    public static void Hold(Key key) => Keyboard.Press(key);
    public static void Release(Key key) => Keyboard.Release(key);

    /// <summary>Press and release within one frame.</summary>
    public static void Tap(Key key)
    {
        Keyboard.Press(key);
        Keyboard.Release(key);
    }

    /// <summary>In pixels from the bottom left corner.</summary>
    public static void Point(Vector2 position) => Mouse.MoveTo(position);

    public static void Click(Vector2 position, Key button = Key.Mouse0)
    {
        Mouse.MoveTo(position);
        Tap(button);
    }

    public static void TurnWheel(float notches) => Mouse.Turn(new(0, notches));
    public static void Type(string text) => Keyboard.Type(text);

    /// <summary>Puts a finger on the screen or moves it there.</summary>
    public static void Touch(int finger, Vector2 position)
    {
        Touches.Source = fingers;
        fingers.Put(finger, position);
    }

    /// <summary>One that is not there stays away.</summary>
    public static void Lift(int finger) => fingers.Lift(finger);

    /// <summary>Lets go of everything, for the next test.</summary>
    public static void Reset()
    {
        Keyboard.ReleaseAll();
        fingers.Clear();
        Touches.Source = null;
        Touches.ActAsMouse = true;
        Mouse.MoveTo(Vector2.Zero);
        InputDevices.Sample();
        InputDevices.Sample();
    }

    sealed class Fingers : ITouchSource
    {
        readonly SortedDictionary<int, (Vector2 Position, TouchPhase Next)> down = [];

        public void Put(int finger, Vector2 position) =>
            down[finger] = (position, down.TryGetValue(finger, out (Vector2 Position, TouchPhase Next) before) && before.Next != TouchPhase.Began ? TouchPhase.Moved : TouchPhase.Began);

        public void Lift(int finger)
        {
            if (down.TryGetValue(finger, out (Vector2 Position, TouchPhase Next) before)) down[finger] = (before.Position, TouchPhase.Ended);
        }

        public void Clear() => down.Clear();

        public void Read(List<Touch> touches)
        {
            foreach ((int finger, (Vector2 position, TouchPhase phase)) in down.ToArray())
            {
                touches.Add(new(finger, phase, position));
                if (phase == TouchPhase.Ended) down.Remove(finger);
                else down[finger] = (position, TouchPhase.Stationary);
            }
        }
    }
}
