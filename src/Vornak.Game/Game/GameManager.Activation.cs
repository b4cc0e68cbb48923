namespace Vornak.Game;

/// <summary>Characters far from the camera are switched off.</summary>
public sealed partial class GameManager
{
    const int CheckedInAFrame = 2;

    const float LongWay = 1.5f;

    /// <summary>The brains that were there in the level's first frame.</summary>
    public List<AIScript>? ais;
    public int aiIndex;

    /// <summary>Where the camera was when all things looked.</summary>
    Vector2 lookedFrom = new(float.PositiveInfinity);

    void WakeByDistance()
    {
        if (ais == null)
        {
            ais = [.. Find.All<AIScript>()];
            foreach (AIScript brain in ais) SwitchByDistance(brain);
        }
        LookAtThings();
        for (int i = 0; i < CheckedInAFrame && ais.Count > 0; i++)
        {
            aiIndex = (aiIndex + 1) % ais.Count;
            if (ais[aiIndex] == null) ais.RemoveAt(aiIndex);
            else SwitchByDistance(ais[aiIndex]);
        }
    }

    /// <summary>Things look for themselves now and then, which is too seldom for a camera that flies along.</summary>
    void LookAtThings()
    {
        if (Camera.Main is not { } camera || Vector2.Distance(camera.Transform.Position, lookedFrom) < LongWay) return;
        lookedFrom = camera.Transform.Position;
        ObjectUnloader.CheckAll();
    }

    static void SwitchByDistance(AIScript brain)
    {
        if (Camera.Main is not { } camera || brain.body == null) return;
        float depth = camera.Transform.Z - brain.body.Transform.Z;
        float distance = Vector2.DistanceSquared(brain.body.Transform.Position, camera.Transform.Position) + depth * depth;
        // Whoever woke as soon as the things below him would fall through them.
        GameHooks.SetAiActive.Call(brain.Owner, brain.body.isPlayer || distance < ResourceManager.maxDistance - ObjectUnloader.StillBand);
    }

    /// <summary>Wakes those too that sleep far from the player.</summary>
    public void EnableAllAis()
    {
        foreach (AIScript brain in ais ?? [])
            if (brain != null) brain.Owner.Active = true;
    }
}
