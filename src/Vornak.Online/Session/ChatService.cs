namespace Vornak.Online;

/// <summary>Makes packets of what somebody wants to say.</summary>
public static class ChatService
{
    public const int MostCharacters = 256;

    static int sequence;

    /// <summary>False for a line of nothing but white space.</summary>
    public static bool TryCreate(string? message, bool system, out ChatPacket packet)
    {
        packet = default;
        if (string.IsNullOrWhiteSpace(message)) return false;
        packet = new(Interlocked.Increment(ref sequence), system, Clean(message));
        return true;
    }

    internal static string Clean(string message)
    {
        message = message.Trim();
        return message.Length > MostCharacters ? message[..MostCharacters] : message;
    }
}
