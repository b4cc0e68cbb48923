using System.Text.Json;

namespace Vornak;

/// <summary>The figure of all species, put together from its drawings, in every clip there is.</summary>
static class AnimationScene
{
    const float Across = 2.1f, Down = 2.3f;
    const int InARow = 7;

    /// <summary>Arms for the clips of the body that have none of the same name.</summary>
    static readonly Dictionary<string, string> armsFor = new()
    {
        ["PlayerClimb"] = "UnarmedClimb",
        ["PlayerSit"] = "drive",
        ["PlayerKickUp"] = "UnarmedKick",
        ["PlayerKickNormal"] = "UnarmedKick",
        ["PlayerKickDown"] = "UnarmedKick",
        ["PlayerKickAir"] = "UnarmedKick",
    };

    /// <summary>Every clip of the body, over and over.</summary>
    public static void BuildMoves(Scene _)
    {
        // Some look right only with what a crouching body adds.
        string[] bodyClips = [.. Resources.PathsOf<AnimationClip>("animations/body").Select(Path.GetFileName).Where(static c => !c!.EndsWith("sneak") && c != "crouch")!];
        SetUpView();
        for (int i = 0; i < bodyClips.Length; i++)
        {
            string clip = bodyClips[i];
            string arms = armsFor.GetValueOrDefault(clip) ?? (Resources.Exists<AnimationClip>("arms/unarmed/" + clip) ? clip : "UnarmedIdle");
            MakeFigure(PlaceOf(i), [clip], [arms], clip == "menu-sit" ? "garand" : null);
        }
    }

    /// <summary>Every weapon at rest, fired and reloaded in turn.</summary>
    public static void BuildWeapons(Scene _)
    {
        SetUpView();
        int i = 0;
        foreach (IGrouping<string, string> weapon in Resources.PathsOf<AnimationClip>("animations/arms").GroupBy(static p => p.Split('/')[^2]))
            if (weapon.Key != "unarmed")
                MakeFigure(PlaceOf(i++), ["idle"], [.. weapon.Select(Path.GetFileName).OrderByDescending(static c => c!.EndsWith("Idle"))!], weapon.Key);
    }

    static Vector2 PlaceOf(int i) => new((i % InARow - (InARow - 1) / 2f) * Across, (1 - i / InARow) * Down);

    static void SetUpView()
    {
        Camera camera = new SceneObject("camera") { Transform = { LocalZ = -4 } }.Add<Camera>();
        (camera.Background, camera.ViewHeight) = (new(0.25f, 0.27f, 0.33f), 4);
        new SceneObject("light").Add<GlobalLight>();
    }

    static void MakeFigure(Vector2 place, string[] bodyClips, string[] armsClips, string? weapon)
    {
        SceneObject figure = new(bodyClips[0]) { Transform = { Position = place } };
        SceneObject skeleton = new("skeleton", figure.Transform), arms = new("arms", figure.Transform);
        using JsonDocument rig = JsonDocument.Parse(File.ReadAllText(Path.Combine(Resources.Folder, "animations/rig.json")));
        foreach (JsonElement limb in rig.RootElement.GetProperty("limbs").EnumerateArray())
        {
            int index = limb.GetProperty("index").GetInt32(), order = limb.GetProperty("order").GetInt32();
            SceneObject bone = new(index.ToString(), (index is >= 2 and <= 7 ? arms : skeleton).Transform);
            SpriteRenderer picture = Draw(bone, "base/" + limb.GetProperty("drawing").GetString(), order);
            if (limb.GetProperty("far").GetBoolean()) picture.Color = new(0.6f, 0.6f, 0.7f);
            if (index == 0) Draw(new("face", bone.Transform), "base/face-normal", order + 1).Transform.LocalPosition = Point(limb, "offset");
        }
        SpriteRenderer gun = Draw(new("gun", arms.Transform), "Spawnables/Weapons/" + weapon, 30);
        arms.Add<WeaponPicture>().Gun = gun;

        Shoulders follow = arms.Add<Shoulders>();
        (follow.Chest, follow.Place) = (skeleton.Transform.Find("1")!, Point(rig.RootElement.GetProperty("arms"), "clips"));
        skeleton.Add<InTurn>().Play("body", bodyClips);
        arms.Add<InTurn>().Play("arms", armsClips);
    }

    static Vector2 Point(JsonElement of, string name) => new(of.GetProperty(name)[0].GetSingle(), of.GetProperty(name)[1].GetSingle());

    static SpriteRenderer Draw(SceneObject on, string sprite, int order)
    {
        SpriteRenderer renderer = on.Add<SpriteRenderer>();
        (renderer.Sprite, renderer.Order, renderer.SortingLayer) = (Resources.Load<Sprite>(sprite), order, SortingLayer.Normal);
        return renderer;
    }

    /// <summary>Plays some clips one after the other, without end.</summary>
    sealed class InTurn : Component
    {
        Animator animator = null!;
        AnimationClip[] clips = [];
        int next;
        double changeAt;

        public void Play(string folder, string[] names)
        {
            IReadOnlyList<AnimationClip> all = Resources.LoadAll<AnimationClip>("animations/" + folder);
            clips = [.. names.Select(n => all.First(c => c.Name == n))];
            animator = Owner.Add<Animator>();
            animator.States = AnimatorStates.FromClips(all);
        }

        protected override void Frame()
        {
            if (Time.Now < changeAt) return;
            AnimationClip clip = clips[next++ % clips.Length];
            // A step cycle goes on only as fast as the body.
            animator.SetFloat("speed", clip.Speed);
            animator.Play(clip.Name, fromStart: !clip.Loops);
            changeAt = Time.Now + clip.Length + (clip.Loops ? 0 : 0.5f);
        }
    }

    /// <summary>The arms hang on the chest but don't lean with it.</summary>
    sealed class Shoulders : Component
    {
        public Transform Chest = null!;
        public Vector2 Place;

        protected override void AfterFrame() => Transform.Position = Chest.PointToWorld(Place);
    }

    /// <summary>Shows the gun as the clips ask for it.</summary>
    sealed class WeaponPicture : Component
    {
        public SpriteRenderer Gun = null!;

        void ChangeWeaponSprite(string name) => Gun.Sprite = Resources.Load<Sprite>("Spawnables/Weapons/" + name);
    }
}
