/*
 * Checks the enemy templates against what a body needs to work. One test puts a species through
 * standing, being knocked down and getting up; the other removes a part from a template's copy
 * before the world runs and expects the body to be dropped without harm to its neighbour.
 */
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Tests.Body;

public class SpeciesTests
{
    /// <summary>A template with a wrong joint, size or order of limbs stands crooked, explodes or never gets up again.</summary>
    [Theory]
    [InlineData("Abomination")]
    [InlineData("AlbinoEnemy")]
    [InlineData("AnglerEnemy")]
    [InlineData("AvyEnemy")]
    [InlineData("BaseEnemy")]
    [InlineData("CarverEnemy")]
    [InlineData("CrystalEnemy")]
    [InlineData("IckeEnemy")]
    [InlineData("RobotEnemy")]
    [InlineData("RozaEnemy")]
    [InlineData("SharkEnemy")]
    [InlineData("VelvetEnemy")]
    public void Every_species_stands_armed_falls_and_gets_up(string name)
    {
        BodyWorld world = new();
        world.Ground();
        BodyScript body = Template.Named("Enemies/" + name).Create(new Vector2(0, 0.92f)).GetInChildren<BodyScript>()!;
        world.Run(1);

        // Limbs are addressed by their index elsewhere, so the order matters as much as the names.
        Assert.Equal(
            ["Head", "Chest", "UpperArm", "Forearm", "UpperArmB", "ForearmB", "Hand", "HandB", "Pelvis", "Thigh", "Shin", "Foot", "ThighB", "ShinB", "FootB"],
            body.limbs.Select(limb => limb.Owner.Name));
        Assert.True(body is { grounded: true, unarmed: false, controlState: RagdollState.FullControl });
        Assert.Equal(body.desiredStartWep, body.weapon.stats);
        Assert.Equal(body.weapon.stats.magSize, body.weapon.ammo);

        body.shockTime = 0.5f;
        body.EnterHalfControl();
        // Shorter than the shock of 0.5, so the body has to be still down here; the four seconds
        // after that are for getting up.
        world.Run(0.3f);
        Assert.Equal(RagdollState.HalfControl, body.controlState);
        world.Run(4);
        Assert.Equal(RagdollState.FullControl, body.controlState);
        Assert.InRange(body.headTransform.Position.Y, 1.3f, 1.8f);
    }

    [Theory]
    [InlineData("Limbs/Shin")]
    [InlineData("Limbs/Chest")]
    [InlineData("Skeleton")]
    public void A_body_without_one_of_its_parts_is_left_out_with_one_message(string part)
    {
        BodyWorld world = new();
        world.Ground();
        BodyScript sound = world.StandingBody(5);
        BodyScript broken = Template.Named("Enemies/BaseEnemy").Create(new Vector2(0, 0.92f)).GetInChildren<BodyScript>()!;
        // Has to happen before the first run, so that the body starts out without the part.
        broken.Transform.Find(part)!.Owner.RemoveNow();
        using Complaints messages = new(LogKind.Information);
        world.Run(1);
        // The variable still holds its reference, so being equal to null comes from the type's own
        // comparison and means that the body was removed.
        Assert.True(broken == null && sound.grounded);
        // Single fails on no message as well as on two, and the one message has to name the
        // template.
        Assert.Contains("BaseEnemy", Assert.Single(messages));
    }
}
