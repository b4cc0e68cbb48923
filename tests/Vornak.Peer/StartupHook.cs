using System.Diagnostics;

/// <summary>
/// Runs first in every program that a test starts, the lobby server and the game itself too: none of them outlives the test run, even one
/// that was killed. The runtime looks for it by this name.
/// </summary>
static class StartupHook
{
    public static void Initialize()
    {
        int runner = int.Parse(Environment.GetEnvironmentVariable("VORNAK_TEST_RUNNER")!);
        new Thread(() => EndWith(runner)) { IsBackground = true }.Start();
    }

    static void EndWith(int runner)
    {
        try { Process.GetProcessById(runner).WaitForExit(); }
        catch (ArgumentException) { /* It has ended already. */ }
        Process.GetCurrentProcess().Kill();
    }
}
