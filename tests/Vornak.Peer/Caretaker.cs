using System.Globalization;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Peer;

/// <summary>Sees the place itself: its doors, buttons, lamps, fires and weather.</summary>
sealed class Caretaker
{
    /// <summary>Lamps that this player has seen and heard break.</summary>
    readonly HashSet<int> shatters = [];

    /// <summary>Each frame: shards don't lie there for long.</summary>
    public void Look()
    {
        foreach (ParticleSystem cloud in Find.All<ParticleSystem>())
            if (cloud.Owner.Name.StartsWith("LampShards", StringComparison.Ordinal)) shatters.Add(cloud.Owner.Id);
    }

    public static void Light(string x, string y) =>
        Template.Named("Spawnables/FireParticle").Create(new Vector2(float.Parse(x, CultureInfo.InvariantCulture), float.Parse(y, CultureInfo.InvariantCulture)));

    public object Report() => new
    {
        Names = NamesOfLevel(),
        // To a tenth of a unit.
        Doors = Find.All<DoorScript>().Select(static door => Place(door.Transform.Position)).ToArray(),
        UsedButtons = Find.All<ButtonScript>(includeInactive: true).Count(static button => button.Transform.Child(0).Owner.Get<PointLight>()!.Color == new Color(1, 0, 0)),
        Locks = Find.All<QDoorOpen>().Length,
        Lamps = Find.All<PointLight>().Where(static light => light.Owner.Tag == "Lamp").Select(static light => $"{Place(light.Transform.Position)} {light.Active}").ToArray(),
        Fires = Find.All<FireScript>().Where(static fire => fire.GetInParents<BodyScript>() == null).Select(static fire => Place(fire.Transform.Position)).Order().ToArray(),
        Weapons = Find.All<DroppedWeapon>().Select(static lying => $"{lying.stats?.name} {lying.ammoAmount}").Order().ToArray(),
        Gravity = PhysicsWorld.Gravity.Y,
        Rain = GameManager.main?.rainIntensity ?? 0,
        Kills = MissionManager.main?.killsText.Text ?? "",
        IsFinished = MissionManager.main is { finished: true },
        Shatters = shatters.Count
    };

    /// <summary>Of all its things: how many, and a number that is another one when a single name is.</summary>
    static string NamesOfLevel()
    {
        string[] names = [.. WorldReplication.Instance!.Names.Where(static name => name.StartsWith(SceneList.Current.Name, StringComparison.Ordinal)).Order(StringComparer.Ordinal)];
        return $"{names.Length} {NetworkWireId.FromString(string.Join('\n', names))}";
    }

    static string Place(Vector2 place) => string.Create(CultureInfo.InvariantCulture, $"{place.X:0.0} {place.Y:0.0}");
}
