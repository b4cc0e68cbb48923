using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Graphics;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Npc;

namespace Vornak.Tests.Body;

/// <summary>A scene without a window: managers, a camera that follows the first body, and whatever a test puts there.</summary>
sealed class BodyWorld
{
    public const float FrameLength = 1f / 60;

    public BodyWorld(int seed = 1)
    {
        Chance.Seed(seed);
        SceneList.Open("test", static _ =>
        {
            TestScenes.AddManagers();
            new SceneObject("Camera").Add<Camera>().ViewHeight = 2000;
        });
    }

    /// <summary>Solid ground: a box, its top at <paramref name="top"/>, turned about the middle of its top.</summary>
    public SceneObject Ground(float x = 0, float top = 0, float width = 400, float height = 4, float angle = 0, string tag = "")
    {
        SceneObject ground = new("Ground") { Layer = Layers.Ground, Tag = tag };
        ground.Transform.SetPose(new Vector2(x, top) + Angles.Turn(new(0, -height / 2), angle), angle);
        BoxCollider box = ground.Add<BoxCollider>();
        box.Size = new(width, height);
        box.Friction = 0.6f;
        return ground;
    }

    /// <summary>A body with its feet at that height, unarmed and without a will.</summary>
    public BodyScript Body(float x = 0, float feet = 0, string team = "badguys")
    {
        SceneObject made = Template.Named("Enemies/BaseEnemy").Create(new Vector2(x, feet + 0.92f));
        BodyScript body = made.GetInChildren<BodyScript>()!;
        body.team = team;
        made.Get<AIScript>()!.Active = false;
        body.WakeUp();
        body.ChangeToUnarmed();
        return body;
    }

    /// <summary>A body that has found its feet.</summary>
    public BodyScript StandingBody(float x = 0, float feet = 0, string team = "badguys")
    {
        BodyScript body = Body(x, feet, team);
        Run(0.5f);
        return body;
    }

    public void Frame() => Loop.RunFrame(FrameLength);

    public void Run(float seconds, Action? everyFrame = null)
    {
        for (int i = (int)MathF.Round(seconds / FrameLength); i > 0; i--)
        {
            Frame();
            everyFrame?.Invoke();
        }
    }

    /// <summary>Seconds until it happens, at most <paramref name="patience"/>.</summary>
    public float Until(Func<bool> happens, float patience)
    {
        float passed = 0;
        for (; passed < patience && !happens(); passed += FrameLength) Frame();
        return passed;
    }
}
