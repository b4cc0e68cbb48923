using Vornak.Engine.Platform;

namespace Vornak.Tests;

sealed partial class FreshWorldAttribute
{
    /// <summary>As a launch does it, once.</summary>
    static FreshWorldAttribute() => VornakMultiplayerPlugin.AttachHooks();

    static partial void Launch()
    {
        Device.IsMobile = false;
        Startup.BeforeFirstScene();
    }
}
