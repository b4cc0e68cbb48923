using Vornak.Engine.Graphics;
using Vornak.World;

namespace Vornak.Online;

/// <summary>What bullets have left in a player or an NPC looks alike on all devices.</summary>
static class BulletHoles
{
    public static BulletHole[] In(BodyScript body)
    {
        List<BulletHole> holes = [];
        foreach ((int place, LimbScript limb) in body.limbs.Index())
            foreach (SpriteRenderer hole in Marks.WoundsIn(limb.Transform))
                holes.Add(new((byte)place, hole.Transform.LocalPosition, hole.Transform.LocalAngle, NetworkWireId.FromString(hole.Sprite?.Name)));
        return [.. holes];
    }

    /// <summary>In a puppet. Those that this player has just shot himself move to where they are on the other device.</summary>
    public static void Show(BodyScript body, BulletHole[] told)
    {
        foreach (IGrouping<byte, BulletHole> inLimb in told.GroupBy(static hole => hole.Limb))
        {
            if (inLimb.Key >= body.limbs.Count) continue;
            LimbScript limb = body.limbs[inLimb.Key];
            SpriteRenderer[] known = [.. Marks.WoundsIn(limb.Transform)];
            foreach ((int i, BulletHole hole) in inLimb.Index())
            {
                SpriteRenderer shown = i < known.Length ? known[i] : WeaponScript.LeaveHole(limb);
                shown.Sprite = WeaponPresetProvider.FindWound(hole.Picture);
                shown.Transform.SetLocalPose(hole.Place, hole.Angle);
            }
        }
    }
}
