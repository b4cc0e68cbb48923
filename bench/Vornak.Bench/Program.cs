using Vornak.Bench;

SoundBench.Run();
