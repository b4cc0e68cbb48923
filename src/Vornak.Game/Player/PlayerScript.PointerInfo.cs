/*
 * Labels whatever lies under the pointer. ShowPointerInfo moves the label's box to the pointer,
 * probes the physics world there and hands the first kind of component it recognises to a matching
 * describer. Bodies go through PlayerHooks.BodyMouseOver on the way to Describe, while vehicle
 * parts and dropped weapons are handled directly. The describers finish in Say or SayNothing,
 * which set the label.
 */
using Vornak.Engine.Interface;

namespace Vornak.Player;

/// <summary>Says what the pointer rests on.</summary>
public sealed partial class PlayerScript
{
    public Box mouseOverUi = null!;
    public Label mouseOverText = null!;
    public Color goodColor = new(0.35f, 1, 0.45f), normalColor = new(1, 0.85f, 0.3f), badColor = new(1, 0.3f, 0.25f), noneColor = new(0.7f, 0.7f, 0.7f);

    void ShowPointerInfo()
    {
        mouseOverUi.Transform.Position = QVInput.mousePosition;
        SceneObject? found = PhysicsWorld.OverlapBox(PointerInWorld, new(0.1f), 0, Layers.All)?.Owner;
        // The first match wins, so an object with several of these components is described only by
        // the earliest in this chain.
        if (found?.Get<BodyScript>() is { } body) DoBodyMouseOver(body);
        else if (found?.Get<LimbScript>() is { } limb) DoBodyMouseOver(limb.body);
        else if (found?.Get<VehiclePart>() is { } part) Describe(part);
        else if (found?.Get<DroppedWeapon>() is { stats: { } preset } dropped) Say($"{preset.name}, {dropped.ammoAmount} rounds", goodColor);
        else SayNothing();
    }

    void Say(string text, Color color) => (mouseOverText.Text, mouseOverText.Color) = (text, color);
    /// <summary>
    /// Only the colour is cleared; the old text stays, unseen, until Say sets both again.
    /// </summary>
    void SayNothing() => mouseOverText.Color = Color.Clear;

    public void DoBodyMouseOver(BodyScript body)
    {
        PointerInfoCall call = new() { Player = this, Body = body };
        // The lambda is static and captures nothing, so the player and the body reach it inside
        // the call struct.
        PlayerHooks.BodyMouseOver.Run(ref call, static (ref c) => c.Player.Describe(c.Body));
    }

    void Describe(BodyScript body)
    {
        if (died && GameManager.main.gameType == 0) DescribeForSwap(body);
        else if (body.Brain is not { } brain) SayNothing();
        else
        {
            (string state, Color color) = StateOf(body, brain);
            Say(body.characterName + state, color);
        }
    }

    void Describe(VehiclePart part)
    {
        VehicleBase vehicle = part.vehicle;
        if (part.health <= 0) { Say("Dislodged piece of metal", noneColor); return; }
        if (vehicle.engineDisabled) { Say("Engine hydrolocked", noneColor); return; }
        // With 30 of 120 health, left is 0.25, which gives "Damaged" and 25%. Below zero it gives
        // "Disabled", and the clamp shows 0%.
        float left = vehicle.health / vehicle.maxHealth;
        (string state, Color color) = left switch
        {
            > 0.3f => ("", goodColor),
            > 0.15f => ("Damaged ", normalColor),
            > 0 => ("Critical ", badColor),
            _ => ("Disabled ", noneColor),
        };
        Say($"{state}{vehicle.vehicleName} ({Maths.Round(100 * Maths.Clamp01(left))}%)", color);
    }

    void DescribeForSwap(BodyScript body)
    {
        if (GameManager.main.swapAmount <= 0) SayNothing();
        else if (body.swappable && body.isAlive) Say(body.enemyDescription + "<color=#00FFFF>\nCLICK TO SWAP", Color.White);
        else Say(body.enemyDescription + "<color=\"red\">\nCANNOT SWAP", Color.White);
    }

    (string, Color) StateOf(BodyScript body, AIScript brain)
    {
        // The first test that holds decides, so an enemy that is both dying and fighting is shown
        // as dying. Allies are told apart only by life and death.
        if (body.team == bodyScript.team) return body.isAlive ? ("\nAlly", goodColor) : ("\nDead Ally", noneColor);
        if (!body.isAlive) return ("\nDead Enemy", noneColor);
        if (!body.IsConsc()) return ("\nUnconscious enemy", normalColor);
        if (body.health < body.dyingStateTreshold) return ("\nDying enemy", badColor);
        if (brain.isFighting) return ("\nFighting Enemy", badColor);
        return brain.alerted ? ("\nAlert Enemy", normalColor) : ("\nInactive Enemy", normalColor);
    }
}
