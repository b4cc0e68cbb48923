using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Npc;
using Vornak.World;

namespace Vornak.Online;

/// <summary>
/// The parts of an NPC, in the order in which host and clients speak of them. Only what its template has: what hangs on it since then
/// (wounds, flames, drops) differs from one device to the next.
/// </summary>
sealed class NpcLayout
{
    public BodyScript Body { get; }

    /// <summary>What holds body, brain and tails.</summary>
    public SceneObject Root { get; }

    public AIScript[] Brains { get; }

    /// <summary>Those that are neither limbs nor named in the body's lists of tails.</summary>
    public (ulong Id, RigidBody Part)[] RigBodies { get; }

    public SpriteRenderer[] Renderers { get; }
    public PointLight[] Lights { get; }

    /// <summary>Some players have none, and all come off.</summary>
    public SantaHatScript[] Hats { get; }
    public FacialExpression[] Faces { get; }

    /// <summary>Only toads have one.</summary>
    public CrystalTongue? Tongue { get; }

    /// <param name="body">One that is awake.</param>
    public NpcLayout(BodyScript body)
    {
        (Body, Root) = (body, RootOf(body));
        Brains = Root.GetAllInChildren<AIScript>(includeInactive: true);
        RigBodies = [.. Parts.Where(IsOfRig).Select(part => (RigId(part), part))];
        Renderers = [.. PartsOf<SpriteRenderer>()];
        Hats = Root.GetAllInChildren<SantaHatScript>(includeInactive: true);
        Lights = [.. PartsOf<PointLight>()];
        Tongue = body.Get<CrystalTongue>();
        Faces = Root.GetAllInChildren<FacialExpression>(includeInactive: true);
    }

    public static SceneObject RootOf(BodyScript body)
    {
        Transform root = body.Brain?.Transform ?? body.Transform;
        foreach (Transform tail in body.tails)
            while (tail != null && !tail.IsInside(root) && root.Parent is { } above) root = above;
        return root.Owner;
    }

    bool IsOfRig(RigidBody part) =>
        part != Body.rb && part.Get<LimbScript>() == null && !Body.tailBases.Contains(part) && !Body.tails.Contains(part.Transform) && part.GetInParents<WeaponScript>() == null;

    /// <summary>A limb that was cut off hangs elsewhere, so limbs come first, in their own order.</summary>
    IEnumerable<T> PartsOf<T>() where T : Component => Body.limbs.Select(static limb => limb.Transform).Append(Root.Transform).SelectMany(static node => PartsAt<T>(node));

    static IEnumerable<T> PartsAt<T>(Transform node)
    {
        foreach (T part in node.Owner.Components.OfType<T>()) yield return part;
        for (int i = 0; i < node.ChildCount; i++)
            if (IsOfTemplate(node.Child(i).Owner))
                foreach (T part in PartsAt<T>(node.Child(i))) yield return part;
    }

    /// <summary>Hands and the skeleton that moves them show what the body makes of them.</summary>
    static bool IsOfTemplate(SceneObject thing) => !thing.Name.EndsWith("(Clone)", StringComparison.Ordinal) && thing.Name is not Marks.WoundName
        && thing.Get<SantaHatScript>() == null && thing.Get<LimbScript>() == null && thing.Get<WeaponScript>() == null && thing.Get<AnimatedBodyScript>() == null;

    /// <summary>Names a part by the way that leads to it from the root.</summary>
    public ulong RigId(RigidBody part)
    {
        ulong hash = 0xcbf29ce484222325;
        Add(part.Transform);
        foreach (char letter in ":rb#0") Mix(letter);
        return hash;

        void Add(Transform node)
        {
            if (node == Root.Transform || node.Parent is not { } above) return;
            Add(above);
            // Arms that were cut off hang beside each other, not everywhere in the same order.
            foreach (char letter in $"/{node.Owner.Name}#{WorldReplication.PlaceAmongNamesakes(above, node)}") Mix(letter);
        }

        void Mix(char letter)
        {
            hash = (hash ^ (byte)letter) * 0x100000001b3;
            hash = (hash ^ (byte)(letter >> 8)) * 0x100000001b3;
        }
    }

    /// <summary>All that can be held and pushed, limbs too.</summary>
    public IEnumerable<RigidBody> Parts => Root.GetAllInChildren<RigidBody>(includeInactive: true).Where(static part => part.Get<SantaHatScript>() == null);

    public RigidBody? FindPart(ulong rigId) => Parts.FirstOrDefault(part => RigId(part) == rigId);
}
