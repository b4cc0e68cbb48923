using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Levels;
using Vornak.World;

namespace Vornak.Online;

/// <summary>A lamp of the level that its number switches off and on, and that others can change. It hangs below the lamp, which has a tag of its own.</summary>
public sealed class ToggleableLampRuntime : CustomPropRuntime<LevelPart>
{
    public int LampId => data.id;
    public PointLight Light { get; private set; } = null!;

    /// <summary>Only in levels that do something with it: for all others lamps are as they were.</summary>
    internal static void AttachAll()
    {
        bool areChanged = Find.First<LampColorChangerRuntime>() != null || Find.First<LampIntensityChangerRuntime>() != null;
        foreach (LampLook lamp in Find.All<LampLook>(includeInactive: true))
        {
            if (lamp.Get<LevelPartGame>() is not { part: var part } || part.id <= 0 && !areChanged) continue;
            SceneObject relay = new("MP Lamp Activation Relay", lamp.Transform) { Tag = Activation.Tag };
            relay.Add<ToggleableLampRuntime>().Configure(part, default);
        }
    }

    private protected override int[] ListInputs() => data.id > 0 ? [data.id] : [];
    private protected override void Begin(Vector2 size) => Light = GetInParents<PointLight>()!;

    private protected override void Activated(int input)
    {
        if (IsDecidedHere && Light != null) Light.Active = !Light.Active;
    }
}

/// <summary>Changes all lamps of a number, at once or little by little.</summary>
public abstract class LampChangerRuntime<TData> : CustomPropRuntime<TData>
{
    readonly record struct Before(PointLight Light, Color Color, float Intensity);

    readonly List<Before> changing = [];
    (Color? Color, float? Intensity) target;
    float elapsed, seconds;

    /// <summary>Whoever asks for the same once more does not begin anew.</summary>
    private protected void Change(int lampId, Color? color, float? intensity, float delay)
    {
        if (!IsDecidedHere || changing.Count > 0 && target == (color, intensity)) return;
        (target, seconds, elapsed) = ((color, intensity), delay, 0);
        changing.Clear();
        foreach (ToggleableLampRuntime lamp in Find.All<ToggleableLampRuntime>())
            if (lamp.LampId == lampId && lamp.Light is { } light && light != null) changing.Add(new(light, light.Color, light.Intensity));
        if (delay <= 0) Advance(1);
    }

    protected override void Frame()
    {
        if (changing.Count == 0) return;
        elapsed += Time.Delta;
        Advance(Math.Min(elapsed / seconds, 1));
    }

    void Advance(float share)
    {
        foreach ((PointLight light, Color color, float intensity) in changing)
        {
            // A broken one flickers out.
            if (light == null || light.Get<Collider>() == null) continue;
            if (target.Color is { } toColor) light.Color = Color.Lerp(color, toColor, share);
            if (target.Intensity is { } toIntensity) light.Intensity = float.Lerp(intensity, toIntensity, share);
        }
        if (share >= 1) changing.Clear();
    }
}

public sealed class LampColorChangerData
{
    public int activationId, lampId;
    public string color = "#FFFFFF";

    /// <summary>Seconds.</summary>
    public float delay;
}

public sealed class LampColorChangerRuntime : LampChangerRuntime<LampColorChangerData>
{
    private protected override int[] ListInputs() => [data.activationId];

    private protected override void Activated(int input)
    {
        if (Color.TryParse(data.color, out Color color)) Change(data.lampId, color, null, data.delay);
    }
}

public sealed class LampIntensityChangerData
{
    public int activationId, lampId;
    public float intensity = 1;

    /// <summary>Seconds.</summary>
    public float delay;
}

public sealed class LampIntensityChangerRuntime : LampChangerRuntime<LampIntensityChangerData>
{
    private protected override int[] ListInputs() => [data.activationId];
    private protected override void Activated(int input) => Change(data.lampId, null, Math.Max(0, data.intensity), data.delay);
}
