using Vornak;
using Vornak.Engine.Platform;
using Vornak.Game;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Peer;

// A player led by a test: Vornak.Peer NAME DIRECTORY, with --window to watch him. It obeys lines on standard input and answers on
// standard output; what the game has to say goes to the other output.
TextWriter answers = Console.Out;
Log.Output = Console.Error;
Settings.Open(Path.Combine(Files.Data, "settings.json"));
if (args.Contains("--window")) GameWindow.Open(args[0], 960, 540);
Startup.BeforeFirstScene();
VornakMultiplayerBootstrap.Install();
Orders orders = new(args[0], args[1], answers);
SceneLoader.Ensure().LoadScene("LevelSelect");
new Thread(orders.Read) { IsBackground = true }.Start();
return GameRun.Play();
