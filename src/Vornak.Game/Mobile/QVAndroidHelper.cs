namespace Vornak.Mobile;

/// <summary>Asks the system of a phone. A desktop answers at once that it has nothing.</summary>
public static class QVAndroidHelper
{
    /// <summary>Who waits for a picture.</summary>
    static Action<string?>? pending;

    public static bool PickerAvailable => Device.Phone != null;

    /// <summary>Somebody who asks now would take the answer of the one before.</summary>
    public static bool PickerBusy => pending != null;

    /// <summary>The player chooses a picture, which is stored in the folder. The answer is its file, or null.</summary>
    public static void PickImage(string folder, int maxSide, int maxBytes, Action<string?>? done)
    {
        pending = done;
        if (Device.Phone == null) Finish(null);
        else if (!Try("image picker", () => Device.Phone.PickImage(folder, maxSide, maxBytes, OnImagePicked))) Finish(null);
    }

    static void OnImagePicked(string? message)
    {
        bool hasFailed = message?.StartsWith("ERR:", StringComparison.Ordinal) ?? false;
        if (hasFailed) Log.Warning($"[QV Android] image picker {message}");
        Finish(hasFailed || message is null or "" or "CANCEL" ? null : message);
    }

    static void Finish(string? path)
    {
        (Action<string?>? done, pending) = (pending, null);
        if (done != null) Try("picker callback", () => done(path));
    }

    /// <summary>Frames a second; 0 where nobody knows.</summary>
    public static float RequestHighestRefreshRate()
    {
        float rate = 0;
        if (Device.Phone != null) Try("refresh rate", () => rate = Device.Phone.RequestHighestRefreshRate());
        return rate;
    }

    /// <summary>No failure of the phone reaches the game.</summary>
    static bool Try(string what, Action call)
    {
        try
        {
            call();
            return true;
        }
        catch (Exception error)
        {
            Log.Warning($"[QV Android] {what}: {error.Message}");
            return false;
        }
    }
}
