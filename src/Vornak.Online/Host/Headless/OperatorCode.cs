using System.Security.Cryptography;
using System.Text;

namespace Vornak.Online;

/// <summary>
/// A name proves nothing, since players choose their own. The operator proves himself by a code out of a file that only the
/// owner of the server can read; each code works once.
/// </summary>
sealed class OperatorCode
{
    static string File => Path.Combine(Paths.ConfigPath, "operator.txt");

    string code = "";

    public OperatorCode() => Renew();

    public bool Accept(string given)
    {
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(given), Encoding.UTF8.GetBytes(code))) return false;
        Renew();
        return true;
    }

    void Renew()
    {
        code = RandomNumberGenerator.GetHexString(32, lowercase: true);
        try { OwnersFile.Write(File, Encoding.UTF8.GetBytes(code)); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Nobody can become operator: {error.Message}");
        }
    }
}
