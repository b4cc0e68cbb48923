using Vornak.Editor;
using Vornak.Engine.Audio;
using Vornak.Engine.Interface;
using Vornak.Mobile;

namespace Vornak.Online;

/// <summary>
/// A host tells how many frames a second his game makes. Once that has been too few for a while, the others are warned; and so they are
/// when he says nothing more.
/// </summary>
public sealed class HostSpeed : Component
{
    const double SampleTime = 0.5, Patience = 5, SoundEvery = 10;

    /// <summary>A server without a window makes 50.</summary>
    const int Enough = 45;
    const int Alarming = 20;

    static readonly string[] warnings =
        ["[!] The host cannot handle the load. Issues with props are inevitable.", "[.] The host cannot handle the load. Issues with props are inevitable."];

    double sampleBegan, lowSince = -1, nextSound;
    int frames;
    Label? warning;
    string toldSilence = "";

    /// <summary>0 while unknown.</summary>
    public static int FramesPerSecond { get; private set; }

    public bool IsTooSlow => lowSince >= 0 && Time.RealNow - lowSince >= Patience;

    protected override void Frame()
    {
        if (!MultiplayerSession.IsActive) FramesPerSecond = 0;
        else if (MultiplayerSession.IsHosting) Measure();
        else MultiplayerSession.TakeAll<HostFpsPacket>(static (_, packet) => FramesPerSecond = packet.FPS);
        bool isLow = FramesPerSecond is > 0 and < Enough && !MultiplayerSession.IsHosting;
        if (!isLow) (lowSince, nextSound) = (-1, 0);
        else if (lowSince < 0) lowSince = Time.RealNow;
        Warn(Clock.Now);
    }

    void Measure()
    {
        frames++;
        double passed = Time.RealNow - sampleBegan;
        if (passed < SampleTime) return;
        FramesPerSecond = (int)Math.Round(frames / passed);
        (frames, sampleBegan) = (0, Time.RealNow);
        MultiplayerSession.Send(new HostFpsPacket((ushort)Math.Clamp(FramesPerSecond, 0, ushort.MaxValue)), 0);
    }

    /// <summary>Above the weapons and beside all ammunition, and where touch controls leave room.</summary>
    static Label? MakeWarning()
    {
        Label? made = MultiplayerHud.Instance?.Ui.CreateText(new(1, 0), new(-140, 150), new(800, 30), 16, HorizontalAlignment.Right, bold: true);
        // Who waits in the dark for a host that has died must know.
        made?.Owner.Add<Canvas>().Order = ScreenMessageOverlay.Order + 1;
        if (made?.Owner.Add<TouchPlace>() is { } place) (place.anchor, place.pivot, place.position) = (Vector2.One, Vector2.One, new(-20, -120));
        return made;
    }

    internal void Warn(long now)
    {
        LevelEditor? editor = LevelEditor.main;
        int? left = NetworkAvatarManager.LocalBody != null || editor != null ? MultiplayerSession.SecondsLeftForHost(now) : null;
        string silence = left is { } seconds ? $"The host does not answer. Back to the menu in {seconds}" : "";
        // Once a second, so that what the editor has to say itself is read in between.
        if (silence != toldSilence && silence != "") editor?.SetInfoText(silence);
        toldSilence = silence;
        // Nothing moves in the menu and in the level editor.
        if (left == null && !IsTooSlow || !GameManager.IsInLevel)
        {
            warning?.Owner.Active = false;
            return;
        }
        warning ??= MakeWarning();
        if (warning == null) return;
        warning.Owner.Active = true;
        warning.Text = left != null ? silence : warnings[(int)(Time.RealNow * 2) % 2];
        warning.Color = left != null || FramesPerSecond < Alarming ? new(1, 0, 0) : new(1, 0.52f, 0);
        if (left != null || FramesPerSecond >= Alarming || Time.RealNow < nextSound) return;
        nextSound = Time.RealNow + SoundEvery;
        Sound.Play(Resources.Load<AudioClip>("Sounds/oxygenAlert"), Vector2.Zero, twoDimensional: true, pitchShift: false, volume: 0.65f);
    }
}
