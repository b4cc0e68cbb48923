using System.Globalization;

namespace Vornak.Online;

/// <summary>
/// The scene that everybody plays. On the wire it is a text of lines: name, epoch, then "R" for a restart or "A" for an automatic
/// one, "C" and the number of a transfer, "H" and the hash of a custom level.
/// </summary>
/// <param name="Epoch">Counts the scenes that the host has loaded; none in a text of the name alone.</param>
public readonly record struct ScenePacket(string Scene, int? Epoch, bool Reload, bool Automatic, int TransferId, string LevelHash) : IGamePacket
{
    const int HashLength = 64;

    public PacketType Type => PacketType.Scene;
    public DeliverySettings Settings => new(true, false, false, false);

    public string Text => string.Create(CultureInfo.InvariantCulture,
        $"{Scene}\n{Epoch}{(Automatic ? "\nA" : Reload ? "\nR" : "")}{(TransferId != 0 ? $"\nC{TransferId}" : "")}{(LevelHash != "" ? $"\nH{LevelHash}" : "")}");

    public void Write(ref PacketWriter writer) => writer.WriteUtf8(Text);

    /// <summary>False for a text with a damaged hash.</summary>
    public static bool TryParse(string text, out ScenePacket packet)
    {
        packet = new(text, null, false, false, 0, "");
        string[] lines = text.Split('\n');
        if (lines.Length == 1 || lines[0] == "") return true;
        bool automatic = lines.Skip(2).Contains("A");
        string hash = lines.Skip(2).FirstOrDefault(static line => line.StartsWith('H'))?[1..].ToLowerInvariant() ?? "";
        int.TryParse(lines.Skip(2).LastOrDefault(static line => line.StartsWith('C'))?[1..], CultureInfo.InvariantCulture, out int transfer);
        packet = new(lines[0], int.TryParse(lines[1], CultureInfo.InvariantCulture, out int epoch) ? epoch : null,
            automatic || lines.Skip(2).Contains("R"), automatic, transfer, hash);
        return hash == "" && !lines.Skip(2).Contains("H") || hash.Length == HashLength && hash.All(char.IsAsciiHexDigit);
    }
}
