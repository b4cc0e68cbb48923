namespace Vornak.Tests;

sealed partial class FreshWorldAttribute
{
    /// <summary>As a launch does it, once.</summary>
    static FreshWorldAttribute() => VornakMultiplayerPlugin.AttachHooks();
}
