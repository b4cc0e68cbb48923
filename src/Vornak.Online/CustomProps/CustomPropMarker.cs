using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Levels;

namespace Vornak.Online;

/// <summary>
/// Stands for a prop in the editor. The prop lies in the record of its part, like the values of any other, so that copying,
/// writing and comparing parts needs to know nothing of props.
/// </summary>
public sealed class CustomPropMarker : Component
{
    CustomPropInstance? instance;

    LevelPartGame Game => Get<LevelPartGame>()!;

    /// <summary>As the record says.</summary>
    public CustomPropInstance Instance => instance ??= CustomPropInstance.Read(Game.part) ?? throw new InvalidDataException("Invalid custom prop payload.");

    /// <summary>What all markers of a kind are copied from; without a definition, for those that this game doesn't know.</summary>
    internal static SceneObject CreateModel(CustomPropDefinition? definition, Transform outOfSight)
    {
        SceneObject model = Template.Named("Interface/Editor/Prop").Create(outOfSight);
        model.Name = definition?.DisplayName ?? "Unknown Custom Prop";
        model.Add<CustomPropMarker>();
        LevelPartGame game = model.Get<LevelPartGame>()!;
        game.part = new(Vector2.Zero, 0, LevelParts.Foreign) { size = new(2), team = definition == null ? "" : new CustomPropInstance(definition).Write() };
        (game.fullName, game.description, game.showSize) = (model.Name, definition?.Description ?? "", definition?.AreaColor != null);
        SpriteRenderer picture = model.Get<SpriteRenderer>()!;
        picture.Sprite = definition?.Icon ?? Resources.Load<Sprite>("world/editor/special");
        BoxCollider box = model.Get<BoxCollider>()!;
        if (definition?.AreaColor is { } color) (picture.Tiled, picture.Color, picture.Size, box.SizeOf) = (true, color.WithAlpha(0.35f), game.part.size, picture);
        else box.Cover(picture.Sprite!);
        return model;
    }

    /// <summary>A copy is a prop by itself.</summary>
    protected override void Created()
    {
        if (Game.part.team.Length == 0) return;
        Instance.Rename();
        Store();
    }

    /// <summary>The prop is another one now: that of a level, or as somebody else has changed it.</summary>
    internal void Take(LevelPart part)
    {
        (Game.part, instance) = (part, null);
        LevelPart visible = part.WithinReason();
        Transform.SetPose(visible.pos, visible.rot);
        if (Get<SpriteRenderer>() is { Tiled: true } area) area.Size = CustomPropInstance.SizeOf(visible);
        if (Instance.Definition == null) Game.description = $"This custom prop type is not installed: {Instance.TypeId}";
        if (Instance.Uid.Length == 0) Created();
    }

    /// <summary>Keeps what was changed in <see cref="Instance"/>.</summary>
    internal void Store() => Game.part.team = Instance.Write();
}
