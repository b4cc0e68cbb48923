namespace Vornak.Online;

/// <summary>All things of a kind in a level, with what this device knows of each. Those that are gone keep their records until the scene ends.</summary>
/// <param name="know">Makes the record of a thing that packets call by this number.</param>
/// <param name="named">The component that gives the thing its name on all devices; the thing itself if left out.</param>
sealed class WorldRegistry<TThing, TKnown>(Func<ulong, TThing, TKnown> know, Func<TThing, Component>? named = null) where TThing : Component where TKnown : class
{
    readonly Dictionary<ulong, TKnown> byId = [];
    readonly Dictionary<TThing, TKnown> byThing = [];
    int scene;

    /// <summary>In the order of the level.</summary>
    public Dictionary<ulong, TKnown>.ValueCollection All => byId.Values;

    public TKnown? Find(ulong id) => byId.GetValueOrDefault(id);
    public TKnown? Find(TThing thing) => byThing.GetValueOrDefault(thing);

    public void Fill(WorldReplication world, IEnumerable<TThing> things)
    {
        if (scene != SceneList.Current.Handle)
        {
            scene = SceneList.Current.Handle;
            byId.Clear();
            byThing.Clear();
        }
        foreach (TThing thing in things)
        {
            if (byThing.ContainsKey(thing)) continue;
            ulong id = world.WireId(world.ComponentId(named?.Invoke(thing) ?? thing));
            byId[id] = byThing[thing] = know(id, thing);
        }
    }
}
