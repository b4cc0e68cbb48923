namespace DiscordIPC;

/// <summary>What friends read of a player in Discord. What is null is not there.</summary>
public sealed record Activity
{
    /// <summary>The two lines.</summary>
    public string? Details { get; init; }
    public string? State { get; init; }

    /// <summary>The address of a picture, and what can be read under the pointer.</summary>
    public PresencePair? LargeImage { get; init; }
    public PresencePair? SmallImage { get; init; }

    /// <summary>What stands on a button, and the address to which it leads. There are none beside a way to join.</summary>
    public PresencePair? Button1 { get; init; }
    public PresencePair? Button2 { get; init; }
    public PresenceParty? Party { get; init; }

    /// <summary>Given back to the game of a friend who joins.</summary>
    public string? JoinSecret { get; init; }

    /// <param name="start">Seconds since 1970 at which the player began.</param>
    internal OrderedDictionary<string, object?> ToJson(long start)
    {
        OrderedDictionary<string, object?> json = [];
        if (Details != null) json["details"] = Details;
        if (State != null) json["state"] = State;
        json["timestamps"] = new OrderedDictionary<string, object?> { ["start"] = start };
        if (LargeImage != null || SmallImage != null)
        {
            OrderedDictionary<string, object?> assets = [];
            if (LargeImage != null) (assets["large_image"], assets["large_text"]) = (LargeImage.First, LargeImage.Second);
            if (SmallImage != null) (assets["small_image"], assets["small_text"]) = (SmallImage.First, SmallImage.Second);
            json["assets"] = assets;
        }
        bool canJoin = !string.IsNullOrEmpty(JoinSecret);
        PresencePair[] buttons = [.. ((PresencePair?[])[Button1, Button2]).OfType<PresencePair>()];
        if (buttons.Length > 0 && !canJoin) json["buttons"] = buttons.Select(static b => new OrderedDictionary<string, object?> { ["label"] = b.First, ["url"] = b.Second });
        if (Party is { Id.Length: > 0 } party)
        {
            OrderedDictionary<string, object?> described = new() { ["id"] = party.Id, ["size"] = new[] { party.Size, party.MaxSize } };
            if (party.Public) described["privacy"] = 1;
            json["party"] = described;
        }
        if (canJoin) (json["secrets"], json["instance"]) = (new OrderedDictionary<string, object?> { ["join"] = JoinSecret }, true);
        return json;
    }
}

public sealed record PresencePair(string First, string Second);

public sealed record PresenceParty(string Id, int Size, int MaxSize, bool Public = false);

/// <summary>Somebody who uses Discord.</summary>
public sealed record IPCUser(string Id, string Username, string Avatar);
