using Vornak.Engine.Platform;

namespace Vornak.Engine.Scenes;

/// <summary>What every living component is told, switched-off ones too, in the order of their creation.</summary>
static class Notices
{
    public static void Tell(Action<Component> notice)
    {
        foreach (Component component in Find.All<Component>(includeInactive: true))
        {
            if (component.IsRemoved || !component.wasCreated) continue;
            try { notice(component); }
            catch (Exception error) { Log.Exception(error); }
        }
    }
}
