/*
 * Gives developers shortcuts on the number pad, held in a table that pairs each key with an action
 * on the player. Debug turns the shared debug flag on, shows the label to match, runs the actions
 * whose keys went down, and refills the body last if god mode is on. Nothing here clears the flag
 * again.
 */
namespace Vornak.Player;

/// <summary>What developers may do while they try out a level. Space held and End pressed switches it on.</summary>
public sealed partial class PlayerScript
{
    const int Plenty = 9999999;

    /// <summary>In the order in which they act when several keys go down at once.</summary>
    static readonly (Key Key, Action<PlayerScript> Act)[] developerActions =
    [
        (Key.Keypad1, static p => p.Resize(0.5f, 1 / 3f)),
        (Key.Keypad2, static p => p.Resize(2, 3)),
        (Key.Keypad3, static p => p.godMode = !p.godMode),
        (Key.Keypad4, static p => p.Teleport()),
        (Key.Keypad5, static p => p.FillAmmunition()),
        (Key.Keypad6, static p => p.BreakLimbs(LimbScript.Arm)),
        (Key.KeypadMultiply, static _ => SceneLoader.Ensure().ShowRoza()),
        (Key.Keypad7, static p => p.BreakLimbs(LimbScript.Leg)),
        (Key.Keypad8, static _ => GameManager.main.swapAmount = Plenty),
        (Key.Keypad9, static _ => { foreach (AIScript brain in Find.All<AIScript>()) brain.Active = false; }),
        (Key.Keypad0, static p => p.BecomeRobot()),
    ];

    /// <summary>Shown while the developer's keys work.</summary>
    public SceneObject debugText = null!;
    /// <summary>Nothing harms the player's body.</summary>
    public bool godMode;

    void Debug()
    {
        GameManager game = GameManager.main;
        // The hook is asked only when the chord is pressed; once the flag is set, a later refusal
        // does not end the mode.
        if (QVInput.GetKey(Key.Space) && QVInput.GetKeyDown(Key.End) && PlayerHooks.MayDebug.Call()) game.debugMode = true;
        debugText.Active = game.debugMode;
        if (!game.debugMode) return;
        foreach ((Key key, Action<PlayerScript> act) in developerActions)
            if (QVInput.GetKeyDown(key)) act(this);
        if (!godMode) return;
        // Coming after the keys, this already uses the maximum that Resize may have changed in the
        // same call.
        bodyScript.health = bodyScript.stamina = bodyScript.maxHealth;
        bodyScript.temporarySlowdown = 0;
    }

    /// <summary>
    /// Health keeps its share of the maximum: by a third, 90 of 120 becomes 30 of 40. Tripling
    /// afterwards restores the numbers.
    /// </summary>
    void Resize(float size, float strength)
    {
        BodyScript body = bodyScript;
        body.UpdateScale(size, false);
        body.health *= strength;
        body.maxHealth *= strength;
        body.stamina *= strength;
    }

    void Teleport()
    {
        bodyScript.rb.Position = PointerInWorld;
        // Otherwise the speed of a fall would carry on at the new place.
        bodyScript.rb.Velocity = Vector2.Zero;
    }

    void FillAmmunition()
    {
        for (int i = 0; i < bodyScript.ammoAmount.Count; i++) bodyScript.ammoAmount[i] = Plenty;
        // The amounts were written straight into the list, so the handler for ammunition changes
        // is called by hand.
        BodyAmmoChanged();
    }

    void BreakLimbs(int type)
    {
        // Each DismemberManager needs a LimbScript beside it, or this throws.
        foreach (DismemberManager place in bodyScript.GetAllInChildren<DismemberManager>())
            if (place.Get<LimbScript>()!.limbType == type) place.currentDamage = 1e11f;
    }

    void BecomeRobot()
    {
        BodyScript robot = Template.Named("Enemies/RobotEnemy").Create(bodyScript.Transform.Position).GetInChildren<BodyScript>()!;
        robot.WakeUp();
        GameManager.main.Switch(robot.limbs[BodyScript.Head]);
    }
}
