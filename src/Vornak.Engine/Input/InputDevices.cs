namespace Vornak.Engine.Input;

static class InputDevices
{
    /// <summary>What happened since the last frame becomes the state of this one, and stays so until the next.</summary>
    public static void Sample()
    {
        Keyboard.BeginFrame();
        Mouse.BeginFrame();
        Touches.BeginFrame();
        Axes.BeginFrame();
    }
}
