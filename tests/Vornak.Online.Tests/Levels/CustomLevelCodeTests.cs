/*
 * Checks the text formats around shared levels: the list that gives names to level hashes, and the
 * compressed level code, which must decode to valid level JSON within a byte limit.
 */
using System.Text;
using Vornak.Levels;
using Vornak.Online;

namespace Vornak.Tests.Levels;

public class CustomLevelCodeTests
{
    [Fact]
    public void Names_of_shared_levels_stand_behind_their_hashes()
    {
        string hash = CustomLevelProgress.GetHash("a");
        // Keys match whatever their case, and a later name replaces an earlier one, so New wins
        // over Old. The hash cut by one character and the last one without a name add no entry.
        Assert.Equal([(hash.ToUpperInvariant(), "New")], LevelNames.Parse($"{hash}, Old ,\n{hash[1..]},None,{hash.ToUpperInvariant()},New,{hash}").Select(static pair => (pair.Key.ToUpperInvariant(), pair.Value)));
    }

    [Fact]
    public void A_level_passes_up_to_its_limit_and_a_short_code_that_holds_too_much_is_stopped()
    {
        string json = new Level { parts = [new() { team = "Ä" }] }.Write(), code = Compression.Compress(json);
        int bytes = Encoding.UTF8.GetByteCount(json);
        // The limit counts UTF-8 bytes of the decoded JSON and includes the last one; blanks
        // around the code don't matter.
        Assert.Equal(json, CustomLevelCode.DecodeAndValidateLevelCode($" {code}\n", bytes));
        Assert.Throws<InvalidDataException>(() => CustomLevelCode.DecodeAndValidateLevelCode(code, bytes - 1));
        // 52,428,800 spaces compress to a short code, so only the decoded size can exceed the
        // 4,194,304 bytes allowed.
        string bomb = Compression.Compress(new string(' ', 50 << 20));
        Assert.Equal("The level is larger than 4 MB.", Assert.Throws<InvalidDataException>(() => CustomLevelCode.DecodeAndValidateLevelCode(bomb, 4 << 20)).Message);
        Assert.Equal("This is no level code.", Assert.Throws<InvalidDataException>(static () => CustomLevelCode.DecodeAndValidateLevelCode("nonsense", 9)).Message);
        Assert.Throws<InvalidDataException>(static () => CustomLevelCode.ValidateLevelJson(" ", int.MaxValue));
        Assert.Throws<FormatException>(static () => CustomLevelCode.ValidateLevelJson("[]", int.MaxValue));
    }
}
