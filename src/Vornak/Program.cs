/*
 * Turns the command line into a running game and an exit code. The options are checked before
 * anything is opened; then Play readies settings, window and first scene and hands over to
 * GameRun, whose result is returned. Help ends with 0, while a bad option, a missing file or
 * display, or an unreadable level ends with 1 and a message on the error stream.
 */
using System.Globalization;
using Vornak;
using Vornak.Menu;
using Vornak.Mobile;

if (args.Contains("--help", StringComparer.OrdinalIgnoreCase))
{
    Console.WriteLine(StartOptions.Usage);
    return 0;
}
double atMost = double.PositiveInfinity;
string? complaint = StartOptions.Complaint(args);
// Without --for the limit stays infinite. Zero is accepted; negative numbers and NaN fail the
// comparison and are refused like words.
if (complaint == null && Argument("--for") is { } seconds && !(double.TryParse(seconds, CultureInfo.InvariantCulture, out atMost) && atMost >= 0))
    complaint = $"\"{seconds}\" is no number of seconds.";
if (complaint != null)
{
    Console.Error.WriteLine(complaint);
    return 1;
}

try { return Play(); }
catch (FileNotFoundException missing)
{
    Console.Error.WriteLine(missing.Message);
    return 1;
}

string? Argument(string name)
{
    int place = Array.FindIndex(args, a => a.Equals(name, StringComparison.OrdinalIgnoreCase));
    // Null means absent or last in the row; the first of several counts.
    return place >= 0 && place + 1 < args.Length ? args[place + 1] : null;
}

int Play()
{
    // Must come before the window, which reads "borderless" from the settings.
    Settings.Open(Path.Combine(Files.Data, "settings.json"));
    Precompiler.Start(typeof(VornakMultiplayerPlugin).Assembly, typeof(GameWindow).Assembly, typeof(Startup).Assembly);
    bool isServer = args.Contains("-headlessLobby", StringComparer.OrdinalIgnoreCase);
    if (!isServer && !args.Contains("--no-window", StringComparer.OrdinalIgnoreCase))
    {
        if (!Display.Exists)
        {
            Console.Error.WriteLine("There is no display to open a window on. --no-window plays without one.");
            return 1;
        }
        GameWindow.IsBorderless = Settings.GetInt("borderless", 1) > 0;
        GameWindow.Open("Vornak", picture: "hud/loading-lamp");
    }
    // Used only without --level, which wins when both are given.
    string scene = Argument("--scene") ?? (isServer ? MainMenuManager.Scene : "ViolenceWarning");
    Startup.BeforeFirstScene();
    VornakMultiplayerBootstrap.Install();
    // Whoever asks for a place of his own goes straight to it.
    if (Argument("--scene") == null && Argument("--level") == null) QVPostSplashIntro.Install();
    if (Argument("--level") is { } level)
    {
        try
        {
            string text = File.ReadAllText(level).Trim();
            // JSON is known by its opening brace, which Trim brings to the front; anything else is
            // unpacked as a level code.
            SceneLoader.PlayLevel(text.StartsWith('{') ? text : Compression.Decompress(text));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException or InvalidDataException)
        {
            Console.Error.WriteLine(error.Message);
            return 1;
        }
    }
    else if (!TestScenes.TryOpen(scene))
    {
        Console.Error.WriteLine($"No scene \"{scene}\". There are: {string.Join(", ", TestScenes.Names)}");
        return 1;
    }
    return GameRun.Play(atMost);
}
