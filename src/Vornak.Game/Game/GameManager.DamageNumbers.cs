namespace Vornak.Game;

public sealed partial class GameManager
{
    /// <summary>Colours of damage from 0 to 100, of the player's body and of all others.</summary>
    public ColorGradient playerDmgGradient = new((0, new(1, 0.75f, 0.65f)), (0.3f, new(1, 0.4f, 0.3f)), (1, new(0.9f, 0.1f, 0.1f)));
    public ColorGradient dmgGradient = new((0, Color.White), (0.3f, new(1, 0.9f, 0.35f)), (1, new(1, 0.45f, 0.1f)));

    public readonly List<DamageNumber> damageNumbers = [];

    /// <summary>Shows damage on a body; what follows soon is added to the same number.</summary>
    public void DamageNumber(float x, float y, float number, BodyScript body)
    {
        damageNumbers.RemoveAll(static shown => shown.IsOver);
        DamageNumber? shown = null;
        foreach (DamageNumber other in damageNumbers)
            if (other.body == body) shown = other;
        if (shown != null) shown.vel = 3;
        else
        {
            shown = Template.Named("Spawnables/DamageNumber").Show(new(x, y), 0, seconds: float.PositiveInfinity).Get<DamageNumber>()!;
            shown.body = body;
            damageNumbers.Add(shown);
        }
        shown.Show(new(x, y), number, body.isPlayer ? playerDmgGradient : dmgGradient);
    }
}
