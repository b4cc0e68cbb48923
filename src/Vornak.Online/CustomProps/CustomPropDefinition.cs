using System.Globalization;
using Vornak.Engine.Graphics;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>A value of a prop as the editor's panel shows it. One without a label belongs to the one before it.</summary>
public sealed record CustomPropField(string Label, string Hint, Func<object, string> Read, Action<object, string> Write)
{
    /// <summary>Many people write a comma for the point. The game's own fields change it while they type.</summary>
    internal static bool TryRead(string typed, out float number) =>
        float.TryParse(typed.Replace(',', '.'), NumberStyles.Float, CultureInfo.InvariantCulture, out number) && float.IsFinite(number);
}

/// <summary>A kind of prop that levels may have beside the game's own parts: what the editor shows of it, and what it does in play.</summary>
public abstract class CustomPropDefinition(string typeId, string displayName, string description, LevelEditType.Category category, string icon)
{
    readonly List<CustomPropField> fields = [];

    public string TypeId => typeId;
    public string DisplayName => displayName;
    public string Description => description;

    /// <summary>The palette that offers it.</summary>
    public LevelEditType.Category Category => category;

    public Sprite Icon => Resources.Load<Sprite>(icon)!;

    /// <summary>Of a prop that is an area of any size; others are as large as their icon.</summary>
    public Color? AreaColor { get; init; }

    public IReadOnlyList<CustomPropField> Fields => fields;

    private protected void Add(CustomPropField field) => fields.Add(field);

    public abstract string SerializeData(object data);

    /// <summary>The defaults where there is no text or none that can be read.</summary>
    public abstract object DeserializeData(string json);

    public abstract void CreateRuntime(SceneObject made, object data, Vector2 size);
}

/// <summary>The place of a value inside a prop's record.</summary>
public delegate ref TValue ValueOf<TData, TValue>(TData data);

public sealed class CustomPropDefinition<TData, TRuntime>(string typeId, string displayName, string description, LevelEditType.Category category, string icon)
    : CustomPropDefinition(typeId, displayName, description, category, icon)
    where TData : class, new()
    where TRuntime : CustomPropRuntime<TData>, new()
{
    public override string SerializeData(object data) => CustomPropJson.Write((TData)data);
    public override object DeserializeData(string json) => CustomPropJson.Read<TData>(json) ?? new();
    public override void CreateRuntime(SceneObject made, object data, Vector2 size) => made.Add<TRuntime>().Configure((TData)data, size);

    // ---- Fields, in the order of the panel ----

    public CustomPropDefinition<TData, TRuntime> Text(string label, string hint, ValueOf<TData, string> value)
    {
        Add(new(label, hint, data => value((TData)data), (data, text) => value((TData)data) = text));
        return this;
    }

    /// <summary>What is no number changes nothing, and what is too small or too large becomes the nearest that is allowed.</summary>
    public CustomPropDefinition<TData, TRuntime> Whole(string label, string hint, ValueOf<TData, int> value, int least = 0, int most = int.MaxValue)
    {
        Add(new(label, hint, data => value((TData)data).ToString(CultureInfo.InvariantCulture), (data, text) =>
        {
            if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number)) value((TData)data) = Math.Clamp(number, least, most);
        }));
        return this;
    }

    /// <summary>A number under which things in the level switch each other; -1 is none.</summary>
    public CustomPropDefinition<TData, TRuntime> Id(string label, ValueOf<TData, int> value, string hint = "Activation ID") => Whole(label, hint, value, -1);

    public CustomPropDefinition<TData, TRuntime> Switch(string label, ValueOf<TData, int> value, string hint = "0 or 1") => Whole(label, hint, value, 0, 1);

    public CustomPropDefinition<TData, TRuntime> Number(string label, string hint, ValueOf<TData, float> value, float least = 0)
    {
        Add(new(label, hint, data => value((TData)data).ToString("0.##", CultureInfo.InvariantCulture), (data, text) =>
        {
            if (CustomPropField.TryRead(text, out float number)) value((TData)data) = Math.Max(least, number);
        }));
        return this;
    }
}
