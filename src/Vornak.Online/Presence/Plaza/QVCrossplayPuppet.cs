using Vornak.Engine.Graphics;

namespace Vornak.Online;

/// <summary>How a part of a body hangs just now.</summary>
readonly record struct QVXCPartState(uint Hash, Vector2 Offset, float Rotation, Vector2 Scale, bool FlipX, bool FlipY, bool IsSeen, int Order);

/// <summary>Another player of the plaza: pictures on one object, which glides to where he was last.</summary>
sealed class QVCrossplayPuppet
{
    const double LongestSilence = 12;

    /// <summary>Share of the way, each second, as in e^-18.</summary>
    const float Haste = 18;

    sealed class Part(SpriteRenderer renderer)
    {
        public readonly SpriteRenderer Renderer = renderer;

        /// <summary>The last pose that named it.</summary>
        public int Pose;
    }

    readonly SceneObject root;
    readonly Dictionary<uint, Part> parts = [];
    Vector2 targetPosition, targetScale;
    float targetRotation;
    double lastPacketTime;
    int poses;

    public QVXCCharacter Character { get; }

    /// <param name="template">A part of this player's body, for the light that falls on it.</param>
    public QVCrossplayPuppet(QVXCCharacter character, SpriteRenderer? template)
    {
        Character = character;
        root = new($"QVXCPuppet_{character.key}");
        foreach (QVXCPart part in character.parts)
        {
            SceneObject made = new($"p_{part.hash:X8}");
            made.Transform.SetParent(root.Transform, keepWorld: false);
            made.Transform.SetLocalPose(new(part.restX, part.restY), part.restRot);
            made.Transform.LocalScale = new(part.restScaleX, part.restScaleY);
            SpriteRenderer renderer = made.Add<SpriteRenderer>();
            (renderer.Sprite, renderer.Color, renderer.Order) = (character.SpriteFor(part), new(part.r, part.g, part.b, part.a), part.sorting);
            if (template != null) (made.Layer, renderer.Material, renderer.SortingLayer) = (template.Owner.Layer, template.Material, template.SortingLayer);
            parts[part.hash] = new(renderer);
        }
    }

    public bool IsTimedOut => Time.UnscaledNow - lastPacketTime > LongestSilence;

    /// <summary>Above it stands his name.</summary>
    public Vector2 Top
    {
        get
        {
            Bounds? all = null;
            foreach (Part part in parts.Values)
            {
                if (!part.Renderer.Active) continue;
                Bounds own = part.Renderer.Bounds;
                all = all is { } others ? new(Vector2.Min(others.Min, own.Min), Vector2.Max(others.Max, own.Max)) : own;
            }
            return all is { } body ? new(body.Centre.X, body.Max.Y) : root.Transform.Position;
        }
    }

    /// <param name="states">Parts that none of them names are hidden. Without any, all stay as they are.</param>
    /// <param name="partScale">What their scales contain of the whole body's.</param>
    public void Apply(Vector2 position, float rotation, Vector2 scale, List<QVXCPartState> states, Vector2 partScale)
    {
        (targetPosition, targetRotation, targetScale, lastPacketTime) = (position, rotation, scale, Time.UnscaledNow);
        if (poses++ == 0) Approach(1);
        if (states.Count == 0) return;
        foreach (QVXCPartState state in states)
        {
            if (!parts.TryGetValue(state.Hash, out Part? part)) continue;
            part.Pose = poses;
            SpriteRenderer renderer = part.Renderer;
            renderer.Transform.SetLocalPose(state.Offset, state.Rotation);
            renderer.Transform.LocalScale = state.Scale / partScale;
            (renderer.FlipX, renderer.FlipY, renderer.Order, renderer.Active) = (state.FlipX, state.FlipY, state.Order, state.IsSeen);
        }
        foreach (Part part in parts.Values)
            if (part.Pose != poses) part.Renderer.Active = false;
    }

    /// <summary>Each frame.</summary>
    public void Tick() => Approach(1 - MathF.Exp(-Haste * Time.UnscaledDelta));

    void Approach(float share)
    {
        Transform place = root.Transform;
        place.SetLocalPose(Vector2.Lerp(place.LocalPosition, targetPosition, share), place.LocalAngle + Angles.Between(place.LocalAngle, targetRotation) * share);
        place.LocalScale = Vector2.Lerp(place.LocalScale, targetScale, share);
    }

    public void Destroy() => root.Remove();
}
