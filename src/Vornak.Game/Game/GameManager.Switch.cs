using Vornak.Engine.Interface;

namespace Vornak.Game;

/// <summary>The player takes over another body.</summary>
public sealed partial class GameManager
{
    /// <summary>Bodies on the player's side bear more than others of their kind.</summary>
    const float FriendHealth = 2, FriendLimbHealing = 4, FriendLimbStrength = 1.8f;

    /// <summary>Severs whatever it is written into.</summary>
    const float LethalLimbDamage = 9999;

    /// <summary>Seconds that the tip about a new body stays, and its height above it.</summary>
    const float TipTime = 4, TipHeight = 1.75f;

    /// <summary>Body swaps left in this level.</summary>
    public int swapAmount = 2;
    public bool canSwap = true;

    /// <summary>The developer's keys work.</summary>
    public bool debugMode;

    /// <summary>True until the player has the first body of the level.</summary>
    public bool firstSwap = true;
    public Template? swapTip;

    /// <summary>The limb's body becomes the player's; the old one dies.</summary>
    public void Switch(LimbScript limb)
    {
        SwitchCall call = new() { Game = this, Limb = limb };
        GameHooks.Switch.Run(ref call, static (ref c) => c.Game.TakeOver(c.Limb.body));
    }

    void TakeOver(BodyScript taken)
    {
        PlayerScript player = PlayerScript.player!;
        BodyScript left = player.bodyScript;
        bool changesSides = !firstSwap && taken.team != BodyScript.PlayersTeam;
        Embody(player, taken);
        End(left);
        HandOverWeapons(left, taken);
        ShowIn(player, taken);
        ScreenFXManager.main?.Swap();
        if (!canGoToEditor) Unlock(taken);
        if (!firstSwap)
        {
            ShowTip(taken);
            ConfuseEnemies();
            NewMusicManager.main?.intensity = 1;
        }
        firstSwap = false;
        if (changesSides) ActivateZoneScript.NoticeNewSide(taken);
    }

    /// <summary>The player goes on in a body that was made for that. What happens to the old one is up to the caller.</summary>
    public static void GoOnIn(BodyScript made)
    {
        PlayerScript player = PlayerScript.player!;
        Embody(player, made);
        player.levit.Remove();
        player.levit = made.Owner.Add<LevitatorScript>();
        ShowIn(player, made);
    }

    static void Embody(PlayerScript player, BodyScript taken)
    {
        BodyScript left = player.bodyScript;
        player.StopListening(left);
        left.isPlayer = false;
        player.bodyScript = taken;
        if (CameraFollow.cam is { } camera) (camera.target, camera.followedBody) = (taken.Transform, taken);
        bool wasFollower = taken.Brain is { followPlayer: true };
        taken.Brain?.Owner.Get<SusnessShow>()?.Remove();
        taken.Brain?.Remove();
        taken.GetInChildren<Chatter>()?.Remove();
        taken.team = BodyScript.PlayersTeam;
        taken.isPlayer = true;
        player.Listen(taken);
        HandOverPickup(left, taken);
        taken.healthRegen = taken.regenOnSwap;
        if (taken.Get<SharkEnemy>() is { } shark) shark.origHealthRegen = taken.regenOnSwap;
        if (!wasFollower) Strengthen(taken);
        if (taken.fullHealthOnSwap) taken.stamina = taken.health = taken.maxHealth;
        // What was done to the last body no longer hides the fight.
        if (player.bloodBars is { } bars) (bars.body, bars.curOpacity) = (taken, 0);
    }

    /// <summary>What is seen of the player, on the screen and on the body.</summary>
    static void ShowIn(PlayerScript player, BodyScript taken)
    {
        taken.crateDamage = true;
        player.BodyAmmoChanged();
        player.BodyWeaponChanged();
        player.levit.PullWith(taken);
        taken.isWalking = false;
        player.WatchLimbs(taken);
        player.UnDie();
        PlayerScript.AddScarfToCreature(taken);
    }

    public static void Strengthen(BodyScript body)
    {
        body.maxHealth *= FriendHealth;
        body.health *= FriendHealth;
        body.stamina *= FriendHealth;
        foreach (DismemberManager part in body.GetAllInChildren<DismemberManager>(includeInactive: true))
        {
            part.damageFall += FriendLimbHealing;
            part.damageReq *= FriendLimbStrength;
        }
    }

    static void End(BodyScript body)
    {
        body.Death();
        foreach (DismemberManager part in body.GetAllInChildren<DismemberManager>(includeInactive: true))
            part.currentDamage = LethalLimbDamage;
    }

    static void HandOverWeapons(BodyScript from, BodyScript to)
    {
        to.weapons = [.. from.weapons];
        to.ammoAmount = [.. from.ammoAmount];
        to.weaponAmmos = [.. from.weaponAmmos];
        if (from.unarmed || to.weapons.Count == 0 || to.weapons[0] == null) to.ChangeToUnarmed();
        else to.ChangeWeapon(0);
    }

    /// <summary>The signs above weapons on the ground go along with the player, and spare weapons show on the back.</summary>
    static void HandOverPickup(BodyScript from, BodyScript to)
    {
        if (to.Get<WeaponBackShow>() is { } back) back.active = true;
        if (from.Get<BodyWepPickup>() is not { } old) return;
        if (to.Get<BodyWepPickup>() is { } pickup) (pickup.pickupSprite, pickup.outlineObj) = (old.pickupSprite, old.outlineObj);
        old.Remove();
    }

    /// <summary>Nobody knows at once who the player is now.</summary>
    static void ConfuseEnemies()
    {
        foreach (AIScript brain in Find.All<AIScript>())
            if (brain.alerted && brain.body.team != BodyScript.PlayersTeam) brain.Confuse();
    }

    void ShowTip(BodyScript body)
    {
        if (swapTip == null) return;
        SceneObject tip = swapTip.Create(body.Transform.Position + new Vector2(0, TipHeight));
        tip.Get<WorldText>()!.Text = body.afterSwapTip;
        tip.Remove(TipTime);
    }
}
