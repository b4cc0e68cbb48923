using Vornak.World;

namespace Vornak.Online;

// What moves or makes things by itself does so at the host's only.
public sealed partial class WorldReplication
{
    /// <summary>Those that work when this player is alone.</summary>
    readonly List<Component> clientControllers = [];

    void RefreshWorldControllers()
    {
        if (!IsClient) return;
        foreach (Component controller in (Component[])[.. Find.All<DelayedTrigger>(), .. Find.All<TimedTrigger>(), .. Find.All<MiniCrateSpawner>(), .. Find.All<DroneScript>()])
        {
            if (!controller.Active) continue;
            controller.Active = false;
            clientControllers.Add(controller);
        }
    }

    void RestoreControllers()
    {
        foreach (Component controller in clientControllers)
            if (controller != null) controller.Active = true;
        clientControllers.Clear();
    }
}
