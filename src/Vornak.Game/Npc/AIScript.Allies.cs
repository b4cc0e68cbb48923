namespace Vornak.Npc;

/// <summary>Those who fight for the player.</summary>
public sealed partial class AIScript
{
    const float AllyHealing = 3;
    const int AllyAmmunition = 9999;

    void JoinPlayer()
    {
        body.team = BodyScript.PlayersTeam;
        for (int i = 0; i < body.ammoAmount.Count; i++) body.ammoAmount[i] = AllyAmmunition;
        body.healthRegen = AllyHealing;
        GameManager.Strengthen(body);
    }
}
