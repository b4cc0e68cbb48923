namespace Vornak.Player;

/// <summary>The scarf by which the player's body is known.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Where it is tied, on the chest.</summary>
    static readonly Vector2 scarfKnot = new(-0.067f, 0.052f);

    public static void AddScarfToCreature(BodyScript body)
    {
        SceneObject scarf = Template.Named("Scarf").Create(body.limbs[BodyScript.Chest].Transform);
        scarf.Transform.LocalPosition = scarfKnot;
        scarf.Get<ScarfPhysics>()!.refbody = body;
        LineRenderer line = scarf.Get<LineRenderer>()!;
        line.StartColor = StoredColor("scSt");
        line.EndColor = StoredColor("scEn");
    }

    /// <summary>A colour that the player has chosen, from its hue, saturation and value.</summary>
    internal static Color StoredColor(string setting) =>
        Color.FromHsv(Settings.GetFloat(setting + "Hue"), Settings.GetFloat(setting + "Sat"), Settings.GetFloat(setting + "Val"));
}
