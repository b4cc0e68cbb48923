using System.Runtime.InteropServices;
using System.Security.Cryptography;

namespace Vornak.Server;

/// <summary>Ids and keys that nobody can guess, as 32 hexadecimal digits.</summary>
static class Secret
{
    public static string New() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>Takes as long for a nearly right guess as for a wrong one.</summary>
    public static bool Matches(string secret, string guess) =>
        CryptographicOperations.FixedTimeEquals(MemoryMarshal.AsBytes(secret.AsSpan()), MemoryMarshal.AsBytes(guess.AsSpan()));
}
