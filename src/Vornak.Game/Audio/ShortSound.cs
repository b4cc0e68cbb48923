namespace Vornak.Audio;

/// <summary>
/// The object of a short sound. When the sound is over it waits, switched off, for the next one: steps and shots come by the
/// hundred. One that moved with something that is gone has gone too.
/// </summary>
sealed class ShortSound : Component
{
    /// <summary>Among so many nobody hears another one.</summary>
    const int MostAtOnce = 200;

    static readonly Stack<ShortSound> waiting = new(256);
    static int playing;

    double end;

    public static bool HasRoom => playing < MostAtOnce;

    public AudioSource Source { get; private set; } = null!;

    /// <summary>Begins at a place, and moves with what it follows.</summary>
    public static ShortSound Take(Vector2 position, Transform? follow)
    {
        ShortSound? sound = null;
        while (sound == null && waiting.TryPop(out sound)) { }
        if (sound == null)
        {
            SceneObject made = EngineCalls.NewObject.Call("Quick Audio", typeof(AudioSource), typeof(ShortSound));
            sound = made.Get<ShortSound>()!;
            sound.Source = made.Get<AudioSource>()!;
        }
        sound.Owner.Active = true;
        sound.Transform.Position = position;
        // As deep as the ears, so that only the distance on the plane counts.
        sound.Transform.Z = Camera.Main?.Transform.Z ?? 0;
        if (follow != null) sound.Transform.Parent = follow;
        return sound;
    }

    protected override void Enabled() => playing++;
    protected override void Disabled() => playing--;

    public void EndAfter(float seconds) => end = Time.Now + seconds;

    protected override void Frame()
    {
        if (Time.Now < end) return;
        Transform.Parent = null;
        Owner.Active = false;
        waiting.Push(this);
    }
}
