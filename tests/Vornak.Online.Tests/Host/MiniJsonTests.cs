/*
 * Pins down what the small JSON reader accepts, how the writer prints it and the exact message for
 * what is refused.
 */
using Vornak.Online;

namespace Vornak.Tests.Host;

public class MiniJsonTests
{
    /// <summary>
    /// Empty text is null, whatever follows the first value is ignored, and an array may end in a
    /// comma. A name given twice keeps its first place but its last value, so "a" becomes 1500.
    /// Only what needs it is escaped again: ä and / come out plain.
    /// </summary>
    [Theory]
    [InlineData("", "null")]
    [InlineData(" {} x", "{}")]
    [InlineData("[1,2,]", "[1,2]")]
    [InlineData("""{"a":1,"b":{"c":[true,null,"\u00e4\n"]},"a":1.5e3}""", """{"a":1500,"b":{"c":[true,null,"ä\n"]}}""")]
    [InlineData("\"\\u0001\\/\"", "\"\\u0001/\"")]
    public void Values_are_read_and_written(string json, string written) => Assert.Equal(written, MiniJson.Serialize(MiniJson.Deserialize(json)));

    [Theory]
    [InlineData("{\"a\" 1}", "Expected ':' in JSON object.")]
    [InlineData("{\"a\":1 \"b\":2}", "Expected ',' in JSON object.")]
    [InlineData("{\"a\":1,", "Unexpected end of JSON object.")]
    [InlineData("[", "Unexpected end of JSON array.")]
    [InlineData("[1", "Expected ',' in JSON array.")]
    [InlineData("{a:1}", "Expected JSON string.")]
    [InlineData("\"abc", "Unterminated JSON string.")]
    [InlineData("\"\\q\"", "Invalid JSON escape.")]
    [InlineData("\"\\u12", "Unterminated JSON escape.")]
    [InlineData("\"\\u12x4\"", "Invalid unicode escape.")]
    [InlineData("tru", "Invalid JSON literal.")]
    [InlineData("1-2", "Invalid JSON number: 1-2")]
    [InlineData("?", "Invalid JSON value.")]
    public void What_is_wrong_is_said(string json, string reason) => Assert.Equal(reason, Assert.Throws<FormatException>(() => MiniJson.Deserialize(json)).Message);

    /// <summary>
    /// Reading by recursion without a limit would overflow the stack, which .NET cannot catch and
    /// which would end the whole test run.
    /// </summary>
    [Fact]
    public void An_answer_nested_without_end_does_no_harm() => Assert.Throws<FormatException>(static () => MiniJson.Deserialize(new string('[', 1_000_000)));
}
