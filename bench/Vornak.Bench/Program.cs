using Vornak.Bench;

SceneBench.Run();
SoundBench.Run();
