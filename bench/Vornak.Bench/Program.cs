using Vornak.Bench;

PhysicsBench.Run();
SceneBench.Run();
SoundBench.Run();
