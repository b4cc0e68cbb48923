/*
 * Checks the text form of levels and the packed codes that carry it. Levels are written, read and
 * written again, and texts from other writers must be read with the same meaning or refused with a
 * FormatException. Codes go through Compression both ways, and broken or far too large ones must
 * fail with an exception rather than give a wrong level.
 */
using System.Globalization;
using System.Numerics;
using Vornak.Levels;

namespace Vornak.Tests.Levels;

public sealed class LevelFormatTests
{
    [Fact]
    public void A_level_reads_back_exactly_as_it_was_written()
    {
        CultureInfo before = CultureInfo.CurrentCulture;
        // A culture that writes 0,5 for 0.5.
        CultureInfo.CurrentCulture = new CultureInfo("") { NumberFormat = { NumberDecimalSeparator = "," } };
        try
        {
            // The values are hard to carry exactly: fractions without a short binary form, very
            // large and very small numbers, a negative zero, the largest int, and text with
            // quotes, a backslash, a line break and letters beyond ASCII.
            Level level = new()
            {
                lightIntensity = 0.1f + 0.2f,
                lightColor = new(1 / 3f, 0, 1e-9f, 1),
                hasBackground = true,
                parts =
                [
                    new(new(-12.345679f, 3e20f), 359.99997f, "Building/Text")
                        { id = -7, activId = int.MaxValue, team = "Привет \"<é>\" 漢\n\\", size = new(0.5f, 2), force = new(MathF.PI, -0f) },
                    new(Vector2.Zero, 0, "Building/PlayerSpawn"),
                ],
            };
            string text = level.Write();
            Level read = Level.Read(text);
            Assert.Equal(text, read.Write());
            Assert.Equal((level.lightIntensity, level.lightColor, true), (read.lightIntensity, read.lightColor, read.hasBackground));
            LevelPart a = level.parts[0], b = read.parts[0];
            Assert.Equal((a.pos, a.rot, a.path, a.id, a.activId, a.team, a.size, a.force), (b.pos, b.rot, b.path, b.id, b.activId, b.team, b.size, b.force));
            Assert.Contains("Привет", text);
            // Pins the exact form of a part with default values: the order of the names, and that
            // defaults are written out too. The slice runs to the end of the text, so it also
            // shows that nothing follows the parts.
            Assert.Equal(
                """{"pos":{"x":0,"y":0},"rot":0,"path":"Building/PlayerSpawn","id":0,"activId":0,"team":"","size":{"x":0,"y":0},"force":{"x":0,"y":0}}]}""",
                text[text.LastIndexOf("{\"pos\"", StringComparison.Ordinal)..]);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Fact]
    public void Other_writers_may_leave_things_out_and_write_numbers_their_way()
    {
        // Unknown names are skipped, 3.0 is taken as the int 3, 9E1 as 90, a null team as an empty
        // one, and the missing y of the size as 0. A level without parts reads as one with an
        // empty list.
        Level level = Level.Read("""
            { "hasBackground": true, "extra": [1], "lightIntensity": 5e-1,
              "parts": [{ "path": "Building/Water", "id": 3.0, "rot": 9E1, "team": null, "size": { "x": 2 } }] }
            """);
        LevelPart part = level.parts[0];
        Assert.Equal((true, 0.5f, 3, 90f, "", new Vector2(2, 0)), (level.hasBackground, level.lightIntensity, part.id, part.rot, part.team, part.size));
        Assert.Empty(Level.Read("""{"lightIntensity":1}""").parts);
    }

    /// <summary>
    /// Refused are empty text, a list in place of the level, text that is not JSON, parts that are
    /// no list, and a number too large for a float.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("[]")]
    [InlineData("no level")]
    [InlineData("""{"parts":5}""")]
    [InlineData("""{"parts":[{"pos":{"x":1e999,"y":0}}]}""")]
    public void What_is_no_level_is_refused(string text) => Assert.Throws<FormatException>(() => Level.Read(text));

    [Fact]
    public void Codes_carry_any_text_between_any_writers()
    {
        foreach (string text in (string[])["", "é 漢字 🙂", new string('a', 100_000)])
            Assert.Equal(text, Compression.Decompress(Compression.Compress(text)));

        // Made elsewhere: packed not at all, and well.
        foreach (string code in (string[])
        [
            "AVkApv97ImxpZ2h0SW50ZW5zaXR5IjoxLCJwYXJ0cyI6W3sicGF0aCI6IkJ1aWxkaW5nL1RleHQiLCJ0ZWFtIjoi0J/RgNC40LLQtdGCIOa8ouWtlyDwn5mCIn1dfQ==",
            "q1bKyUzPKPHMK0nNK84sqVSyMtRRKkgsKilWsoquBrJKMpSslJxKM3NSMvPS9UNSK0qUdJRKUhNzgcIX5l9suLDjwqYLWy82KTzbs+jp2ukKH+bPbFKqja0FAA==",
        ])
        {
            Assert.Equal("Привет 漢字 🙂", Level.Read(Compression.Decompress(code)).parts[0].team);
            // Sixty-four characters are still whole base64, being a multiple of four, so it is the
            // cut content that must be refused.
            Assert.Throws<FormatException>(() => Level.Read(Compression.Decompress(code[..64])));
        }

        // Text that is not base64 gives a FormatException; base64 whose content cannot be unpacked
        // gives an InvalidDataException.
        Assert.Throws<FormatException>(() => Compression.Decompress("not a code!"));
        Assert.Throws<InvalidDataException>(() => Compression.Decompress("/////w=="));
        // Seventy million spaces pack into a short code. Unpacking must stop at a limit, which
        // lies above the 100,000 characters that passed before.
        string bomb = Compression.Compress(new string(' ', 70_000_000));
        Assert.Throws<InvalidDataException>(() => Compression.Decompress(bomb));
    }
}
