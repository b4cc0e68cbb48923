/*
 * Runs one of four actions when Activate hears its own number; activId in the level record picks
 * it, and another value does nothing. Killing and stunning call EnableAllAis, then their hook,
 * then go through the objects tagged Body. Ending the mission touches no bodies.
 */
namespace Vornak.World;

/// <summary>Decides about a whole team, or ends the mission.</summary>
public sealed class SpecialTrigger : Component, IFromLevel
{
    const int KillTeam = 1, StunTeam = 2, Finish = 3, FinishWithoutEnemies = 4;

    public int id, action;

    /// <summary>Seconds of a stun.</summary>
    public float number;

    /// <summary>The team; empty stuns everybody.</summary>
    public string text = "";

    public void TakeFrom(LevelPart part) => (id, action, number, text) = (part.id, part.activId, part.force.X, part.team);

    public void Activate(int idd)
    {
        if (idd != id) return;
        switch (action)
        {
            case KillTeam: Kill(); break;
            case StunTeam: Stun(); break;
            case Finish: EndMission(mayLeaveEnemies: true); break;
            case FinishWithoutEnemies: EndMission(mayLeaveEnemies: false); break;
        }
    }

    static void EndMission(bool mayLeaveEnemies)
    {
        if (GameManager.main.debugMode || MissionManager.main is not { } mission) return;
        // With 2 kills of 3 enemies, FinishWithoutEnemies does nothing here, while Finish still
        // ends the mission.
        if (mayLeaveEnemies || mission.killAmount >= mission.totalEnemyCount) mission.FinishMission();
    }

    void Kill()
    {
        GameManager.main.EnableAllAis();
        TriggerHooks.TeamDies.Call(text);
        // Unlike in Stun, an empty text does not mean everybody: it matches only bodies whose team
        // is empty too.
        foreach (BodyScript body in Bodies())
            if (body.team == text) body.Death();
    }

    void Stun()
    {
        GameManager.main.EnableAllAis();
        TriggerHooks.TeamIsStunned.Call(text, number);
        foreach (BodyScript body in Bodies())
            if (body.CanMove() && (text.Length == 0 || body.team == text)) body.KnockDown(number);
    }

    static IEnumerable<BodyScript> Bodies()
    {
        List<SceneObject> tagged = [];
        Find.AllWithTag("Body", tagged);
        // OfType drops the null that comes from a tagged object without a BodyScript.
        return tagged.Select(static o => o.Get<BodyScript>()).OfType<BodyScript>();
    }
}
