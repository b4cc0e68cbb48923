namespace Vornak.Npc;

/// <summary>They stay where they fell. Only where the dead are replaced without end there would soon be too many to fight among.</summary>
public static class Corpses
{
    const int Most = 30;

    /// <summary>From every player. Nobody sees them vanish there.</summary>
    const float OutOfView = 25;

    /// <summary>For whoever makes a successor, on the device where NPCs live: those out of view go first, then the oldest.</summary>
    public static void MakeRoom()
    {
        BodyScript[] bodies = Find.All<BodyScript>(includeInactive: true);
        BodyScript[] players = [.. bodies.Where(static body => body.isPlayer)];
        BodyScript[] corpses = [.. bodies.Where(static body => body is { isAlive: false, isPlayer: false, Brain: not null })];
        foreach (BodyScript corpse in corpses.OrderBy(IsInView).Take(corpses.Length - Most)) corpse.Brain!.Owner.Remove();

        bool IsInView(BodyScript corpse) =>
            Array.Exists(players, player => Vector2.Distance(player.Transform.Position, corpse.Transform.Position) < OutOfView);
    }
}
