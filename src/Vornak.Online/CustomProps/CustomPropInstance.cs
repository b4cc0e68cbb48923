using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// A prop as it stands in a level. The level's own format knows nothing of it: it lies in an ordinary part, whose text for a
/// team holds what kind it is, a name of its own and its values.
/// </summary>
public sealed class CustomPropInstance
{
    /// <summary>Older levels call a player detector so.</summary>
    const string OldDetector = "MP/PlayerActivationZone";

    sealed class Payload
    {
        public int version = 1;
        public string uid = "", type = "", data = "";
    }

    CustomPropInstance(string uid, string typeId, string json)
    {
        (Uid, TypeId) = (uid, typeId);
        Definition = CustomPropRegistry.Find(typeId);
        Data = Definition?.DeserializeData(json) ?? json;
    }

    public CustomPropInstance(CustomPropDefinition definition) : this("", definition.TypeId, "") => Rename();

    /// <summary>The same on all devices that play the level.</summary>
    public string Uid { get; private set; }
    public string TypeId { get; }

    /// <summary>None where this game doesn't know the kind.</summary>
    public CustomPropDefinition? Definition { get; }

    /// <summary>The record of its definition; without one, the text as it was read.</summary>
    public object Data { get; }

    /// <summary>Null if the part holds no prop, or a damaged one.</summary>
    public static CustomPropInstance? Read(LevelPart part)
    {
        if (part.path != LevelParts.Foreign || CustomPropJson.Read<Payload>(part.team) is not { type.Length: > 0 } payload) return null;
        bool isOld = payload.type.Equals(OldDetector, StringComparison.OrdinalIgnoreCase);
        return new(payload.uid, isOld ? "MP/PlayerDetector" : payload.type, payload.data);
    }

    public string Write() => CustomPropJson.Write(new Payload { uid = Uid, type = TypeId, data = Definition?.SerializeData(Data) ?? (string)Data });

    /// <summary>A copy is a prop by itself.</summary>
    public void Rename() => Uid = Guid.NewGuid().ToString("N");

    /// <summary>Width and height of an area. What makes no sense counts as 2.</summary>
    public static Vector2 SizeOf(LevelPart part) => new(Extent(part.size.X), Extent(part.size.Y));

    static float Extent(float value) => value > 0 ? value : 2;
}
