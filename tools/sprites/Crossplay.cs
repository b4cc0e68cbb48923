/*
 * Builds a JSON manifest of the limb sprites of the enemy templates that have a body. Write brings
 * a template into its resting pose, picks the renderers and hands them to Describe, which turns
 * one renderer into one flat record. The property names of the anonymous objects become the JSON
 * keys, so renaming one changes the file's format.
 */
using System.Text.Json;
using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Tools.Sprites;

/// <summary>Lists the pictures that make up each species, for the plaza, where nobody of the others has a body.</summary>
static class Crossplay
{
    public static void Write()
    {
        List<object> characters = [];
        // What has a blank in its name is a variant of another one.
        foreach (Template template in Resources.LoadAll<Template>("Enemies").Where(static t => !t.Name.Contains(' ')))
        {
            if (template.GetInChildren<BodyScript>() is not { } body) continue;
            // Moves the limbs of the template's own model, so it has to run before positions are
            // read; otherwise the rest values would describe the unposed limbs.
            Figures.StandStill(template.Model, body);
            Transform middle = body.mainTorso.Transform;
            // Inactive renderers are listed too, and restEnabled tells them apart; those without a
            // sprite or outside the "Limbs#" path are dropped.
            characters.Add(new
            {
                key = template.Name,
                height = 1.8f,
                parts = body.Owner.GetAllInChildren<SpriteRenderer>(includeInactive: true)
                    .Select(renderer => (Renderer: renderer, Path: QVCrossplay.PartPath(body.Transform, renderer.Transform)))
                    .Where(static part => part.Renderer.Sprite != null && part.Path.StartsWith("Limbs#", StringComparison.Ordinal))
                    .Select(part => Describe(template.Name, part.Path, part.Renderer, middle.Position)).ToArray()
            });
        }
        string file = Path.Combine(Resources.Folder, "texts/QVCrossplay/Vornak/manifest.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, JsonSerializer.Serialize(new { version = 1, game = QVCrossplay.GameVornak, characters }, new JsonSerializerOptions { WriteIndented = true }) + "\n");
    }

    /// <summary>
    /// The hash covers species and path, so the same limb differs between two species. Only the
    /// position is taken relative to the middle; angle and scale go in as the transform gives them.
    /// </summary>
    static object Describe(string character, string path, SpriteRenderer renderer, Vector2 middle)
    {
        (Transform place, Sprite sprite, Color color) = (renderer.Transform, renderer.Sprite!, renderer.Color);
        return new
        {
            hash = QVCrossplay.StableHash($"{character}:{path}"),
            path,
            sprite = sprite.Name,
            pivotX = sprite.Pivot.X,
            pivotY = sprite.Pivot.Y,
            ppu = sprite.PixelsPerUnit,
            sorting = renderer.Order,
            r = color.R,
            g = color.G,
            b = color.B,
            a = color.A,
            restX = place.Position.X - middle.X,
            restY = place.Position.Y - middle.Y,
            restRot = place.Angle,
            restScaleX = place.WorldScale.X,
            restScaleY = place.WorldScale.Y,
            restEnabled = renderer.Active
        };
    }
}
