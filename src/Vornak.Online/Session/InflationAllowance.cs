namespace Vornak.Online;

/// <summary>
/// How much of each player's packets is still inflated. A datagram of 300 bytes can hold 256 KB: a few thousand in a second would leave
/// no time to receive anybody else. The session uses it under its status lock.
/// </summary>
sealed class InflationAllowance : LobbyMemory
{
    /// <summary>Two of the largest pictures at once.</summary>
    internal const int Most = 8 << 20;

    const double BytesPerTick = (4 << 20) / (double)TimeSpan.TicksPerSecond;

    readonly Dictionary<ushort, (double Left, long At)> allowances = [];

    public bool TryTake(ushort peerId, int bytes, long now)
    {
        (double left, long at) = allowances.GetValueOrDefault(peerId, (Most, now));
        left = Math.Min(Most, left + (now - at) * BytesPerTick);
        bool isEnough = left >= bytes;
        allowances[peerId] = (isEnough ? left - bytes : left, now);
        return isEnough;
    }

    public override void Clear() => allowances.Clear();
    public override void Forget(ushort peerId) => allowances.Remove(peerId);
}
