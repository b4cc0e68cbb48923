/*
 * Collects an add-on's controls as delegates of one shape per kind, so that the lobby window can
 * show them without knowing the add-on's types. The section keeps no setting itself: reading asks
 * the add-on, and writing passes the value on after parsing, clamping or looking it up.
 * MultiplayerApi.RegisterLobbySection creates the section, lets the add-on call the Add methods,
 * and then seals it; adding a control after that throws.
 */
using System.Globalization;

namespace VornakMultiplayer;

/// <summary>
/// An add-on's part of the lobby settings: controls that read and write what the add-on keeps. The lobby window lists them below
/// its own: all toggles, then fields, choices and buttons. Main thread.
/// </summary>
public sealed class LobbySection
{
    public enum InputKind { Text, Integer, Decimal }

    /// <summary>
    /// An int needs at most 11 characters, as in -2147483648.
    /// </summary>
    const int LongestInteger = 11, LongestDecimal = 32;

    bool sealedSection;

    internal string Title { get; }

    /// <summary>The host's settings are in force.</summary>
    internal Action? OnApplied { get; }

    internal List<(string Label, Func<bool> Read, Action<bool> Write)> Toggles { get; } = [];

    /// <summary>Writing returns whether the text made sense.</summary>
    internal List<(string Label, Func<string?> Read, Func<string, bool> Write, int MaxLength, InputKind Kind, string? Range)> Inputs { get; } = [];

    /// <summary>Options are known by their place.</summary>
    internal List<(string Label, string[] Options, Func<int> Read, Action<int> Write)> Choices { get; } = [];
    internal List<(string Label, Action Click, bool AllowGuests)> Buttons { get; } = [];

    internal LobbySection(string title, Action? onApplied) => (Title, OnApplied) = (title, onApplied);

    /// <summary>The window lists a section once: what came later would never show.</summary>
    internal void Seal() => sealedSection = true;

    public void AddToggle(string label, Func<bool> read, Action<bool> write)
    {
        Check(label, read, write);
        Toggles.Add((label, read, write));
    }

    /// <param name="allowGuests">Others than the host may press it too.</param>
    public void AddButton(string label, Action click, bool allowGuests = false)
    {
        CheckLabel(label);
        ArgumentNullException.ThrowIfNull(click);
        Buttons.Add((label, click, allowGuests));
    }

    public void AddText(string label, Func<string?> read, Action<string> write, int maxLength)
    {
        Check(label, read, write);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(maxLength);
        // Free text has no wrong form, so the wrapper reports success whenever the add-on's write
        // returns.
        Inputs.Add((label, read, text =>
        {
            write(text);
            return true;
        }, maxLength, InputKind.Text, null));
    }

    /// <summary>What is typed beyond the bounds becomes the nearest number within them.</summary>
    public void AddInt(string label, Func<int> read, Action<int> write, int? minimum = null, int? maximum = null)
    {
        Check(label, read, write);
        // A comparison with a missing bound is false, so a range open on one side passes.
        if (maximum < minimum) throw new ArgumentOutOfRangeException(nameof(maximum));
        Inputs.Add((label, () => Text(read()), text =>
        {
            // Text that is no int is refused and the setting stays as it was; that includes
            // 3000000000, which overflows before any clamping.
            if (!int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value)) return false;
            // A missing bound becomes the limit of the type. With a maximum of 100, a typed 150 is
            // written as 100.
            write(Math.Clamp(value, minimum ?? int.MinValue, maximum ?? int.MaxValue));
            return true;
        }, LongestInteger, InputKind.Integer, FormatRange(minimum, maximum)));
    }

    /// <summary>What is typed beyond the bounds becomes the nearest number within them.</summary>
    public void AddFloat(string label, Func<float> read, Action<float> write, float? minimum = null, float? maximum = null)
    {
        Check(label, read, write);
        // NaN has to be caught here, because each ordering comparison with it is false and the
        // check of the order would let it through.
        if (minimum is { } least && !float.IsFinite(least)) throw new ArgumentOutOfRangeException(nameof(minimum));
        if (maximum is { } most && !float.IsFinite(most) || maximum < minimum) throw new ArgumentOutOfRangeException(nameof(maximum));
        Inputs.Add((label, () => Text(read()), text =>
        {
            // A comma counts as a decimal point: "2,5" gives 2.5, and "1,000" gives 1, not a
            // thousand. The finite check is needed because TryParse accepts "NaN" and turns a
            // number too large for a float into infinity.
            if (!float.TryParse(text.Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out float value) || !float.IsFinite(value)) return false;
            write(Math.Clamp(value, minimum ?? float.MinValue, maximum ?? float.MaxValue));
            return true;
        }, LongestDecimal, InputKind.Decimal, FormatRange(minimum, maximum)));
    }

    public void AddChoice<T>(string label, IReadOnlyList<(T Value, string Label)> options, Func<T> read, Action<T> write)
    {
        Check(label, read, write);
        ArgumentNullException.ThrowIfNull(options);
        (T Value, string Label)[] all = [.. options];
        // Values must differ because reading finds the option by its value: of two equal ones, the
        // second could never show as chosen. The check and the delegates use a copy, so later
        // changes to the caller's list cannot shift the places.
        if (all.Length == 0 || all.Any(static o => string.IsNullOrWhiteSpace(o.Label)) || all.DistinctBy(static o => o.Value).Count() < all.Length)
            throw new ArgumentException("Choices need labels and distinct values.", nameof(options));
        Choices.Add((label, [.. all.Select(static o => o.Label)], () =>
        {
            T value = read();
            // Gives -1 when the add-on's present value is none of the options. Writing goes the
            // other way, from place to value, and needs a place within the array.
            return Array.FindIndex(all, o => EqualityComparer<T>.Default.Equals(o.Value, value));
        }, chosen => write(all[chosen].Value)));
    }

    void CheckLabel(string label)
    {
        // Each Add method comes through here before it touches its list, so a refused control
        // leaves the section unchanged.
        if (sealedSection) throw new InvalidOperationException("Add controls when registering the section.");
        if (string.IsNullOrWhiteSpace(label)) throw new ArgumentException("A control label is required.", nameof(label));
    }

    void Check(string label, Delegate read, Delegate write)
    {
        CheckLabel(label);
        ArgumentNullException.ThrowIfNull(read);
        ArgumentNullException.ThrowIfNull(write);
    }

    /// <summary>
    /// The invariant culture makes the shown number one that AddInt and AddFloat can parse again,
    /// whatever the system's language.
    /// </summary>
    static string Text<T>(T number) where T : struct, IFormattable => number.ToString(null, CultureInfo.InvariantCulture);

    /// <summary>
    /// Only a hint to show; the clamping is done by the write delegates. Bounds 1 and 10 give
    /// "[1..10]", a lone maximum of 5 gives "≤ 5", and no bounds give null.
    /// </summary>
    static string? FormatRange<T>(T? minimum, T? maximum) where T : struct, IFormattable => (minimum, maximum) switch
    {
        ({ } least, { } most) => $"[{Text(least)}..{Text(most)}]",
        ({ } least, null) => $"≥ {Text(least)}",
        (null, { } most) => $"≤ {Text(most)}",
        _ => null
    };
}
