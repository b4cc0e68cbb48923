namespace Vornak.Online;

/// <summary>On the host: which of the deaths that players tell of can be true. A changed game could tell of hundreds in a second.</summary>
sealed class ClaimedDeaths
{
    /// <summary>Seconds between two deaths of one player.</summary>
    const double ShortestLife = 0.5;

    readonly Dictionary<ushort, double> last = [];

    /// <param name="victim">0 for an NPC, of which many may die at once.</param>
    public bool Accept(ushort victim)
    {
        double now = Time.UnscaledNow;
        if (victim != 0 && last.TryGetValue(victim, out double before) && now - before is >= 0 and < ShortestLife) return false;
        last[victim] = now;
        return true;
    }
}
