/*
 * Lays a grid of quarter-unit cells over a level and explores it with a simulated body, which
 * gives a graph of places and timed ways between them. The constructor does all the work: it fills
 * the cells, counts the solid ones, drops the body at the spawn and leaves each found place in
 * turn. Leave starts walks, strokes and flights, Fly follows a flight, and Go records where it
 * leads. The cells must be complete before they are counted, and counted before the first flight.
 * Afterwards Touches, TimeTo and Traps only read what was gathered.
 */
namespace Vornak.Tools.Levels;

/// <summary>Finds every place that a body gets to, by trying out runs, jumps, ledges, wall jumps and strokes from each place it has found.</summary>
sealed class Walker
{
    // The measured body: speeds in units a second, sizes in units.
    const float Run = 7.2f, Drive = 27.8f, JumpUp = 10.95f, WallUp = 9.1f, WallBack = 7.2f, Swim = 4.8f, Leap = 12, Gravity = 25, Mass = 9;
    /// <summary>
    /// Half is one cell, so a body centred on a column line covers exactly two columns. With the
    /// feet on a row line, Tall takes 8 rows and Crouched 6.
    /// </summary>
    const float Half = 0.25f, Tall = 1.8f, Crouched = 1.4f, Hand = 0.9f, Reach = 1.58f;
    const float Cell = 0.25f, Step = 0.02f, E = 0.01f;

    // Which way to steer at first, until when, and then.
    static readonly (int First, float Until, int Then)[] Steering =
        [(0, 9, 0), (1, 9, 1), (-1, 9, -1), (1, 0.3f, -1), (-1, 0.3f, 1), (1, 0.3f, 0), (-1, 0.3f, 0), (1, 0.5f, -1), (-1, 0.5f, 1), (0, 0.3f, 1), (0, 0.3f, -1), (1, 0.15f, 0), (-1, 0.15f, 0)];

    /// <summary>
    /// Flags add up in a cell. Top marks the cell above a plank, where the feet are, not the plank
    /// itself.
    /// </summary>
    [Flags] enum Is : byte { Solid = 1, Plank = 2, Top = 4, Water = 8, Death = 16, Smooth = 32, Ride = 64 }
    enum By { Foot, Ledge, Wall, Water }
    /// <summary>
    /// X and Y count cells from the world's origin, not from left and bottom. Side is 1 or -1
    /// towards the ledge or wall, otherwise 0; it is part of the key because the jump off a wall
    /// depends on it.
    /// </summary>
    record struct Place(By By, int X, int Y, int Side);

    readonly int left, bottom, width, height;
    readonly Is[,] cells;
    /// <summary>
    /// solids[x, y] counts the solid cells left of x and below y. seen holds the number of the
    /// place plus one, so that 0 means nobody came by.
    /// </summary>
    readonly int[,] solids, seen;
    readonly List<LevelPart> lifts, teleports;
    readonly Dictionary<Place, int> numbers = [];
    readonly List<Place> places = [];
    /// <summary>
    /// Has one list for each entry of places, under the same number.
    /// </summary>
    readonly List<List<(int To, float Time)>> ways = [];

    /// <summary>open: the ids that the player can send; doors with such an id count as open.</summary>
    public Walker(Level level, HashSet<int> open)
    {
        var boxes = level.parts.Where(p => p.Kind.Is is "solid" or "point" or "water").Select(p => p.Box).ToList();
        (left, bottom) = (Column(boxes.Min(b => b.Left)) - 8, Column(boxes.Min(b => b.Bottom)) - 8);
        (width, height) = (Column(boxes.Max(b => b.Right)) + 8 - left, Column(boxes.Max(b => b.Top)) + 24 - bottom);
        (cells, solids, seen) = (new Is[width, height], new int[width + 1, height + 1], new int[width, height]);
        // The order of the cases matters: a door that can be opened must go to Lift before the
        // next case would make it solid.
        foreach (var part in level.Of("solid", "water", "platform", "door", "zone"))
            if (part.path == "Building/Platform") Plank(part.Box);
            else if (part.Kind.Is == "door" && (part.path == "Building/KeyDoor" || open.Contains(part.id))) Lift(part);
            else if (part.Kind.Is is "solid" or "door") Fill(part, part.path == "Building/NoGrabTile" ? Is.Solid | Is.Smooth : Is.Solid);
            else if (part.Kind.Is == "water") Fill(part, Is.Water);
            else if (part.path == "Building/Triggers/DeathZone") Fill(part, Is.Death);
        foreach (var outline in Ground.Outlines(level))
            Fill(new(outline.Min(p => p.X), outline.Min(p => p.Y), outline.Max(p => p.X), outline.Max(p => p.Y)), Is.Solid, (x, y) => Ground.Holds(outline, x, y));
        foreach (var prop in level.Of("prop").Where(p => p.Box.Height > 0.4f)) Plank(prop.Box with { Top = MathF.Round(prop.Box.Top * 4) / 4 });
        // Each entry adds its two neighbours and takes away the corner counted twice. Cells made
        // solid after this would go unnoticed by Free.
        for (var x = 0; x < width; x++)
            for (var y = 0; y < height; y++)
                solids[x + 1, y + 1] = solids[x, y + 1] + solids[x + 1, y] - solids[x, y] + (cells[x, y].HasFlag(Is.Solid) ? 1 : 0);
        lifts = [.. level.At("Building/Triggers/PushZone")];
        teleports = [.. level.At("Building/Triggers/TeleportZone").Where(t => open.Contains(t.id))];
        var spawn = level.At("Building/PlayerSpawn").Last().pos;
        // Place 0 is the start. It only stands for the spawn and is not left like the others; the
        // fall in the next line gives its ways.
        Number(new(By.Foot, Column(spawn.X), Column(spawn.Y), 0));
        Fly(0, spawn.X, spawn.Y - 1.4f, 0, 0, Steering[0]);
        // The list grows while it is walked, so the loop ends when no new place turns up.
        for (var i = 1; i < places.Count; i++) Leave(i);
    }

    static int Column(float x) => (int)MathF.Round(x / Cell);
    Is At(float x, float y) => (int)MathF.Floor(x / Cell) - left is var i && (int)MathF.Floor(y / Cell) - bottom is var j && i >= 0 && j >= 0 && i < width && j < height ? cells[i, j] : 0;

    /// <summary>
    /// Turns the middle of each cell back into the part's own axes and compares it with half the
    /// size. The square searched for a turned part has width plus height as its side, which holds
    /// it at any angle.
    /// </summary>
    void Fill(LevelPart part, Is what)
    {
        var (s, c) = MathF.SinCos(-part.rot * MathF.PI / 180);
        var reach = part.IsTurned ? (part.size.X + part.size.Y) / 2 : 0;
        Fill(part.IsTurned ? Box.Around(part.pos, 2 * reach, 2 * reach) : part.Box, what, (x, y) => !part.IsTurned
            || MathF.Abs((x - part.pos.X) * c - (y - part.pos.Y) * s) < part.size.X / 2 && MathF.Abs((x - part.pos.X) * s + (y - part.pos.Y) * c) < part.size.Y / 2);
    }

    /// <summary>
    /// Rounded edges take the cells whose middles lie inside: from 0.3 to 1.0 gives columns 1 to 3.
    /// A box thinner than a cell may fill none.
    /// </summary>
    void Fill(Box box, Is what, Func<float, float, bool> holds)
    {
        for (var i = Math.Max(0, Column(box.Left) - left); i < Math.Min(width, Column(box.Right) - left); i++)
            for (var j = Math.Max(0, Column(box.Bottom) - bottom); j < Math.Min(height, Column(box.Top) - bottom); j++)
                if (holds((i + left + 0.5f) * Cell, (j + bottom + 0.5f) * Cell)) cells[i, j] |= what;
    }

    /// <summary>Something to stand on that lets a body through from below.</summary>
    void Plank(Box box, Is top = Is.Top)
    {
        Fill(box, Is.Plank, (_, _) => true);
        Fill(box with { Bottom = box.Top, Top = box.Top + Cell }, top, (_, _) => true);
    }

    /// <summary>An open door is out of the way; a lying one carries whoever stands on it.</summary>
    void Lift(LevelPart door)
    {
        // Narrow or upright doors leave no cells at all, so the way through them is free.
        if (door.Box is var b && b.Width < 1.4f || b.Width < b.Height) return;
        // Here force is the place to which the door moves. A plank is laid at every half unit of
        // that way, as if the door were at all of them at once.
        var (dx, dy) = (door.force.X - door.pos.X, door.force.Y - door.pos.Y);
        for (float way = 0, far = MathF.Max(MathF.Abs(dx), MathF.Abs(dy)); way <= far; way += 0.5f)
            Plank(new(b.Left + dx * way / far, b.Bottom + dy * way / far, b.Right + dx * way / far, b.Top + dy * way / far), Is.Top | Is.Ride);
    }

    /// <summary>
    /// Counts the solid cells under the body with four look-ups. E draws the edges in, so touching
    /// a wall is no hit: at x = 1 the body takes columns 3 and 4, not 5. Planks do not count, and a
    /// body outside the grid is never free.
    /// </summary>
    bool Free(float x, float y, float tall)
    {
        int i1 = (int)MathF.Floor((x - Half + E) / Cell) - left, i2 = (int)MathF.Floor((x + Half - E) / Cell) - left + 1;
        int j1 = (int)MathF.Floor((y + E) / Cell) - bottom, j2 = (int)MathF.Floor((y + tall - E) / Cell) - bottom + 1;
        return i1 >= 0 && j1 >= 0 && i2 <= width && j2 <= height && solids[i2, j2] - solids[i1, j2] - solids[i2, j1] + solids[i1, j1] == 0;
    }

    /// <summary>
    /// One foot on something is enough. Solid ground holds only where the cell above it is not
    /// solid.
    /// </summary>
    bool Holds(float x, int row) => new[] { x - Half + E, x + Half - E }.Any(foot =>
        At(foot, row * Cell + E).HasFlag(Is.Top) || At(foot, row * Cell - E).HasFlag(Is.Solid) && !At(foot, row * Cell + E).HasFlag(Is.Solid));

    int Number(Place place)
    {
        if (numbers.TryGetValue(place, out var number)) return number;
        places.Add(place);
        ways.Add([]);
        return numbers[place] = places.Count - 1;
    }

    /// <summary>
    /// Adds nothing when none of the three columns fits. The same way may be added repeatedly with
    /// other times; TimeTo picks the quickest.
    /// </summary>
    void Go(int from, By by, float x, float y, int side, float time)
    {
        var (i, j) = (Column(x), Column(y));
        // The nearest column in which the body fits; an edge may hold it only on one side.
        foreach (var at in new[] { i, i - 1, i + 1 })
            if (Free(at * Cell, j * Cell, Crouched) && (by != By.Foot || Holds(at * Cell, j))) { ways[from].Add((Number(new(by, at, j, side)), time)); return; }
    }

    void Leave(int from)
    {
        var place = places[from];
        var (x, y) = (place.X * Cell, place.Y * Cell);
        See(from, x, y);
        // The body arrives with its middle at the target, Hand above its feet, and falls from
        // there without speed.
        foreach (var teleport in teleports.Where(t => t.Box.Meets(Box.Around(new(x, y + Hand), 0.5f, Tall))))
            Fly(from, teleport.force.X, teleport.force.Y - Hand, 0, 0, Steering[0]);
        if (place.By == By.Ledge) foreach (var steering in Steering) Fly(from, x, y, 0, JumpUp, steering);
        if (place.By == By.Wall) foreach (var steering in Steering) Fly(from, x, y, -place.Side * WallBack, WallUp, steering);
        // Swims on by one cell while there is water 0.6 above the feet; where there is none, it
        // leaps out instead.
        if (place.By == By.Water)
            foreach (var (dx, dy) in new[] { (1, 0), (-1, 0), (0, 1), (0, -1) })
                if (!Free(x + dx * Cell, y + dy * Cell, 1)) continue;
                else if (At(x + dx * Cell, y + dy * Cell + 0.6f).HasFlag(Is.Water)) Go(from, By.Water, x + dx * Cell, y + dy * Cell, 0, Cell / Swim);
                else foreach (var steering in Steering) Fly(from, x, y + Cell, 0, Leap, steering);
        if (place.By != By.Foot) return;
        // Half a unit is the distance between the planks of Lift, so a door that moves straight
        // down is ridden from one to the next.
        if (At(x, y + E).HasFlag(Is.Ride)) Go(from, By.Foot, x, y - 0.5f, 0, 0.15f);
        foreach (var side in new[] { 1, -1 })
        {
            // Level ground comes first, then a step of one cell up or down. Only where none of
            // them holds does the body go over the edge, once fast and once slowly.
            var next = new[] { 0, 1, -1 }.Where(up => Holds(x + side * Cell, place.Y + up) && Free(x + side * Cell, y + up * Cell, Crouched)).ToList();
            if (next.Count > 0) Go(from, By.Foot, x + side * Cell, y + next[0] * Cell, 0, Cell / Run);
            else if (Free(x + side * Cell, y, Tall))
                foreach (var speed in new[] { Run, 2 }) foreach (var steering in Steering) Fly(from, x + side * Cell, y, side * speed, 0, steering);
        }
        if (Free(x, y, Tall))
            foreach (var steering in Steering)
            {
                // A running jump needs 1.25 units of ground behind it. Reaching Run from rest
                // takes about 7.2² / (2 * 27.8) = 0.93, so the speed can be had there.
                var run = steering.First != 0 && Enumerable.Range(1, 5).All(k => Holds(x - steering.First * k * Cell, place.Y) && Free(x - steering.First * k * Cell, y, Tall));
                Fly(from, x, y, run ? steering.First * Run : 0, JumpUp, steering);
            }
    }

    /// <summary>One flight, until the body stands, swims or is lost. Ledges and walls on its way are places too.</summary>
    void Fly(int from, float x, float y, float vx, float vy, (int First, float Until, int Then) steering)
    {
        for (var t = 0f; t < 5; t += Step)
        {
            var side = t < steering.Until ? steering.First : steering.Then;
            // Without steering the speed fades by a tenth each step. Steering adds speed only
            // below Run, but does not brake a body that is already faster.
            if (side == 0) vx *= 0.9f; else if (vx * side < Run) vx += side * Drive * Step;
            vy -= Gravity * Step;
            foreach (var lift in lifts.Where(l => l.Box.Meets(Box.Around(new(x, y + Hand), 0.5f, Tall))))
                (vx, vy) = (vx + lift.force.X * 15 / Mass * Step, vy + lift.force.Y * 15 / Mass * Step);
            if (Free(x + vx * Step, y, Tall)) x += vx * Step;
            else
            {
                // Only a fast touch that is not falling too quickly counts as a wall to jump from.
                // The flight goes on, so it may still land or find a ledge.
                if (MathF.Abs(vx) > 6 && vy > -7 && t > 0.2f) Go(from, By.Wall, x, y, MathF.Sign(vx), t);
                vx = 0;
            }
            // Looks at each row crossed in this step, since a fast fall passes several: from 1.05
            // at 15 units a second it goes 0.3 down and must try both 1.0 and 0.75.
            if (vy <= 0)
                for (var row = (int)MathF.Floor(y / Cell + E); row * Cell >= y + vy * Step - E; row--)
                    if (Holds(x, row)) { Go(from, By.Foot, x, row * Cell, 0, t); return; }
            if (vy > 0 && !Free(x, y + vy * Step, Tall)) vy = 0;
            y += vy * Step;
            See(from, x, y);
            var at = At(x, y + Hand);
            if (at.HasFlag(Is.Death) || y < bottom * Cell) return;
            if (at.HasFlag(Is.Water)) { Go(from, By.Water, x, y, 0, t); return; }
            // Without this pause a jump off a ledge would take hold of the same ledge again at
            // once.
            if (t < 0.25f) continue;
            // A ledge has something to hold at Hand and nothing at Reach. Smooth cells differ from
            // plain Solid here and so give no hold.
            foreach (var hand in new[] { 1, -1 })
                if ((At(x + hand * 0.45f, y + Hand) & (Is.Solid | Is.Plank | Is.Smooth)) is Is.Solid or Is.Plank && (At(x + hand * 0.45f, y + Reach) & (Is.Solid | Is.Plank)) == 0)
                    Go(from, By.Ledge, x, y, hand, t);
        }
    }

    void See(int from, float x, float y)
    {
        var (i, j) = ((int)MathF.Floor(x / Cell) - left, (int)MathF.Floor(y / Cell + E) - bottom);
        // The first one to come by stays, later ones change nothing.
        if (i >= 0 && j >= 0 && i < width && j < height && seen[i, j] == 0) seen[i, j] = from + 1;
    }

    /// <summary>The first place from which a body comes into the box; -1 when none does.</summary>
    public int Touches(Box box)
    {
        // seen notes only feet, so the box is widened by half a body and lowered by its height.
        // Columns are searched from the left, and the result is the place where the passing move
        // began, not where it met the box.
        for (var i = Math.Max(0, Column(box.Left - Half) - left); i < Math.Min(width, Column(box.Right + Half) - left); i++)
            for (var j = Math.Max(0, Column(box.Bottom - Tall) - bottom); j < Math.Min(height, Column(box.Top) - bottom); j++)
                if (seen[i, j] > 0) return seen[i, j] - 1;
        return -1;
    }

    /// <summary>Seconds of the quickest way from the start to a place.</summary>
    public float TimeTo(int goal)
    {
        // Places without a way from the start keep float.MaxValue. The goal must be a real number
        // of a place, so -1 from Touches has to be caught before.
        float[] times = [.. Enumerable.Repeat(float.MaxValue, places.Count)];
        PriorityQueue<int, float> next = new([(0, 0)]);
        times[0] = 0;
        while (next.TryDequeue(out int at, out float time) && at != goal)
        {
            // A place may be queued more than once; an entry slower than the time found since is
            // out of date.
            if (time > times[at]) continue;
            foreach ((int to, float more) in ways[at])
            {
                if (time + more >= times[to]) continue;
                times[to] = time + more;
                next.Enqueue(to, time + more);
            }
        }
        return times[goal];
    }

    /// <summary>Standing places from which the goal cannot be reached any more.</summary>
    public List<Vector2> Traps(Box goal)
    {
        var back = places.Select(_ => new List<int>()).ToList();
        for (var i = 0; i < ways.Count; i++) foreach (var (to, _) in ways[i]) back[to].Add(i);
        // Goes backwards from all places that touch the goal, and from the one whose flight passes
        // it. The goal must have been touched, as -1 is no index.
        var open = new Stack<int>(Enumerable.Range(0, places.Count).Where(i => goal.Meets(Box.Around(new(places[i].X * Cell, places[i].Y * Cell + Hand), 0.5f, Tall))).Append(Touches(goal)));
        var free = new bool[places.Count];
        while (open.TryPop(out var at)) if (!free[at]) { free[at] = true; back[at].ForEach(open.Push); }
        // Leaves out the start, and ledges and walls.
        return [.. Enumerable.Range(1, places.Count - 1).Where(i => !free[i] && places[i].By is By.Foot or By.Water && !free[i]).Select(i => new Vector2(places[i].X * Cell, places[i].Y * Cell))];
    }
}
