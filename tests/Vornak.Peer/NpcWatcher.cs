/*
 * Takes a snapshot of the bodies that have an NPC id, keyed by that id in upper-case hex. It keeps
 * no state, so each call walks the scene anew.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Peer;

/// <summary>Sees the enemies, friends and creatures of the level.</summary>
static class NpcWatcher
{
    /// <summary>By their names, which all players' machines have found for themselves.</summary>
    public static Dictionary<string, object> Report()
    {
        Dictionary<string, object> report = [];
        // Hidden bodies are walked too, and those with the id 0 skipped. Should two share an id,
        // the later one replaces the earlier. Places holds x and y in turn, so the third limb's
        // are at 4 and 5.
        foreach (BodyScript body in Find.All<BodyScript>(includeInactive: true))
            if (NpcReplication.GetNpcId(body) is var id and not 0)
                report[$"{id:X}"] = new
                {
                    Species = body.speciesName,
                    IsShown = body.Owner.IsActive,
                    IsAlive = body.isAlive,
                    Health = body.health,
                    State = (int)body.controlState,
                    Places = body.limbs.Select(static limb => limb.Transform.Position).SelectMany(static at => (float[])[at.X, at.Y]).ToArray(),
                    Lost = body.limbs.Where(static limb => limb.dismembered).Select(static limb => limb.index).ToArray(),
                    Burning = body.limbs.Where(NetworkAvatarUtilities.IsBurning).Select(static limb => limb.index).ToArray(),
                    Weapon = body.unarmed ? "" : body.weapon.stats.name
                };
        return report;
    }
}
