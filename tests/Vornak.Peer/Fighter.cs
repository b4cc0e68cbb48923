/*
 * Fights by way of scripted input and counts what happens to the local player's body. Obey sets a
 * goal for the pointer, taps keys or changes the body directly. Watch, called once a frame, puts
 * the pointer on that goal and finds losses, deaths and falls by comparing the body with its state
 * a frame earlier. Wounds, kills, landings and cracks come from hooks that the constructor
 * attaches, and Report hands out all the counts, which run on until "forget".
 */
using System.Globalization;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Input;
using Vornak.Engine.Scenes;
using Vornak.Game;
using Vornak.Net;
using Vornak.Online;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Peer;

/// <summary>Aims, shoots and kicks with the pointer and the keys that a person has, and keeps count of what is done to this player.</summary>
sealed class Fighter
{
    /// <summary>At whose chest the pointer is; 0 for nobody.</summary>
    ushort target;

    /// <summary>Or a place at which it is. The camera gives way to the pointer, so that it must be put there again and again.</summary>
    Vector2? pointedAt;

    /// <summary>
    /// Health lost in all, and the health at the last Watch from which the next loss is reckoned.
    /// </summary>
    float lost, healthBefore;
    BodyScript? bodyBefore;
    /// <summary>
    /// Also as of the last Watch, so that a death or a fall counts when it begins and not in each
    /// frame that it lasts.
    /// </summary>
    bool wasAlive, lay;

    /// <summary>By the place in the list of limbs: of this player, and of the others' bodies here.</summary>
    readonly List<int> ownWounds = [], madeWounds = [];

    int deaths, falls, kills, landings;

    /// <summary>Where explosions have left them, and how they lie.</summary>
    readonly List<string> cracks = [];

    /// <summary>
    /// Attaches to hooks that outlast a call, so a further Fighter would count everything once more
    /// in its own lists.
    /// </summary>
    public Fighter()
    {
        // Notes the crack and then passes it on; without the call to crackMade the rest of the
        // chain would not run.
        ExplosionHooks.CrackMade.Wrap(crackMade => (crack, seconds) =>
        {
            SpriteRenderer picture = crack.Get<SpriteRenderer>()!;
            cracks.Add($"{crack.Name} at {crack.Transform.Position:0.00}, turned {crack.Transform.Angle:0}, {picture.FlipX} {picture.FlipY}");
            crackMade(crack, seconds);
        });
        // Whatever isn't a limb of this player's body goes to madeWounds, so wounds of NPCs land
        // there too.
        WeaponHooks.Wound.Attach(100, end: (ref call, _, ref _) => (call.Limb.body == Body ? ownWounds : madeWounds).Add(call.Limb.index));
        // Only contacts of the own body at a speed above 3 are landings; slighter touches would
        // swell the count.
        BodyHooks.ContactBegan.Attach(100, end: (ref call, _, ref _) => landings += call.Body == Body && call.Contact.Velocity.Length() > 3 ? 1 : 0);
        CameraHooks.ScreenKill.Attach(100, end: (ref _, ran, ref _) => kills += ran ? 1 : 0);
    }

    /// <summary>
    /// Null while the player has no body, and another object once he gets a new one, so it is asked
    /// for anew each time.
    /// </summary>
    static BodyScript? Body => NetworkAvatarManager.LocalBody;

    /// <summary>
    /// Any state short of full control counts, not only lying flat.
    /// </summary>
    static bool Lies(BodyScript body) => body.controlState != RagdollState.FullControl;

    /// <summary>
    /// Without a body a command is dropped silently, even one that doesn't exist. The rest is the
    /// command's text from its verb on.
    /// </summary>
    public void Obey(string[] words, string rest)
    {
        if (Body is not { } body) return;
        switch (words[1])
        {
            case "stand":
                // Control comes first, then the place, 1.1 high if no height is given. The speed
                // is cleared so that an earlier fall or push doesn't carry the body away from
                // there.
                body.EnterFullControl();
                body.Transform.Position = new(float.Parse(words[2], CultureInfo.InvariantCulture), words.Length > 3 ? float.Parse(words[3], CultureInfo.InvariantCulture) : 1.1f);
                body.rb.Velocity = Vector2.Zero;
                break;
            // Cuts off the verb and the blank behind it, as the loadout may contain blanks itself:
            // "hold Pistol" leaves "Pistol".
            case "hold": LocalPlayerReplication.ApplyLobbyLoadout(body, rest[(words[1].Length + 1)..]); break;
            // The place is cleared because Watch prefers it to the target. "point" may leave the
            // target as it is for the same reason.
            case "aim": (target, pointedAt) = (ushort.Parse(words[2], CultureInfo.InvariantCulture), null); break;
            case "point": pointedAt = new(float.Parse(words[2], CultureInfo.InvariantCulture), float.Parse(words[3], CultureInfo.InvariantCulture)); break;
            case "forge": Forge(ushort.Parse(words[2], CultureInfo.InvariantCulture)); break;
            // The word names an entry in the player's own key table, so the tap follows whatever
            // key he has set for it.
            case "do": ScriptedInput.Tap(PlayerScript.player!.keys[words[2]]); break;
            // Only the totals go. The state of the last frame stays, so that the next Watch has
            // something to compare with and counts no false loss.
            case "forget":
                (lost, deaths, falls, kills, landings) = (0, 0, 0, 0, 0);
                cracks.Clear();
                ownWounds.Clear();
                madeWounds.Clear();
                break;
            default: throw new ArgumentException($"Nobody can \"{rest}\".");
        }
    }

    /// <summary>What only a host may say, and what makes no sense.</summary>
    static void Forge(ushort victim)
    {
        // Its numbers are finite and its limb is 0. The copies below change a value or two each,
        // so that a reaction can be put down to these.
        PlayerWound wound = new(0, Vector2.Zero, Vector2.UnitX, "", "", true, true, 20, true, true, Vector2.Zero);
        // Values that are no number, endless, negative or beyond any list, and names that no
        // weapon has. Each is encoded and sent to the victim alone, with lossless delivery in
        // place of the packet's own settings, so that none is missing from the trial.
        foreach (IGamePacket packet in (IGamePacket[])
        [
            new PlayerDamagePacket(500, true, true, victim, "Somebody", ""), new PlayerDamagePacket(PlayerDamagePacket.TriggerDeathDamage, false, false, 0, "", ""),
            new PvpDamagePacket(float.NaN, true), new PvpDamagePacket(float.PositiveInfinity, true), new PvpDamagePacket(-500, true),
            new PlayerWoundPacket(PacketType.PvpDamage, true, victim, wound with { BaseDamage = float.PositiveInfinity }),
            new PlayerWoundPacket(PacketType.PvpDamage, true, victim, wound with { HitKnockback = new(float.NaN) }),
            new PlayerWoundPacket(PacketType.PvpDamage, true, victim, wound with { LimbIndex = short.MaxValue, IsRozaShot = false }),
            new ShotVisualPacket(new(float.NaN), Vector2.UnitX, Vector2.UnitY, "Pistol", false, [], 1, [], []),
            new ShotVisualPacket(Vector2.Zero, Vector2.Zero, Vector2.UnitY, "No such weapon", true, [], 1, [], []),
            new ProjectileImpactPacket(new(float.PositiveInfinity), "", default), new ProjectileImpactPacket(Vector2.Zero, "No such weapon", default),
            new PlayerTeleportPacket(new(1000, 1000), true), new PlayerTeleportPacket(new(float.NaN), true), new HalfControlPacket(60),
            new PlayerGrabPacket(true, GrabbedPart.Limb, short.MaxValue, Vector2.Zero, Vector2.Zero), new PlayerGrabPacket(true, GrabbedPart.Body, 0, new(float.NaN), Vector2.Zero)
        ]) MultiplayerSession.TrySendSerialized(packet.Type, DeliverySettings.Lossless, PacketCodec.Encode(packet), victim);
    }

    /// <summary>Once a frame.</summary>
    public void Watch()
    {
        if (Body is not { } body) return;
        // A new body has its own health, and comparing it with the old one would invent a loss.
        // Its first frame therefore only sets the values to start from.
        if (body == bodyBefore)
        {
            // Healing isn't set off against it: 100, 80, 90, 70 makes 40 lost. Harm and healing
            // between two calls show only as their difference.
            lost += Math.Max(0, healthBefore - body.health);
            deaths += wasAlive && !body.isAlive ? 1 : 0;
            falls += !lay && Lies(body) ? 1 : 0;
        }
        (bodyBefore, healthBefore, wasAlive, lay) = (body, body.health, body.isAlive, Lies(body));
        // A fixed place goes before a target. If the target has no body here there is no goal, and
        // the pointer stays where it was.
        Vector2? goal = pointedAt ?? NetworkAvatarManager.RemoteBodyForPeer(target)?.limbs[BodyScript.Chest].Transform.Position;
        // Worked out in each frame, since the same place in the world moves across the screen with
        // the camera.
        if (goal is { } place && Camera.Main is { } view) ScriptedInput.Point(view.WorldToScreen(place));
    }

    /// <summary>
    /// Null while there is no body or no player. In HurtBy and Watches 0 stands for nobody. The
    /// lists are copied, so a report doesn't change when more is counted.
    /// </summary>
    public object? Report() => Body is not { } body || PlayerScript.player is not { } player ? null : new
    {
        IsAlive = body.isAlive,
        Lies = Lies(body),
        Drives = body.inVehicle,
        Health = body.health,
        MaxHealth = body.maxHealth,
        Lost = lost,
        Weapons = body.weapons.Select(static w => w?.name ?? "").ToArray(),
        OwnWounds = ownWounds.ToArray(),
        MadeWounds = madeWounds.ToArray(),
        HurtBy = body.Get<DamageRecord>()?.SourcePeerId ?? 0,
        Cracks = cracks.ToArray(),
        Deaths = deaths,
        Falls = falls,
        Kills = kills,
        Landings = landings,
        Watches = NetworkAvatarManager.ReplicaForBody(CameraFollow.cam?.followedBody)?.remotePeerId ?? 0,
        // All that a lobby may change for as long as it lasts.
        Self = string.Create(CultureInfo.InvariantCulture, $"""
            {body.health} {body.stamina} of {body.maxHealth}, regains {body.healthRegen}, lies below {body.dyingStateTreshold}, {body.characterScale} as large, runs {body.maxSpeed}, aims {body.aimSpeedMult},
            has {string.Join(' ', body.ammoAmount)},
            drops weapons {body.dropWeapon}, of {body.team}, {GameManager.main.swapAmount} swaps, time {Time.Scale}, red below {player.bloodBars?.constTreshold},
            {string.Join(' ', player.keys.Select(static key => $"{key.Key}={key.Value}"))}
            """)
    };
}
