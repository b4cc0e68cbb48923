namespace Vornak.Online;

/// <summary>One preference, as the file sees it.</summary>
public abstract class ConfigEntryBase(string section, string key, string description)
{
    public string Section => section;
    public string Key => key;
    public string Description => description;

    public abstract Type SettingType { get; }
    public abstract string GetSerializedValue();

    /// <summary>What makes no sense changes nothing.</summary>
    public abstract void SetSerializedValue(string text);
}

/// <summary>A flag, a text or one of several names.</summary>
public sealed class ConfigEntry<T>(string section, string key, T value, string description, bool isSecret)
    : ConfigEntryBase(section, key, description) where T : notnull
{
    /// <summary>A secret looks different each time it is protected; unchanged it stays as it stands in the file.</summary>
    string? serialized;

    public T DefaultValue { get; } = value;
    public override Type SettingType => typeof(T);

    public T Value
    {
        get;
        set
        {
            if (field.Equals(value)) return;
            field = value;
            serialized = null;
        }
    } = value;

    public override string GetSerializedValue()
    {
        if (serialized != null) return serialized;
        string text = ConfigValueConverter.Serialize(Value);
        return serialized = isSecret ? ProtectedText.Protect(text) : text;
    }

    public override void SetSerializedValue(string text)
    {
        string readable = isSecret ? ProtectedText.Unprotect(text) : text;
        if (!ConfigValueConverter.TryDeserialize(readable, out T? read) || read is null) return;
        Value = read;
        // A secret that stood there for all to read is protected with the next save.
        serialized = isSecret && readable != text ? text : null;
    }
}
