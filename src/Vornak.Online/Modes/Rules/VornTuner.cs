namespace Vornak.Online;

/// <summary>The changes to species that are in force in this lobby: the host's own, or those that he sent.</summary>
public static class VornTuner
{
    static readonly Lock snapshotLock = new();
    static string overrides = "";
    static int revision, receivedRevision;

    /// <summary>By template and number of the stat.</summary>
    public static Dictionary<string, float> Values { get; private set; } = [];
    public static bool ApplyToPlayers { get; private set; } = true;
    public static bool ApplyToNpcs { get; private set; }

    /// <summary>Grows with each change.</summary>
    public static int Generation { get; private set; }

    /// <summary>What belongs together, for the settings packet. Any thread.</summary>
    public static (int Revision, string Overrides, bool ApplyToPlayers, bool ApplyToNpcs) Snapshot
    {
        get { lock (snapshotLock) return (revision, overrides, ApplyToPlayers, ApplyToNpcs); }
    }

    public static void Reset()
    {
        Values = [];
        lock (snapshotLock) (revision, overrides, ApplyToPlayers, ApplyToNpcs) = (0, "", true, false);
        receivedRevision = 0;
        Generation++;
    }

    /// <summary>On the host. Fails with an <see cref="ArgumentException"/> when the text makes no sense.</summary>
    public static void Configure(string text, bool players, bool npcs)
    {
        text = Normalize(text, false);
        lock (snapshotLock)
        {
            if (text == overrides && players == ApplyToPlayers && npcs == ApplyToNpcs) return;
            (overrides, ApplyToPlayers, ApplyToNpcs) = (text, players, npcs);
            revision++;
        }
        Receive(revision, text, players, npcs);
    }

    /// <summary>On everybody's device; what is older than the last one changes nothing.</summary>
    public static void Receive(int revision, string text, bool players, bool npcs)
    {
        if (revision < receivedRevision) return;
        Values = VornTunerValues.Parse(Normalize(text, false), false);
        lock (snapshotLock) (ApplyToPlayers, ApplyToNpcs) = (players, npcs);
        receivedRevision = revision;
        Generation++;
    }

    /// <summary>The text without what is as it would be anyway. Fails when it names somebody who is no character.</summary>
    public static string Normalize(string? text, bool clampToRange)
    {
        Dictionary<string, float> values = VornTunerValues.Parse(text ?? "", clampToRange);
        foreach ((string key, float value) in values.ToArray())
        {
            string path = VornTunerValues.PathOf(key);
            if (!Characters.All.Any(known => known.Prefab == path)) throw new ArgumentException("Unknown VornTuner character.");
            BodyScript body = Prefab(path) ?? throw new ArgumentException("Missing VornTuner character.");
            VornTunerValues.ValidKey(key, out int stat);
            if (IsNearly(value, VornTunerValues.DefaultValue(body, stat))) values.Remove(key);
        }
        return VornTunerValues.Serialize(values);
    }

    /// <summary>The body of the character as its template has it.</summary>
    public static BodyScript? Prefab(string path) => Resources.Load<Template>(path)?.GetInChildren<BodyScript>();

    // ---- On bodies ----

    /// <summary>From now on the body follows the tuner.</summary>
    internal static VornTunerBodyState Tune(BodyScript body) => body.Get<VornTunerBodyState>() ?? body.Owner.Add<VornTunerBodyState>();

    /// <summary>What a stat of this body is tuned to; the fallback when it isn't.</summary>
    public static float Value(BodyScript body, int stat, float fallback) => body.Get<VornTunerBodyState>()?.Value(stat, fallback) ?? fallback;

    internal static float? Find(string character, int stat, bool isPlayer) =>
        MultiplayerSession.IsActive && Values.Count > 0 && (isPlayer ? ApplyToPlayers : ApplyToNpcs) && Values.TryGetValue(VornTunerValues.Key(character, stat), out float value)
            ? value : null;

    static bool IsNearly(float a, float b) => MathF.Abs(a - b) < 0.000001f * MathF.Max(MathF.Abs(a), MathF.Abs(b)) || a == b;
}
