using System.Runtime.InteropServices;

namespace Vornak.Engine.Platform;

/// <summary>
/// Freed blocks of pictures go back to the system. The C library of Linux would keep them, since it takes large blocks for a
/// habit after the first few: 150 MB after a scene was loaded.
/// </summary>
static partial class FreedMemory
{
    /// <summary>Numbers of the library's options.</summary>
    const int FreeEndToKeep = -1, LargeBlock = -3;

    public static void GiveBack()
    {
        if (!OperatingSystem.IsLinux()) return;
        // Smaller blocks come and go with each frame: those stay at hand.
        mallopt(LargeBlock, 1 << 20);
        mallopt(FreeEndToKeep, 32 << 20);
    }

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
