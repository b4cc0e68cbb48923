namespace Vornak.Online;

/// <summary>Something that was said. The game itself is peer 0.</summary>
/// <param name="CreatedAt">In unscaled game time.</param>
/// <param name="Clock">When that was for the player.</param>
public sealed record ChatEntry(string Sender, string Message, ushort PeerId, double CreatedAt, string Clock);
