using System.Text.Json;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>
/// A value of a JSON file below the content folder. It knows the line it was written on, so that whatever is wrong with it
/// can be found. Comments and trailing commas are allowed.
/// </summary>
sealed class ContentNode
{
    /// <summary>Variants read the file of their base again: its faults are told once.</summary>
    static readonly HashSet<string> reported = [];
    static readonly JsonReaderOptions options = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    public JsonValueKind Kind { get; private init; }
    public double Number { get; private init; }

    /// <summary>The text of a text, else empty.</summary>
    public string Text { get; private init; } = "";
    public IReadOnlyList<ContentNode> Items { get; private init; } = [];
    public IReadOnlyList<(string Name, ContentNode Value)> Members { get; private init; } = [];

    /// <summary>The file below the content folder, with its extension.</summary>
    public string File { get; private init; } = "";
    public int Line { get; private init; }

    public ContentNode? this[string name]
    {
        get
        {
            foreach ((string member, ContentNode value) in Members)
                if (member == name) return value;
            return null;
        }
    }

    public bool IsText => Kind == JsonValueKind.String;
    public bool IsNumber => Kind == JsonValueKind.Number;
    public bool IsList => Kind == JsonValueKind.Array;
    public bool IsRecord => Kind == JsonValueKind.Object;

    /// <summary>Tells the author of the file what is wrong here.</summary>
    public void Warn(string text) => Report($"{File}:{Line}: {text}");

    /// <summary>Once, however many variants a file has.</summary>
    static void Report(string line)
    {
        if (reported.Add(line)) Log.Warning(line);
    }

    public static void ForgetReports() => reported.Clear();

    /// <summary>Null after a warning when the file cannot be read or is no JSON.</summary>
    public static ContentNode? Read(string file)
    {
        string name = Path.GetRelativePath(Resources.Folder, file).Replace('\\', '/');
        try { return Parse(name, System.IO.File.ReadAllBytes(file)); }
        catch (Exception error) when (error is JsonException or IOException) { Report(Describe(name, error)); }
        return null;
    }

    public static ContentNode Parse(string name, ReadOnlySpan<byte> json) =>
        new Parser(name, json.StartsWith("\uFEFF"u8) ? json[3..] : json).ReadAll();

    /// <summary>What kept a file from being read, with the line if it is known.</summary>
    public static string Describe(string file, Exception error) =>
        (error as JsonException ?? error.InnerException as JsonException) is { LineNumber: { } line } json
            ? $"{file}:{line + 1}: {json.Message.Split(" Path:")[0].Split(" LineNumber:")[0]}"
            : $"{file}: {error.Message}";

    /// <summary>A record that has the members of both; records inside are joined alike, anything else is replaced.</summary>
    public ContentNode JoinedWith(ContentNode variant)
    {
        if (!IsRecord || !variant.IsRecord) return variant;
        List<(string, ContentNode)> members = [];
        foreach ((string name, ContentNode value) in Members)
            members.Add((name, variant[name] is { } other ? value.JoinedWith(other) : value));
        foreach ((string name, ContentNode value) in variant.Members)
            if (this[name] == null) members.Add((name, value));
        return variant.With(members);
    }

    public ContentNode With(IReadOnlyList<(string, ContentNode)> members) =>
        new() { Kind = JsonValueKind.Object, Members = members, File = File, Line = Line };

    public ContentNode With(IReadOnlyList<ContentNode> items) =>
        new() { Kind = JsonValueKind.Array, Items = items, File = File, Line = Line };

    /// <summary>The same with other texts, at any depth.</summary>
    public ContentNode WithTexts(Func<string, string> change) => Kind switch
    {
        JsonValueKind.String => new() { Kind = Kind, Text = change(Text), File = File, Line = Line },
        JsonValueKind.Array => With([.. Items.Select(item => item.WithTexts(change))]),
        JsonValueKind.Object => With([.. Members.Select(m => (m.Name, m.Value.WithTexts(change)))]),
        _ => this,
    };

    ref struct Parser(string file, ReadOnlySpan<byte> json)
    {
        readonly ReadOnlySpan<byte> json = json;
        Utf8JsonReader reader = new(json, options);
        int line = 1, countedTo;

        public ContentNode ReadAll()
        {
            try
            {
                reader.Read();
                ContentNode node = ReadValue();
                reader.Read();
                return node;
            }
            // The reader notices foreign letters only when it hands out their text.
            catch (InvalidOperationException) { throw new JsonException("This text is not in UTF-8.", path: null, line - 1, bytePositionInLine: null); }
        }

        ContentNode ReadValue()
        {
            int at = Line();
            switch (reader.TokenType)
            {
                case JsonTokenType.StartObject:
                    List<(string, ContentNode)> members = [];
                    while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                    {
                        string name = reader.GetString()!;
                        reader.Read();
                        members.Add((name, ReadValue()));
                    }
                    return new() { Kind = JsonValueKind.Object, Members = members, File = file, Line = at };
                case JsonTokenType.StartArray:
                    List<ContentNode> items = [];
                    while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) items.Add(ReadValue());
                    return new() { Kind = JsonValueKind.Array, Items = items, File = file, Line = at };
                case JsonTokenType.String:
                    return new() { Kind = JsonValueKind.String, Text = reader.GetString()!, File = file, Line = at };
                case JsonTokenType.Number:
                    return new() { Kind = JsonValueKind.Number, Number = reader.GetDouble(), File = file, Line = at };
                default:
                    JsonValueKind kind = reader.TokenType switch
                    {
                        JsonTokenType.True => JsonValueKind.True,
                        JsonTokenType.False => JsonValueKind.False,
                        _ => JsonValueKind.Null,
                    };
                    return new() { Kind = kind, File = file, Line = at };
            }
        }

        int Line()
        {
            int start = (int)reader.TokenStartIndex;
            line += json[countedTo..start].Count((byte)'\n');
            countedTo = start;
            return line;
        }
    }
}
