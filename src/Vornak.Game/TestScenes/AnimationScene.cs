namespace Vornak;

/// <summary>The figure of all species, put together from its drawings, in every clip there is.</summary>
static class AnimationScene
{
    const float Across = 1.95f, Down = 2.3f;
    const int InARow = 8;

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
        (camera.Background, camera.ViewHeight) = (new(0.25f, 0.27f, 0.33f), 4.4f);
        new SceneObject("light").Add<GlobalLight>();
    }

    static void MakeFigure(Vector2 place, string[] bodyClips, string[] armsClips, string? weapon)
    {
        SceneObject made = new(bodyClips[0]) { Transform = { Position = place }, Active = false };
        MenuFigure figure = made.Add<MenuFigure>();
        (figure.species, figure.gun) = (Template.Named("Enemies/BaseEnemy"), Resources.Load<Sprite>("Spawnables/Weapons/" + weapon));
        made.Active = true;
        figure.Body.Owner.Add<InTurn>().Play(figure.Body, "body", bodyClips);
        figure.Arms.Owner.Add<WeaponPicture>().Gun = figure.Gun;
        figure.Arms.Owner.Add<InTurn>().Play(figure.Arms, "arms", armsClips);
    }

    /// <summary>Plays some clips one after the other, without end.</summary>
    sealed class InTurn : Component
    {
        Animator animator = null!;
        AnimationClip[] clips = [];
        int next;
        double changeAt;

        public void Play(Animator of, string folder, string[] names)
        {
            IReadOnlyList<AnimationClip> all = Resources.LoadAll<AnimationClip>("animations/" + folder);
            clips = [.. names.Select(n => all.First(c => c.Name == n))];
            animator = of;
            (animator.States, animator.Speed) = (AnimatorStates.FromClips(all), 1);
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

    /// <summary>Shows the gun as the clips ask for it.</summary>
    sealed class WeaponPicture : Component
    {
        public SpriteRenderer Gun = null!;

        void ChangeWeaponSprite(string name) => Gun.Sprite = Resources.Load<Sprite>("Spawnables/Weapons/" + name);
    }
}
