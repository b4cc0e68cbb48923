/*
 * Dresses a body in a scarf of two pieces, both children of its chest: a line with ScarfPhysics
 * that runs from one colour to the other, and a flat picture over the torso in the start colour.
 */
namespace Vornak.Player;

/// <summary>The scarf by which the player's body is known.</summary>
public sealed partial class PlayerScript
{
    /// <summary>Where it is tied, on the chest.</summary>
    static readonly Vector2 scarfKnot = new(-0.067f, 0.052f);

    public static void AddScarfToCreature(BodyScript body) => AddScarfToCreature(body, StoredColor("scSt"), StoredColor("scEn"));

    public static void AddScarfToCreature(BodyScript body, Color start, Color end)
    {
        SceneObject scarf = Template.Named("Scarf").Create(body.limbs[BodyScript.Chest].Transform);
        // The position is local, so the knot keeps its place on the chest wherever the body stands
        // and however it is turned.
        scarf.Transform.LocalPosition = scarfKnot;
        scarf.Get<ScarfPhysics>()!.refbody = body;
        LineRenderer line = scarf.Get<LineRenderer>()!;
        (line.StartColor, line.EndColor) = (start, end);
        AddScarfHolder(body, start);
    }

    static void AddScarfHolder(BodyScript body, Color color)
    {
        LimbScript chest = body.limbs[BodyScript.Chest];
        SceneObject holder = EngineCalls.NewObject.Call("ScarfHold", typeof(SpriteRenderer));
        // With keepWorld false, the holder is placed relative to the chest and not to the world.
        holder.Transform.SetParent(chest.Transform, keepWorld: false);
        SpriteRenderer picture = holder.Get<SpriteRenderer>()!, torso = chest.Get<SpriteRenderer>()!;
        picture.Sprite = Resources.Load<Sprite>("scarfImage");
        // The picture shares the limbs' material, and below it takes the torso's layer one order
        // higher, so that it is drawn over the torso.
        picture.Material = body.limbMat;
        picture.Color = color;
        (picture.SortingLayer, picture.Order) = (torso.SortingLayer, torso.Order + 1);
    }

    /// <summary>A colour that the player has chosen, from its hue, saturation and value.</summary>
    internal static Color StoredColor(string setting) =>
        Color.FromHsv(Settings.GetFloat(setting + "Hue"), Settings.GetFloat(setting + "Sat"), Settings.GetFloat(setting + "Val"));
}
