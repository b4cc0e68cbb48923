using Vornak.Engine.Platform;

namespace Vornak.Tests;

/// <summary>What the game reports from now on, from warnings or from errors on.</summary>
sealed class Complaints : List<string>, IDisposable
{
    readonly LogKind least;

    public Complaints(LogKind least)
    {
        this.least = least;
        Log.Written += Listen;
    }

    void Listen(LogLine line)
    {
        if (line.Kind >= least) Add(line.Text);
    }

    public void Dispose() => Log.Written -= Listen;
}
