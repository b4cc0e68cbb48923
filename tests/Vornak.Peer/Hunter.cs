/*
 * Finds the level's numbered NPCs, carries out the test's "npc" orders on them and reports how
 * they are. Obey gets the words of an order: "aim" merely stores an id in target, and Watch turns
 * it into a pointer position frame by frame, while the other orders act on a body at once. Report
 * walks the scene afresh at each call, so target is the only state kept between calls.
 */
using System.Globalization;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Net;
using Vornak.Npc;
using Vornak.Online;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Peer;

/// <summary>Sees the enemies, friends and creatures of the level, and aims at them.</summary>
sealed class Hunter
{
    /// <summary>At whose chest the pointer is; 0 for nobody.</summary>
    ulong target;

    /// <summary>
    /// Bodies with the id 0 are left out, which is why target can use 0 for nobody. Inactive ones
    /// are included, so that a hidden NPC is still reported, with IsShown false.
    /// </summary>
    static IEnumerable<(ulong Id, BodyScript Body)> All() =>
        Find.All<BodyScript>(includeInactive: true).Select(static body => (NpcReplication.GetNpcId(body), body)).Where(static npc => npc.Item1 != 0);

    /// <summary>
    /// Compares upper-case hex without leading zeros, just as Report writes its keys: id 26 is
    /// "1A", while "1a" or "01A" finds nobody and makes First throw.
    /// </summary>
    static BodyScript Named(string name) => All().First(npc => $"{npc.Id:X}" == name).Body;

    public void Obey(string[] words)
    {
        switch (words[1])
        {
            // Parses rather than compares, so either case and leading zeros will do here; "npc aim
            // 0" lets go of the target.
            case "aim": target = ulong.Parse(words[2], NumberStyles.HexNumber, CultureInfo.InvariantCulture); break;
            // The following is for the host.
            case "calm" or "wake":
                // Only the AI's switch depends on the word; both orders put the body into the Idle
                // state.
                foreach ((_, BodyScript body) in All())
                    (body.GetInParents<AIScript>()!.Active, body.CurrentState) = (words[1] == "wake", EntityState.Idle);
                break;
            case "burn": FireScript.Light(Named(words[2]).limbs[BodyScript.Chest].Owner, Named(words[2]).limbs[BodyScript.Chest].Transform.Position).fuel = 100; break;
            case "cut": Named(words[2]).GetAllInChildren<DismemberManager>().First(static cut => cut.Get<LimbScript>()!.limbType == LimbScript.Arm).currentDamage = 1e6f; break;
            default: throw new ArgumentException($"Nobody can \"{words[1]}\" an NPC.");
        }
    }

    /// <summary>Once a frame.</summary>
    public void Watch()
    {
        // If nobody has the id, the default tuple's Body is null and the pointer is left alone;
        // target stays, so aiming goes on once the NPC is there again.
        if (target != 0 && Camera.Main is { } view && All().FirstOrDefault(npc => npc.Id == target).Body is { } body)
            ScriptedInput.Point(view.WorldToScreen(body.limbs[BodyScript.Chest].Transform.Position));
    }

    /// <summary>A number that is another one when a single name is.</summary>
    static ulong NamesOfParts(BodyScript body)
    {
        // Sorted before they are joined, so the order in which the parts are found does not change
        // the number.
        NpcLayout npc = new(body);
        return NetworkWireId.FromString(string.Join(' ', npc.Parts.Select(npc.RigId).Order()));
    }

    /// <summary>
    /// ToDictionary throws when two bodies share an id, rather than letting one hide the other.
    /// Places holds x and y in turn: the third limb's are at 4 and 5.
    /// </summary>
    public object Report() => new
    {
        WeaponsOnGround = Find.All<DroppedWeapon>().Length,
        Bleeding = Find.All<BleedParticle>().Length,
        // By their names, which all players' machines have found for themselves.
        Npcs = All().ToDictionary(static npc => $"{npc.Id:X}", static npc => new
        {
            Species = npc.Body.speciesName,
            IsShown = npc.Body.Owner.IsActive,
            IsAlive = npc.Body.isAlive,
            Health = npc.Body.health,
            Stamina = npc.Body.stamina,
            State = (int)npc.Body.controlState,
            IsThinking = npc.Body.Active,
            Places = npc.Body.limbs.Select(static limb => limb.Transform.Position).SelectMany(static at => (float[])[at.X, at.Y]).ToArray(),
            Lost = npc.Body.limbs.Where(static limb => limb.dismembered).Select(static limb => limb.index).ToArray(),
            Burning = npc.Body.limbs.Where(NetworkAvatarUtilities.IsBurning).Select(static limb => limb.index).ToArray(),
            Weapon = npc.Body.unarmed ? "" : npc.Body.weapon.stats.name,
            Wounds = npc.Body.limbs.Select(static limb => Marks.WoundsIn(limb.Transform).Count()).ToArray(),
            Parts = NamesOfParts(npc.Body)
        })
    };
}
