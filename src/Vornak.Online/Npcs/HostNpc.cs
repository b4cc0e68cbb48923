using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using static Vornak.Online.PlayerSnapshotPacket;

namespace Vornak.Online;

/// <summary>An NPC of the host, and what the clients were told of it last.</summary>
sealed class HostNpc(ulong id, BodyScript body)
{
    /// <summary>Seconds between two looks at colours and faces.</summary>
    const double VisualStateInterval = 0.1;

    /// <summary>Snapshots in which the same news goes out: a lost one must not leave somebody hanging in the air.</summary>
    const int Repetitions = 3;

    /// <summary>
    /// One snapshot in so many tells of an NPC that moves, and of one that only stands or is beyond everybody's view. Clients play each for
    /// as long as it took.
    /// </summary>
    const uint MovingShare = 2, QuietShare = 4;

    /// <summary>Squared distance from the nearest player.</summary>
    const float ViewDistance = 400;

    /// <summary>The dead go on losing it. Clients need not hear of that, or news of a battlefield would never end.</summary>
    const float HealthOfTheDead = -1;

    /// <summary>Half a pixel, less than a degree. Finer steps hardly show, and deflate badly.</summary>
    const float StepsInUnit = 128, StepsInTurn = 512;

    readonly SceneObject root = NpcLayout.RootOf(body);
    NpcLayout? layout;

    PacketWriter record = new(512), lastSent = new(1), visuals = new(256), lastVisuals = new(1);
    double nextVisualState;
    int timesToTell, newsTold;

    /// <summary>Begins anywhere, so that not all are told of in the same one.</summary>
    uint snapshots = (uint)id;
    bool wasActive;

    public ulong Id => id;
    public BodyScript Body => body;

    /// <summary>How it is put together. Only one who has been active can tell.</summary>
    public NpcLayout Layout => layout ??= Examine();

    /// <summary>Not far from all players, nor gone.</summary>
    public bool IsActive => !root.IsRemoved && root.Active;

    /// <summary>Its body has been taken away, and the clients know.</summary>
    public bool IsForgotten => root.IsRemoved && !wasActive && timesToTell <= 0;

    NpcLayout Examine()
    {
        body.WakeUp();
        return new(body);
    }

    public ReadOnlySpan<byte> Record => record.data.AsSpan(0, record.length);

    /// <summary>True when there is something to tell.</summary>
    /// <param name="fully">With who it is and all that changes seldom, whether or not it is news.</param>
    /// <param name="burning">All limbs on fire, whosever they are.</param>
    public bool Describe(bool fully, HashSet<LimbScript> burning)
    {
        if (!IsActive && !wasActive && timesToTell <= 0) return false;
        wasActive = IsActive;
        if (!fully && IsActive && !IsDue()) return false;
        record.length = 0;
        Write(ref record, fully, burning);
        if (fully && IsActive) return true;
        if (!Record.SequenceEqual(lastSent.data.AsSpan(0, lastSent.length)))
        {
            lastSent.length = 0;
            lastSent.WriteBytes(Record);
            timesToTell = Repetitions;
        }
        return timesToTell-- > 0;
    }

    /// <summary>A blow, a turn, a fall or another weapon does not wait for its turn.</summary>
    bool IsDue()
    {
        int news = HashCode.Combine(HashCode.Combine((int)body.health, body.isAlive, body.isRight, body.grounded, body.noLegs, body.deHeaded),
            body.CurrentState, body.controlState, body.unarmed ? -1 : body.currentWeapon, body.unarmed ? 0 : body.weapon.ammo);
        bool isQuiet = body is { isAlive: true, grounded: true, controlState: RagdollState.FullControl, CurrentState: EntityState.Idle }
            || !LoadDistanceSystem.IsNearAnyPlayer(body.Transform.Position, ViewDistance);
        if (++snapshots % (isQuiet ? QuietShare : MovingShare) != 0 && news == newsTold) return false;
        newsTold = news;
        return true;
    }

    void Write(ref PacketWriter writer, bool fully, HashSet<LimbScript> burning)
    {
        writer.WriteUInt64(id);
        writer.WriteBoolean(fully);
        if (fully)
        {
            writer.WriteBinaryString(WorldReplication.CleanCloneName(root.Name));
            writer.WriteBinaryString(body.characterName);
            writer.WriteBinaryString(body.speciesName);
        }
        writer.WriteBoolean(IsActive);
        writer.WriteBoolean(body.isRight);
        writer.WriteInt32((int)body.CurrentState);
        writer.WriteInt32((int)body.controlState);
        writer.WriteSingle(body.isAlive ? body.health : HealthOfTheDead);
        writer.WriteSingle(MathF.Round(body.stamina));
        foreach (bool flag in (ReadOnlySpan<bool>)[body.isAlive, body.grounded, body.isInWater, body.noLegs, body.deHeaded]) writer.WriteBoolean(flag);
        writer.WriteSingle(body.burnIntensity);
        writer.WriteSingle(Layout.Brains.Length > 0 ? Maths.Clamp01(Layout.Brains[0].susness) : 0);
        writer.WriteUInt16((ushort)body.destroyOnDeath.Count);
        foreach (SceneObject thing in body.destroyOnDeath) writer.WriteBoolean(thing.Active);
        WriteParts(ref writer, burning);
        WriteWeapon(ref writer);
        bool hasVisuals = LookAgain() || fully;
        writer.WriteBoolean(hasVisuals);
        if (hasVisuals) writer.WriteBytes(lastVisuals.data.AsSpan(0, lastVisuals.length));
    }

    /// <summary>All as they are drawn, so that they fit together.</summary>
    void WriteParts(ref PacketWriter writer, HashSet<LimbScript> burning)
    {
        PlayerSnapshotPose root = PoseOf(body.Transform);
        WritePose(ref writer, root);
        WritePose(ref writer, PoseOf(body.Arms));
        writer.WriteUInt16((ushort)Layout.RigBodies.Length);
        foreach ((ulong partId, RigidBody part) in Layout.RigBodies)
        {
            writer.WriteUInt64(partId);
            WritePose(ref writer, PoseOf(part.Transform));
        }
        writer.WriteUInt16((ushort)body.limbs.Count);
        foreach (LimbScript limb in body.limbs)
        {
            PlayerSnapshotPose pose = PoseOf(limb.Transform);
            // Of its rigid body, which nobody needs, and of its picture.
            NpcState.WriteLimbPose(ref writer, root with { Rotation = 0 }, root);
            NpcState.WriteLimbPose(ref writer, pose, root);
            writer.WriteByte((byte)((limb.dismembered ? 1 : 0) | (burning.Contains(limb) ? 2 : 0)));
        }
        writer.WriteUInt16((ushort)body.tailBases.Count);
        foreach (RigidBody part in body.tailBases) WritePose(ref writer, PoseOf(part.Transform));
        writer.WriteUInt16((ushort)body.tails.Length);
        foreach (Transform tail in body.tails) WritePose(ref writer, PoseOf(tail));
        WritePose(ref writer, PoseOf(body.gunTransform));
        // The skeleton of the dead goes on breathing.
        WritePose(ref writer, PoseOf(body.isAlive ? body.gunAnimTransform : body.gunTransform));
    }

    static PlayerSnapshotPose PoseOf(Transform part) =>
        new(Round(part.Position.X, StepsInUnit), Round(part.Position.Y, StepsInUnit), Round(part.Angle, StepsInTurn / 360));

    static float Round(float value, float steps) => MathF.Round(value * steps) / steps;

    void WriteWeapon(ref PacketWriter writer)
    {
        // The weapon lies in the hand.
        WritePose(ref writer, default);
        writer.WriteInt32(body.unarmed ? -1 : body.currentWeapon);
        writer.WriteInt32(body.unarmed ? 0 : body.weapon.ammo);
        writer.WriteUInt16((ushort)body.weapons.Count);
        foreach (WeaponPreset? weapon in body.weapons) writer.WriteUInt64(NetworkWireId.FromString(weapon?.name));
        // There is room for one line. A tongue is out for a moment only, and lies in the world.
        NpcState.WriteLaser(ref writer, NetworkAvatarUtilities.CreateWeaponLaserState(Layout.Tongue is { line.IsActive: true } tongue ? tongue.line : body.wepLaserLine));
    }

    /// <summary>True when it looks different than at the last look.</summary>
    bool LookAgain()
    {
        if (Time.UnscaledNow < nextVisualState) return false;
        nextVisualState = Time.UnscaledNow + VisualStateInterval;
        visuals.length = 0;
        WriteVisuals(ref visuals);
        if (visuals.data.AsSpan(0, visuals.length).SequenceEqual(lastVisuals.data.AsSpan(0, lastVisuals.length))) return false;
        (visuals, lastVisuals) = (lastVisuals, visuals);
        return true;
    }

    void WriteVisuals(ref PacketWriter writer)
    {
        writer.WriteUInt16((ushort)(Layout.Renderers.Length + Layout.Hats.Length));
        foreach (SpriteRenderer renderer in Layout.Renderers)
        {
            writer.WriteByte(Flags(renderer));
            WriteColor(ref writer, renderer.Color);
        }
        foreach (SantaHatScript hat in Layout.Hats)
        {
            writer.WriteByte(hat.IsRemoved ? (byte)0 : Flags(hat));
            WriteColor(ref writer, default);
        }
        // No particle systems.
        writer.WriteUInt16(0);
        writer.WriteUInt16((ushort)Layout.Lights.Length);
        foreach (PointLight light in Layout.Lights)
        {
            writer.WriteByte(Flags(light));
            writer.WriteSingle(light.Intensity);
            WriteColor(ref writer, light.Color);
        }
        writer.WriteUInt16((ushort)Layout.Faces.Length);
        foreach (FacialExpression face in Layout.Faces) writer.WriteByte(VisualLayout.FacialExpressionState(face));
    }

    /// <summary>Since the clients were told of its bullet holes.</summary>
    public bool HasNewHoles;

    static byte Flags(Component part) => (byte)((part.Owner.Active ? 1 : 0) | (part.Active ? 2 : 0));
}
