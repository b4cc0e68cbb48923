namespace Vornak.Body;

/// <summary>
/// Sets one foot of a standing body on the ground that is really there. The clips are made for level ground and an even
/// pace; a planted foot stays where it is all the same, whatever the body does above it, and the knee makes up for it.
/// </summary>
sealed class Foothold(BodyScript body)
{
    /// <summary>Of a foot flat on the ground, from its own place.</summary>
    static readonly Vector2 heel = new(-0.14f, -0.04f), toe = new(0.23f, -0.04f);

    /// <summary>A foot higher than this in its clip is on its way. On its way it is lifted at least as high as the other.</summary>
    const float PlantedHeight = 0.03f, SwingHeight = 0.05f;

    /// <summary>So far from its place in the clip a planted foot stays. Then it takes a step, until it is as near as this.</summary>
    const float MostLag = 0.2f, LeastLag = 0.05f;

    /// <summary>A foot finds ground so far above and below the level that the body stands on. What is higher stands in front of it.</summary>
    const float HighestStep = 0.45f, DeepestStep = 0.35f;

    /// <summary>Per second: how fast the ground takes hold of the foot, and how fast a swinging foot gets to its place.</summary>
    const float GripRate = 15, CatchUpRate = 12;

    /// <summary>0 in the air, where the clip alone counts, to 1.</summary>
    float grip;

    /// <summary>How far the foot stands from its place in the clip, in the world.</summary>
    float lag;

    float lift, heelBefore, toeBefore;
    bool isPlanted;
    int lastFrame, facing;

    /// <summary>Moves the three bones of a leg. The last two hang on the joints given with them.</summary>
    public void SetDown(ref BonePose thigh, Vector2 hip, ref BonePose shin, HingeJoint knee, ref BonePose foot, HingeJoint ankle)
    {
        bool stands = body.HasFooting && body.CanMove() && !body.isClimbing && body.rollTime <= 0;
        grip = Maths.MoveTowards(grip, stands ? 1 : 0, GripRate * Time.Delta);
        if (grip == 0)
        {
            lag = 0;
            return;
        }

        // What the clip wants on level ground.
        float legTurn = body.legAirRot * body.Facing, pitch = foot.Angle - legTurn;
        Vector2 place = hip + Angles.Turn(foot.Position - hip, -legTurn), toHeel = Angles.Turn(heel, pitch), toToe = Angles.Turn(toe, pitch);
        bool isOnHeel = toHeel.Y < toToe.Y;
        float height = Math.Max(0, place.Y + Math.Min(toHeel.Y, toToe.Y) - body.GroundLevel);

        Transform figure = body.limbsTransform;
        Vector2 sole = isOnHeel ? heel : toe;
        float heelNow = figure.PointToWorld(foot.PointAt(heel)).X, toeNow = figure.PointToWorld(foot.PointAt(toe)).X;
        bool hasTurned = facing != body.Facing, wasSeen = lastFrame == Time.FrameNumber - 1;
        if (hasTurned) lag = -lag;
        Step(height, hasTurned || !wasSeen ? 0 : isOnHeel ? heelNow - heelBefore : toeNow - toeBefore);
        (heelBefore, toeBefore, lastFrame, facing) = (heelNow, toeNow, Time.FrameNumber, body.Facing);

        // Ground that moves is drawn a little behind the place where it is found.
        Vector2 behind = body.standingRb is { } support ? support.Position - support.Transform.Position : default;
        float level = body.Transform.Position.Y + body.GroundLevel * body.characterScale;
        Vector2 above = new Vector2((isOnHeel ? heelNow : toeNow) + lag, level + HighestStep) + behind;
        if (!PhysicsWorld.Raycast(above, -Vector2.UnitY, HighestStep + DeepestStep, BodyScript.footing, out RayHit ground)
            || ground.Distance == 0) return;
        Vector2 goal = figure.PointToLocal(ground.Point - behind + new Vector2(0, Math.Max(height, lift) * body.characterScale));
        float slope = (Angles.Between(Vector2.UnitY, ground.Normal) - body.limbRotation) * body.Facing;

        float angle = Angles.Lerp(foot.Angle, pitch + slope, grip);
        Vector2 ankleGoal = Maths.Lerp(foot.PointAt(sole), goal, grip) + Angles.Turn(ankle.Anchor - sole, angle);
        Reach(ref thigh, hip, ref shin, shin.PointAt(knee.Anchor), foot.PointAt(ankle.Anchor), ankleGoal);
        foot.Angle = angle;
        foot.Position = shin.PointAt(ankle.ConnectedAnchor) - Angles.Turn(ankle.Anchor, angle);
    }

    /// <summary>A planted foot lets the body move on; another one comes after it through the air.</summary>
    void Step(float height, float moved)
    {
        float way = body.actualVelocity() * Time.Delta;
        if (body.standingRb != null) moved -= body.standingRb.Velocity.X * Time.Delta;
        bool overtakes = (moved - way) * MathF.Sign(way) > 0.6f * Time.Delta;
        isPlanted = height < PlantedHeight && !overtakes && MathF.Abs(lag) < (isPlanted ? MostLag : LeastLag);
        lag = isPlanted ? lag - moved : Maths.Lerp(lag, 0, CatchUpRate * Time.Delta);
        lift = Maths.MoveTowards(lift, isPlanted ? 0 : SwingHeight, Time.Delta);
    }

    /// <summary>Bends hip and knee so that the ankle comes to its goal, or as near as the leg reaches.</summary>
    static void Reach(ref BonePose thigh, Vector2 hip, ref BonePose shin, Vector2 knee, Vector2 ankle, Vector2 goal)
    {
        float upper = Vector2.Distance(hip, knee), distance = Vector2.Distance(hip, goal), way = Angles.Of(goal - hip);
        float bend = BonePose.Bend(upper, Vector2.Distance(knee, ankle), ref distance);
        Vector2 newKnee = hip + upper * Angles.Direction(way + bend);
        thigh.TurnAround(hip, Angles.Between(knee - hip, newKnee - hip));
        shin.Position += newKnee - knee;
        shin.TurnAround(newKnee, Angles.Between(ankle - knee, hip + distance * Angles.Direction(way) - newKnee));
    }
}
