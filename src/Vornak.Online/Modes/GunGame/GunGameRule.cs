namespace Vornak.Online;

/// <summary>All go through the same weapons, one further with each kill. Each device arms its own player; the host tells of his kills.</summary>
public sealed class GunGameRule : LobbyPart
{
    List<string> weapons = [];

    /// <summary>Place of the own player in the row.</summary>
    int step;

    readonly ClaimedDeaths claimed = new();

    /// <summary>Has the weapon of this step, and lives.</summary>
    BodyScript? armed;

    /// <summary>Nobody takes others than his own.</summary>
    internal static void AttachHooks() =>
        WeaponHooks.MayPickUp.Wrap(static may => () => may() && !(MultiplayerSession.IsInLobby && MultiplayerSession.GunGameEnabled));

    protected internal override void LobbyBegan() => Begin();
    protected internal override void SceneBegan(Scene scene) => Begin();
    protected internal override void SceneEnds() => armed = null;

    protected internal override void LobbyEnded()
    {
        weapons = [];
        armed = null;
    }

    protected internal override void RulesChanged(SettingsPacket before)
    {
        if ((Rules.GunGame, Rules.GGSequence) != (before.GunGame, before.GGSequence)) Begin();
        if (before.GunGame && !Rules.GunGame) OwnLoadout.GiveBack();
    }

    void Begin()
    {
        weapons = Rules.GunGame ? LobbyWeaponRules.Sequence(Rules.GGSequence) : [];
        (step, armed) = (0, null);
    }

    protected internal override void PacketCame(ushort sender, IGamePacket packet)
    {
        bool isOwnKill = MultiplayerSession.IsHosting
            ? packet is PlayerKillPacket kill && kill.KillerId == MultiplayerSession.LocalPeerId && sender != kill.KillerId && claimed.Accept(sender)
            : packet is KillScreenEffectPacket;
        if (!isOwnKill || step >= weapons.Count - 1) return;
        step++;
        if (armed is { isAlive: true }) Arm(armed);
    }

    protected internal override void Frame()
    {
        if (weapons.Count == 0) return;
        BodyScript? body = NetworkAvatarManager.LocalBody;
        if (armed is not null && (body != armed || !body.isAlive)) FallBack();
        if (armed is null && body is { isAlive: true }) Arm(body);
        if (armed is { unarmed: false, weapon.ammo: 0 }) SupplyLast(armed);
    }

    /// <summary>He may pick up no other weapon: without cartridges only his own death would bring him back into the game.</summary>
    static void SupplyLast(BodyScript body)
    {
        WeaponPreset gun = body.weapon.stats;
        if (body.ammoAmount[gun.ammoType] > 0) return;
        body.ammoAmount[gun.ammoType] = gun.magSize;
        body.OnAmmoChanged.Raise();
    }

    void FallBack()
    {
        armed = null;
        step = Rules.GGOnDeath switch
        {
            GunGameDeathMode.Reset => 0,
            GunGameDeathMode.Rollback => Math.Max(0, step - 1),
            _ => step
        };
    }

    void Arm(BodyScript body)
    {
        LocalPlayerReplication.ApplyLobbyLoadout(body, $"{weapons[step]};None;None");
        armed = body;
    }
}
