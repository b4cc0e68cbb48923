using System.Security.Cryptography;
using System.Text;

namespace Vornak.Online;

/// <summary>Tells custom levels apart.</summary>
public static class CustomLevelProgress
{
    /// <summary>Of the code exactly as given.</summary>
    public static string GetHash(string? code) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(code ?? "")));
}
