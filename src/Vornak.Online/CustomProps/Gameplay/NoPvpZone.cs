/*
 * Answers whether a player stands in an area that protects him. Enabled zones enter a static list,
 * which Protects searches until one matches. Activations flip isOn where the level is decided, and
 * CaptureDisabled and ApplyDisabled carry that state across as zone ids.
 */
namespace Vornak.Online;

public sealed class NoPvpZoneData
{
    /// <summary>Only its players are safe; empty for all.</summary>
    public string team = "";

    /// <summary>Switches it off and on; 0 for none.</summary>
    public int activationId;
}

/// <summary>An area in which players can't be hurt by each other.</summary>
public sealed class NoPvpZoneRuntime : CustomPropRuntime<NoPvpZoneData>
{
    static readonly List<NoPvpZoneRuntime> zones = [];

    Vector2 size;
    ulong id;
    bool isOn = true;

    private protected override int[] ListInputs() => data.activationId > 0 ? [data.activationId] : [];

    /// <summary>
    /// The id is made from the object's name, so zones that share a name also share an id, and
    /// ApplyDisabled switches them together.
    /// </summary>
    private protected override void Begin(Vector2 size) => (this.size, id) = (size, NetworkWireId.FromString(Owner.Name));

    protected override void Enabled() => zones.Add(this);
    protected override void Disabled() => zones.Remove(this);

    private protected override void Activated(int input)
    {
        if (IsDecidedHere) isOn = !isOn;
    }

    internal static bool Protects(ushort player)
    {
        if (zones.Count == 0 || NetworkAvatarManager.BodyOf(player) is not { } body) return false;
        foreach (NoPvpZoneRuntime zone in zones)
            if (zone.isOn && zone.Transform.Covers(zone.size, body.Transform.Position) && (string.IsNullOrWhiteSpace(zone.data.team) || TeamSystem.MatchesSpawnTeam(player, zone.data.team)))
                return true;
        return false;
    }

    // ---- What the host tells of them ----

    internal static ulong[] CaptureDisabled() => zones.Exists(static zone => !zone.isOn) ? [.. zones.Where(static zone => !zone.isOn).Select(static zone => zone.id)] : [];

    /// <summary>
    /// The ids are the whole state: a listed zone goes off and one missing from them goes on, so an
    /// empty array turns on all zones in the list.
    /// </summary>
    internal static void ApplyDisabled(ulong[] ids)
    {
        foreach (NoPvpZoneRuntime zone in zones) zone.isOn = !ids.Contains(zone.id);
    }
}
