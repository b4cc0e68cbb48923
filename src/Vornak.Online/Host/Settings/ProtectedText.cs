using System.Security.Cryptography;
using System.Text;

namespace Vornak.Online;

/// <summary>
/// Keeps a secret in a file that others may see: encrypted with a key that lies beside the settings, readable by its owner only.
/// </summary>
static class ProtectedText
{
    const string Prefix = "protected:";
    const int KeyBytes = 32, NonceBytes = 12, TagBytes = 16;

    static byte[]? key;

    static string KeyFile => Path.Combine(Paths.ConfigPath, "secret.key");

    /// <summary>An empty text hides nothing and stays empty.</summary>
    public static string Protect(string text)
    {
        if (text.Length == 0) return "";
        byte[] plain = Encoding.UTF8.GetBytes(text), sealedText = new byte[NonceBytes + TagBytes + plain.Length];
        Span<byte> nonce = sealedText.AsSpan(0, NonceBytes), tag = sealedText.AsSpan(NonceBytes, TagBytes);
        RandomNumberGenerator.Fill(nonce);
        using AesGcm cipher = new(key ??= ReadKey() ?? MakeKey(), TagBytes);
        cipher.Encrypt(nonce, plain, sealedText.AsSpan(NonceBytes + TagBytes), tag);
        return Prefix + Convert.ToBase64String(sealedText);
    }

    /// <summary>A text that was never protected is the secret itself. One whose key is lost is lost too: the result is empty.</summary>
    public static string Unprotect(string text)
    {
        if (!text.StartsWith(Prefix, StringComparison.Ordinal)) return text;
        try
        {
            byte[] sealedText = Convert.FromBase64String(text[Prefix.Length..]), plain = new byte[sealedText.Length - NonceBytes - TagBytes];
            using AesGcm cipher = new((key ??= ReadKey()) ?? [], TagBytes);
            cipher.Decrypt(sealedText.AsSpan(0, NonceBytes), sealedText.AsSpan(NonceBytes + TagBytes), sealedText.AsSpan(NonceBytes, TagBytes), plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (Exception error) when (error is FormatException or CryptographicException or OverflowException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The lobby password cannot be read and must be entered again: {error.Message}");
            return "";
        }
    }

    static byte[]? ReadKey() => File.Exists(KeyFile) && File.ReadAllBytes(KeyFile) is { Length: KeyBytes } read ? read : null;

    static byte[] MakeKey()
    {
        byte[] made = RandomNumberGenerator.GetBytes(KeyBytes);
        try { OwnersFile.Write(KeyFile, made); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The lobby password is kept for this run only: {error.Message}");
        }
        return made;
    }
}
