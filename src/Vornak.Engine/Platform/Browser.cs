using System.ComponentModel;
using System.Diagnostics;

namespace Vornak.Engine.Platform;

/// <summary>The player's web browser.</summary>
public static class Browser
{
    /// <summary>How an address is opened; tests listen here instead.</summary>
    public static Action<Uri> Show { get; set; } = static address =>
        Process.Start(new ProcessStartInfo(address.AbsoluteUri) { UseShellExecute = true })?.Dispose();

    /// <summary>Only web addresses: the system would start a program for others.</summary>
    public static bool Open(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? web) || web.Scheme is not ("http" or "https")) return false;
        try { Show(web); }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException)
        {
            Log.Warning($"No browser for {address}: {error.Message}");
            return false;
        }
        return true;
    }
}
