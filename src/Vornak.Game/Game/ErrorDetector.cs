using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>
/// Stops the game when something went wrong and shows what, until the player goes on. There is one for all scenes; those
/// that later scenes bring along remove themselves. It comes after all others that set the time scale.
/// </summary>
[Order(1100)]
public sealed class ErrorDetector : Component
{
    /// <summary>A clip that was asked to play from beyond its end. Nobody notices.</summary>
    const string Harmless = "Error executing result (An invalid seek position was passed to this function. )";

    public static ErrorDetector? main;

    /// <summary>The panel, hidden while all is well.</summary>
    public SceneObject image = null!;
    public Label errorText = null!, flavorText = null!;
    public string[] flavorTexts = [];
    public string lastLog = "";
    public AudioClip[] errorSounds = [];

    protected override void Created()
    {
        if (main != null)
        {
            Owner.Remove();
            return;
        }
        main = this;
        Owner.Keep();
        Log.Written += Hear;
    }

    protected override void Removed()
    {
        if (ReferenceEquals(main, this)) main = null;
        Log.Written -= Hear;
    }

    void Hear(LogLine line)
    {
        if (line.Kind is LogKind.Information or LogKind.Warning || line.Text.Contains(Harmless) || image.Active) return;
        string text = line.Text + "\n\n" + line.StackTrace;
        // What comes again in each frame would never let the player go on.
        if (text == lastLog) return;
        lastLog = errorText.Text = text;
        flavorText.Text = Chance.Of(flavorTexts);
        image.Active = true;
        Time.Scale = 0;
        Get<AudioSource>()!.PlayOneShot(Chance.Of(errorSounds));
    }

    protected override void Frame()
    {
        if (!image.Active) return;
        Time.Scale = 0;
        if (QVInput.GetKeyDown(Key.C)) CopyToClipboard();
        if (QVInput.GetKeyDown(Key.Semicolon)) Close();
    }

    public void CopyToClipboard() => Clipboard.Text = errorText.Text;

    public void Close()
    {
        image.Active = false;
        Time.Scale = 1;
        if (GameManager.IsInLevel) GameManager.main.UnPause();
    }

    /// <summary>The scene from its beginning. It needs no loading screen, which may be what broke.</summary>
    public void Restart()
    {
        image.Active = false;
        Time.Scale = 1;
        if (SceneList.Exists(SceneList.Current.Name)) SceneList.Load(SceneList.Current.Name);
    }
}
