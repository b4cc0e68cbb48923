namespace Vornak.Game;

/// <summary>The player's body is dead: another one can be taken, or a new one pulled together.</summary>
public sealed partial class GameManager
{
    const float ClickReach = 1;

    /// <summary>As far from its middle a lying body can touch something.</summary>
    const float DeadlyReach = 0.5f;

    /// <summary>To each side of a body's middle.</summary>
    const float ArmReach = 0.6f;

    /// <summary>Half as thick as a body that lies on the ground is at least.</summary>
    const float SquashedReach = 0.1f;

    /// <summary>Seconds that a new body lies on the ground, and that its blood stays.</summary>
    const float ReformShock = 3, ReformBloodTime = 30;

    /// <summary>Seconds until it stands and can run.</summary>
    const float HelplessTime = 5;

    /// <summary>Who dies again within so many seconds begins farther away than so many units next time.</summary>
    const float ShortLife = 8, Neighbourhood = 4;

    /// <summary>How many are remembered.</summary>
    const int SafePlaces = 32;

    /// <summary>Seconds after a death in which a click or the key was still meant for the weapon.</summary>
    const float LateForWeapon = 0.8f;

    /// <summary>Farther below nobody looks for ground.</summary>
    const float DeepestFall = 1000;

    /// <summary>A standing body has its middle lower than that, and lies down within that to each side.</summary>
    const float HipHeight = 2, FallWidth = 1;

    /// <summary>So much higher on one side than on the other, the ground lets a lying body slide.</summary>
    const float SteepestBed = 1;

    static readonly int ground = Layers.Mask(Layers.Ground);
    static readonly int bodyLayers = Layers.Mask(Layers.Default, Layers.Entity, Layers.EntityStand);

    readonly List<Collider> near = [];
    readonly List<DoorScript> doors = [];

    /// <summary>Seconds since the player's death, also while the game runs slowly.</summary>
    float deadFor;

    /// <summary>Seconds since a new body was pulled together.</summary>
    float newFor = float.PositiveInfinity;

    /// <summary>Where that was.</summary>
    Vector2 newAt;

    /// <summary>Where the player stood on ground that neither moves nor burns, the latest last.</summary>
    readonly List<Vector2> safePlaces = [];

    void RememberSafePlace()
    {
        if (player.bodyScript is not { isAlive: true, grounded: true, standingRb: null } body) return;
        Vector2 place = body.Transform.Position;
        if (safePlaces.Count > 0 && Vector2.Distance(safePlaces[^1], place) < 1) return;
        if (!HasRoomToLie(place) || IsDeadly(place)) return;
        if (safePlaces.Count == SafePlaces) safePlaces.RemoveAt(0);
        safePlaces.Add(place);
    }

    /// <summary>That place or, if a new body would only die there, the last one where the player stood safely; without any the other one.</summary>
    public Vector2 PlaceToLive(Vector2 place, Vector2 otherwise) =>
        !IsInGround(place) && !IsDeadly(place) && HasGroundBelow(place) ? place : safePlaces.Count > 0 ? safePlaces[^1] : otherwise;

    /// <summary>A new body dies there before it can stand: it falls to the ground, and a belt carries it on.</summary>
    internal bool IsDeadly(Vector2 place)
    {
        if (Burns(place) || IsInWayOfDoor(place)) return true;
        if (!PhysicsWorld.Raycast(place, -Vector2.UnitY, DeepestFall, ground, out RayHit below)) return false;
        Vector2 way = (below.Object.Get<MovingBelt>()?.speed ?? default) * HelplessTime;
        int steps = (int)(way.Length() / DeadlyReach);
        for (int i = 0; i <= steps; i++)
            if (Burns(below.Point + (i == 0 ? default : way * i / steps))) return true;
        return false;
    }

    /// <summary>A press, a gate or a lift travels through the place, or through where a body may fall from there.</summary>
    bool IsInWayOfDoor(Vector2 place)
    {
        doors.Clear();
        Find.All(doors);
        foreach (DoorScript door in doors)
        {
            (Vector2 low, Vector2 high) = door.Way;
            if (place.X > low.X - FallWidth && place.X < high.X + FallWidth && place.Y > low.Y - DeadlyReach && place.Y < high.Y + DeadlyReach) return true;
        }
        return false;
    }

    /// <summary>A lift presses who lies under it into the floor: a new body might come out on the other side, in a cellar without a door.</summary>
    bool IsInGround(Vector2 place)
    {
        PhysicsWorld.OverlapCircle(place, SquashedReach, ground, near);
        return near.Count > 0;
    }

    /// <summary>A body that lies there for a moment dies.</summary>
    bool Burns(Vector2 place)
    {
        PhysicsWorld.OverlapCircle(place, DeadlyReach, Layers.All, near);
        return near.Exists(KillZone.IsDeadly);
    }

    /// <summary>Off an edge a new body would fall before it can stand, and down a steep slope it would slide.</summary>
    static bool HasRoomToLie(Vector2 place) =>
        PhysicsWorld.Raycast(place - new Vector2(FallWidth, 0), -Vector2.UnitY, HipHeight, ground, out RayHit left)
        && PhysicsWorld.Raycast(place + new Vector2(FallWidth, 0), -Vector2.UnitY, HipHeight, ground, out RayHit right)
        && MathF.Abs(left.Point.Y - right.Point.Y) < SteepestBed;

    /// <summary>A new body that begins with a limb in a wall is torn apart.</summary>
    static Vector2 BetweenWalls(Vector2 place)
    {
        float left = Room(-1), right = Room(1);
        float way = left + right < 2 * ArmReach ? (right - left) / 2 : Math.Clamp(0, ArmReach - left, right - ArmReach);
        return place + new Vector2(way, 0);

        float Room(int side) => PhysicsWorld.Raycast(place, new(side, 0), 2 * ArmReach, ground, out RayHit wall) ? wall.Distance : 2 * ArmReach;
    }

    static bool HasGroundBelow(Vector2 place) => PhysicsWorld.Raycast(place, -Vector2.UnitY, DeepestFall, ground, out _);

    void OfferBodies()
    {
        bool isMeant = deadFor >= LateForWeapon;
        if (isMeant && swapAmount > 0 && QVInput.GetMouseButtonDown(0)) TakeClickedBody();
        if (player.bodyScript.isAlive) return;
        // Whoever reads that a key helps presses it at once.
        bool isDue = isMeant && (swapAmount < 1 || !IsAnyBodyInView());
        player.reformText.Active = isDue;
        player.swapAdvice.Active = swapAmount > 0 && !isDue;
        if (!isDue || !QVInput.GetKeyDown(GameHooks.ReformKey.Call())) return;
        Vector2 place = player.bodyScript.mainTorso.Transform.Position;
        bool diedAgain = newFor - deadFor < ShortLife;
        // Under a press, say, or before a gun. Who fell out of the world died far from where that began.
        Vector2 deadly = HasGroundBelow(place) ? place : newAt;
        if (diedAgain) safePlaces.RemoveAll(safe => Vector2.Distance(safe, deadly) < Neighbourhood);
        place = diedAgain && safePlaces.Count > 0 ? safePlaces[^1] : PlaceToLive(place, otherwise: place);
        // Whoever never stood anywhere would only go on falling.
        if (HasGroundBelow(place)) Reform(BetweenWalls(place));
        else Restart();
    }

    void TakeClickedBody()
    {
        if (Camera.Main is not { } camera) return;
        PhysicsWorld.OverlapCircle(camera.ScreenToWorld(QVInput.mousePosition), ClickReach, Layers.All, near);
        foreach (Collider collider in near)
        {
            if (LimbToTake(collider) is not { } limb) continue;
            TakeBody(limb);
            player.tookBody = true;
            return;
        }
    }

    /// <summary>One body less is left to take, and one enemy less to fight.</summary>
    internal void TakeBody(LimbScript limb)
    {
        if (!limb.body.wasAlly && MissionManager.main is { } mission) mission.EnemyKilled();
        Switch(limb);
        swapAmount--;
    }

    bool IsAnyBodyInView()
    {
        if (Camera.Main is not { } camera) return false;
        Vector2 view = new Vector2(camera.Aspect, 1) * (2 * camera.ViewHeight);
        PhysicsWorld.OverlapBox(camera.Transform.Position, view, camera.Transform.Angle, bodyLayers, near);
        return near.Exists(static collider => LimbToTake(collider) != null);
    }

    /// <summary>The limb, or the first one of the body, that the collider belongs to, if the player may take that body.</summary>
    static LimbScript? LimbToTake(Collider collider)
    {
        LimbScript? limb = collider.Get<LimbScript>() ?? collider.Get<BodyScript>()?.limbs.FirstOrDefault();
        return limb?.body is { swappable: true, isAlive: true } body && body != player.bodyScript ? limb : null;
    }

    void Reform(Vector2 place)
    {
        BodyScript made = Template.Named("Enemies/Abomination").Create(place).GetInChildren<BodyScript>()!;
        made.WakeUp();
        Template.Named("Spawnables/BloodSplashBleed").Create(place).Remove(ReformBloodTime);
        swapAmount = Math.Max(0, swapAmount - 1);
        (newFor, newAt) = (0, place);
        StartRoutine(SwitchDelayed(made));
    }

    public IEnumerator<Wait> SwitchDelayed(BodyScript body)
    {
        canSwap = false;
        Switch(body.limbs[BodyScript.Head]);
        body.KnockDown(ReformShock);
        foreach (LimbScript limb in body.limbs) Template.Named("Spawnables/BloodSplashBleed").Create(limb.Transform).Remove(ReformBloodTime);
        canSwap = true;
        yield return Wait.Frame;
    }
}
