using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Npc;

namespace Vornak.Online;

/// <summary>
/// Another player on this device. He is shown by a puppet: his character with its own life switched off, which stands, moves and looks
/// as he told last. It can be touched and hit, but nothing here changes it.
/// </summary>
public sealed partial class NetworkAvatarReplication : Component
{
    /// <summary>The team of others whom the own player may hurt.</summary>
    const string PvpRemoteTeam = "vornak_mp_remote_player";

    public ushort remotePeerId;
    public string remoteName = "Player";

    /// <summary>What he said last about himself. The next snapshot makes his puppet of it.</summary>
    internal IdentityPacket? identity;

    /// <summary>Nothing while there is no puppet.</summary>
    public BodyScript? remoteBody;
    SceneObject? remoteAvatar;
    string remotePrefabPath = "";

    internal Collider[] remoteColliders = [];

    /// <summary>Of the local player, with whom the puppet collides or doesn't.</summary>
    BodyScript? collisionRuleLocalBody;
    bool collisionRulePlayerCollisions;

    /// <summary>Null for what is no character.</summary>
    internal static Template? CharacterTemplate(string path) =>
        path.StartsWith("Enemies/", StringComparison.Ordinal) && Resources.Load<Template>(path) is { } template && template.GetInChildren<BodyScript>() != null
            ? template : null;

    /// <summary>True when there is a puppet.</summary>
    bool CreateRemote()
    {
        if (identity is not { } told || told.Name == "") return remoteBody != null;
        remoteName = NetworkAvatarUtilities.SanitizePlayerName(told.Name);
        if (remoteBody != null && told.Prefab == remotePrefabPath) return true;
        if (CharacterTemplate(told.Prefab) is not { } template)
        {
            identity = null;
            VornakMultiplayerPlugin.LogInfo($"Remote character prefab not found: {NetworkAvatarUtilities.SanitizePlayerName(told.Prefab)}");
            return remoteBody != null;
        }
        DestroyRemote();
        SceneObject puppet = template.Create(Vector2.Zero);
        try { MakePuppet(puppet); }
        catch (Exception error)
        {
            // Not tried again until he tells anew who he is.
            identity = null;
            puppet.Remove();
            Log.Warning($"{told.Prefab} makes no puppet: {error}");
            return false;
        }
        (remoteAvatar, remotePrefabPath) = (puppet, told.Prefab);
        return true;
    }

    void MakePuppet(SceneObject puppet)
    {
        BodyScript body = puppet.GetInChildren<BodyScript>()!;
        body.WakeUp();
        body.isPlayer = true;
        Game.GameManager.Strengthen(body);
        body.dropWeapon = false;
        if (body.Get<WeaponBackShow>() is { } back) (back.body, back.active) = (body, true);
        foreach (Chatter chatter in puppet.GetAllInChildren<Chatter>(includeInactive: true)) chatter.Remove();
        Puppet.SwitchOffLogic(puppet);
        foreach (SantaHatScript hat in puppet.GetAllInChildren<SantaHatScript>(includeInactive: true)) hat.WearInSeason();
        puppet.GetInChildren<AIScript>(includeInactive: true)?.Remove();

        remoteColliders = puppet.GetAllInChildren<Collider>(includeInactive: true);
        foreach (Collider part in remoteColliders)
        {
            part.Passes = WorldBodyReplication.PropMark;
            // A tail that gives way to nothing would stop a vehicle dead.
            if (part.Owner.Layer == Layers.Cosmetic) part.Active = false;
        }
        foreach (RigidBody part in puppet.GetAllInChildren<RigidBody>(includeInactive: true)) Puppet.Hold(part);
        remoteTailBases = NetworkAvatarUtilities.GetNetworkTailBodies(body);
        remoteTailSprites = [.. remoteTailBases.Select(static part => part.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true))];
        remoteTailRootSprites = [.. body.tails.Select(static tail => tail.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true))];
        remoteBody = body;
    }

    /// <summary>The next snapshot makes another puppet, if he is still there.</summary>
    public void DestroyRemote()
    {
        // The vehicle would go on with the last wish of its driver.
        if (IsSeated && !remoteBody!.IsRemoved) remoteBody.ExitVehicle();
        if (remoteAvatar != null) remoteAvatar.Remove();
        (remoteBody, remoteAvatar, remotePrefabPath) = (null, null, "");
        (remoteColliders, collisionRuleLocalBody) = ([], null);
        receivedFirstSnapshot = receivedPlayerState = false;
        (remoteFires, pose) = (new(), new());
    }

    protected override void AfterFrame()
    {
        if (remoteBody == null || NetworkAvatarManager.LocalBody is not { } local) return;
        TickRemote();
        remoteBody.team = NetworkAvatarManager.MayHurt(MultiplayerSession.LocalPeerId, remotePeerId) ? PvpRemoteTeam : local.team;
        ApplyPlayerCollisionRule(local);
    }

    void ApplyPlayerCollisionRule(BodyScript local)
    {
        bool collide = MultiplayerSession.PlayerCollisions;
        if (local == collisionRuleLocalBody && collide == collisionRulePlayerCollisions) return;
        (collisionRuleLocalBody, collisionRulePlayerCollisions) = (local, collide);
        foreach (Collider own in local.Transform.Root.Owner.GetAllInChildren<Collider>(includeInactive: true))
            foreach (Collider other in remoteColliders) PhysicsWorld.IgnorePair(own, other, !collide);
    }
}
