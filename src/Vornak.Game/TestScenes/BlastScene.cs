/*
 * Builds the whole scene in one pass from templates: tiles first, then lamps, bodies, barrels, two
 * weapons to pick up and the player's start. Tiles are given by centre and size, so the floor at
 * -1.5 with a height of 3 has its top at 0, and the other heights count from there.
 */
namespace Vornak;

/// <summary>Things to blow up, with a rocket launcher and grenades at hand: a crowd, one behind a wall, a row of barrels.</summary>
static class BlastScene
{
    public static void Build()
    {
        TestScenes.PrepareEffects();
        new SceneObject("Light").Add<GlobalLight>().Intensity = 0.7f;
        AddTile("Building/WhiteTileBackground", new(0, 4), new(60, 8));
        AddTile("Building/WhiteTile", new(0, -1.5f), new(60, 3));
        AddTile("Building/WhiteTile", new(-29, 4), new(2, 8));
        AddTile("Building/WhiteTile", new(29, 4), new(2, 8));
        // Two units high and standing on the floor, this wall parts the body at -11 from the start
        // at -2.5.
        AddTile("Building/WhiteTile", new(-9, 1), new(0.5f, 2));
        foreach (float x in (float[])[-18, 0, 12]) Template.Named("Building/Lamp").Create(new Vector2(x, 5));
        foreach (float x in (float[])[-11, 7, 8, 9.2f, 10, 11.3f]) TestScenes.AddBody(new(x, 0.95f));
        foreach (float x in (float[])[17, 19, 21]) Template.Named("Building/ExplodingBarrel").Create(new Vector2(x, 0.5f));
        AddWeapon("RocketLauncher", -1);
        AddWeapon("Grenade", 1);
        Template.Named("Base/Play").Create(new Vector2(-2.5f, 0.95f));
    }

    static void AddTile(string template, Vector2 centre, Vector2 size) => Template.Named(template).Create(centre).Get<SpriteRenderer>()!.Size = size;

    static void AddWeapon(string name, float x)
    {
        // The name must be that of a preset under Weapons, as its magazine size is read right
        // after.
        WeaponPreset weapon = Resources.Load<WeaponPreset>("Weapons/" + name)!;
        Template.Named("Spawnables/PickupWeapon").Create(new Vector2(x, 0.3f)).Get<DroppedWeapon>()!.ChangeWeapon(weapon, weapon.magSize);
    }
}
