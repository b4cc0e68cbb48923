using Vornak.Core;

namespace Vornak.Online;

/// <summary>Blood and bullet holes go after a while in a lobby: it may stay in one level for days.</summary>
sealed class LevelPropLifetime : Component
{
    const float Seconds = 120;

    static readonly string[] decals = ["BloodOnWall", "BloodDrop", "BulletHole"];

    internal static void Attach()
    {
        EngineCalls.NewObject.Wrap(create => (name, components) =>
        {
            SceneObject made = create(name, components);
            if (MultiplayerSession.IsInLobby && decals.Contains(name)) made.Add<LevelPropLifetime>();
            return made;
        });
    }

    protected override void Started() => CallLater(Seconds, static prop => ((LevelPropLifetime)prop).Expire());

    /// <summary>Whoever plays alone by then keeps it.</summary>
    void Expire()
    {
        if (MultiplayerSession.IsInLobby) Owner.Remove();
        else Remove();
    }
}
