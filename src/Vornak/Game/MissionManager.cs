namespace Vornak.Game;

/// <summary>The mission of a scene. Its second child holds the places that the camera visits at the end.</summary>
[StartOrder(200)]
public sealed partial class MissionManager : Component
{
    public static MissionManager? main;

    /// <summary>How far in the campaign the player is after this mission.</summary>
    public int progressToSet;

    /// <summary>Of the player.</summary>
    public int hitShots, missedShots, headShots;
    public float damageDealt, damageReceived;

    /// <summary>Enemies that have fallen.</summary>
    public int killAmount;

    protected override void Created() => main = this;

    public void EnemyKilled() => killAmount++;
}
