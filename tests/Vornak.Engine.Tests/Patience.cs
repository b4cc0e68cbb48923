namespace Vornak.Engine.Tests;

static class Patience
{
    /// <summary>For work on other threads: no busy machine needs so long.</summary>
    public const int Milliseconds = 240_000;
}
