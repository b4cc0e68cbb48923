using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Input;
using Vornak.Player;

namespace Vornak.Online;

// Coming back: where, and in which body.
public partial class LocalPlayerReplication
{
    /// <summary>Distance from somebody or something that is in the way.</summary>
    const float RespawnDistance = 2.5f;

    /// <summary>From there to all sides, in degrees: rather beside the other one than onto him.</summary>
    static readonly float[] respawnDirections = [0, 180, 45, 135, 90, 225, 315, 270];

    /// <summary>Farther down he would hurt himself, and perhaps not get back.</summary>
    const float LongestDrop = 4;

    static readonly int ground = Layers.Mask(Layers.Ground);

    /// <summary>Players who start at one place stand beside each other.</summary>
    const float SpawnStray = 0.5f;
    const float PlayerWidth = 1;

    static readonly List<Collider> there = [];

    // ---- Where ----

    /// <summary>While he waits, the player may click on somebody to come back beside him.</summary>
    void ChoosePlaceBesideNpc(BodyScript body)
    {
        if (MultiplayerSession.RespawnAtStart || MultiplayerSession.PvpEnabled || !CanRespawn || RespawnAt < 0) return;
        if (!QVInput.GetMouseButtonDown(0) || Camera.Main is not { } view) return;
        PhysicsWorld.OverlapPoint(view.ScreenToWorld(QVInput.mousePosition), Layers.All, there);
        BodyScript? chosen = there.Select(static c => c.GetInParents<BodyScript>() ?? c.Get<LimbScript>()?.body).FirstOrDefault(static b => b is { isPlayer: false, Owner.IsActive: true });
        if (chosen == null || FreePlaceNear(chosen.Transform.Position, body) is not { } place) return;
        body.Transform.Parent!.Position += place - body.Transform.Position;
        foreach (RigidBody part in body.Transform.Parent.Owner.GetAllInChildren<RigidBody>(includeInactive: true)) (part.Velocity, part.AngularVelocity) = (Vector2.Zero, 0);
        localDeathPosition = place;
    }

    Vector2 RespawnPlace(BodyScript old)
    {
        bool atStart = MultiplayerSession.RespawnAtStart;
        if (atStart && FreeStart(old) is { } start) return start;
        Vector2 wanted = Stray(atStart ? localSpawnPosition : GameManager.main.PlaceToLive(localDeathPosition, otherwise: localSpawnPosition));
        if (!IsBlocked(wanted, old)) return wanted;
        if (!atStart)
            foreach (BodyScript other in Find.All<BodyScript>())
                if (other != old && other is { isPlayer: true, isAlive: true } && FreePlaceNear(other.Transform.Position, old) is { } beside) return beside;
        return IsBlocked(localSpawnPosition, old) ? FreePlaceNear(localSpawnPosition, old) ?? localSpawnPosition : localSpawnPosition;
    }

    /// <summary>Where the level lets players begin, and nobody stands.</summary>
    static Vector2? FreeStart(BodyScript old)
    {
        Vector2[] starts = CustomLevelSpawnSelection.PlacesToComeBack();
        BodyScript[] others = [.. NetworkAvatarManager.AllPlayers().Where(other => other != old && other.isAlive)];
        foreach (Vector2 start in starts)
            if (!IsBlocked(start, old) && !Array.Exists(others, other => Vector2.Distance(other.Transform.Position, start) < PlayerWidth)) return start;
        return starts.Length > 0 ? FreePlaceNear(starts[0], old) : null;
    }

    /// <summary>The player has a place in this level only now.</summary>
    internal void BeginAt(BodyScript body, Vector2 place)
    {
        localSpawnPosition = place;
        NetworkAvatarManager.Teleport(body, place);
    }

    internal static Vector2 Stray(Vector2 place) => place + new Vector2(Chance.Range(-SpawnStray, SpawnStray), 0);

    static Vector2? FreePlaceNear(Vector2 middle, BodyScript old)
    {
        foreach (float direction in respawnDirections)
        {
            Vector2 way = RespawnDistance * Angles.Direction(direction), place = middle + way;
            if (!IsBlocked(place, old) && !PhysicsWorld.Raycast(middle, way, RespawnDistance, ground, out _) && PhysicsWorld.Raycast(place, -Vector2.UnitY, LongestDrop, ground, out _)
                && !GameManager.main.IsDeadly(place))
                return place;
        }
        return null;
    }

    static bool IsBlocked(Vector2 place, BodyScript old)
    {
        PhysicsWorld.OverlapPoint(place, Layers.All, there);
        return there.Exists(c => !c.IsTrigger && !c.Transform.IsInside(old.Transform.Parent!));
    }

    // ---- In which body ----

    /// <summary>A failure leaves the player dead, and nothing half made.</summary>
    void RespawnLocalPlayer(PlayerScript player)
    {
        BodyScript old = player.bodyScript;
        RespawnAt = -1;
        SceneObject? character = null;
        try
        {
            if (NetworkAvatarReplication.CharacterTemplate(CharacterPrefab) is not { } template) throw new InvalidOperationException("character prefab is missing.");
            character = template.Create(RespawnPlace(old));
            if (character.GetInChildren<BodyScript>() is not { } body) throw new InvalidOperationException("character body is invalid.");
            body.WakeUp();
            if (body.limbs.Count == 0) throw new InvalidOperationException("character has no initialized limbs.");
            GameManager.GoOnIn(body);
            old.Transform.Parent!.Owner.Remove();
            VornTuner.Tune(body).Apply();
            LobbyHealthRule.RestoreFull(body);
            LobbyRegenRule.Apply(body, MultiplayerSession.RegenFactor);
            ApplyRespawnLobbyLoadout(body);
            SendInventoryForAWhile();
            localWasAlive = true;
            localRespawnProtectionUntil = Time.UnscaledNow + RespawnProtectionSeconds;
            ShowRespawn();
            Sound.Play(EmbeddedAudioLoader.RespawnSound, body.Transform.Position, twoDimensional: true, pitchShift: false);
        }
        catch (Exception error)
        {
            if (player.bodyScript == old) character?.Remove();
            VornakMultiplayerPlugin.LogInfo($"Could not respawn player: {error.Message}");
        }
    }

    /// <summary>Deaths are frequent: the flash of a teleport, but weak enough to fight in, and hardly its colours, which stay for long.</summary>
    static void ShowRespawn()
    {
        if (ScreenFXManager.main is not { } effects) return;
        effects.Teleported();
        (effects.hueShift, effects.intensityShift) = (10, 2);
    }
}
