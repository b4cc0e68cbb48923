namespace Vornak.Net;

/// <summary>How a packet travels.</summary>
/// <param name="Reliable">Sent until it is acknowledged, and handed on once.</param>
/// <param name="Replaceable">A newer packet of its kind takes the place of one that still waits. Reliable packets are never replaced.</param>
/// <param name="Priority">Goes ahead of all others, also between the pieces of a large packet.</param>
/// <param name="Compress">Deflated when it is large and that saves something.</param>
public readonly record struct DeliverySettings(bool Reliable, bool Replaceable, bool Priority, bool Compress)
{
    public static readonly DeliverySettings Default = new(false, false, true, false);
    public static readonly DeliverySettings Lossless = new(true, false, true, false);
}
