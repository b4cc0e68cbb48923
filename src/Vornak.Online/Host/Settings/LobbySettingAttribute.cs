namespace Vornak.Online;

/// <summary>Where a lobby setting is kept between runs and how a server without a window is told of it.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class LobbySettingAttribute(string? configKey, string description, string? commandLineFlag = null) : Attribute
{
    public string? ConfigKey => configKey;
    public string Description => description;
    public string? CommandLineFlag => commandLineFlag;

    /// <summary>Nobody can read it in a file.</summary>
    public bool IsSecret { get; init; }
}

/// <summary>The lobby window shows the setting only while another one, a flag, has this value.</summary>
[AttributeUsage(AttributeTargets.Field, AllowMultiple = true)]
sealed class LobbySettingVisibleWhenAttribute(string setting, bool value = true) : Attribute
{
    public string Setting => setting;
    public bool Value => value;
}
