/*
 * Runs the set-up that comes before the first scene in a fixed order, then waits for the scene
 * list to report a loaded scene and boots the rest.
 */
using Vornak.Mobile;

namespace Vornak;

/// <summary>What a launch makes once, with or without a window. The objects outlive every scene.</summary>
public static class Startup
{
    public static void BeforeFirstScene()
    {
        DefaultSettings.WriteMissing();
        QVInput.Bootstrap();
        VornakMobileAssist.InstallDefaultControlsBeforeSceneAwake();
        VornakLevelSelectMobileOverlay.Bootstrap();
        VornakMobileBootstrap.Configure();
        VornakLocalizationRuntime.Bootstrap();
        VornakLanguageMenu.Bootstrap();
        VornakHaptics.Bootstrap();
        QVVornakMobileGraphicsGuard.Install();
        QVVornakMagentaWatchdog.Boot();
        // Taking the handler off first keeps it subscribed just once if this method runs again;
        // removing one that is not there does nothing.
        SceneList.Loaded -= AfterFirstScene;
        SceneList.Loaded += AfterFirstScene;
    }

    static void AfterFirstScene(Scene scene)
    {
        SceneList.Loaded -= AfterFirstScene;
        VornakMobileAssist.Boot();
        QVLevelEditorTouch.Boot();
        QVVornakGraphicsRuntimeRecovery.Boot(scene);
    }
}
