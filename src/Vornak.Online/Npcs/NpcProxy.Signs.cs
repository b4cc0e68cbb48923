namespace Vornak.Online;

// Steps, cries and blood: nobody tells of them, they follow from what is told.
sealed partial class NpcProxy
{
    /// <summary>Units from one step to the next.</summary>
    const float Stride = 1.1f;

    /// <summary>A blow takes more than this, a fire less.</summary>
    const float NoticeableDamage = 3;

    /// <summary>Seconds in which the blood of this player's own blow still flies, and that of another's.</summary>
    const double OwnBlood = 1;
    const float BloodTime = 20;

    double lastTouched;
    float walked, lastX;

    /// <summary>Once a frame.</summary>
    public void Show()
    {
        pose.Show();
        Puppet.HoldTongue(Body, layout.Tongue);
        Body.screamTime -= Time.Delta;
        float x = Body.Transform.Position.X;
        walked += Body is { grounded: true, isAlive: true } ? MathF.Abs(x - lastX) : 0;
        lastX = x;
        if (walked < Stride) return;
        walked = 0;
        Body.DoStepSound();
    }

    static void StretchTongue(CrystalTongue tongue, in PlayerSnapshotLineState told)
    {
        if (told.Visible && !tongue.line.IsActive) tongue.PlaySound();
        NetworkAvatarUtilities.ApplyLineState(tongue.line, told);
    }

    void CryOut(float lost, bool dies)
    {
        if (dies) Body.DoScream();
        if (lost < NoticeableDamage) return;
        Body.DoGrunt();
        if (Time.UnscaledNow - lastTouched > OwnBlood)
            Template.Named(Body.isRobot ? "Spawnables/SparkBig" : "Spawnables/BloodSplashGraze").Show(Body.limbs[BodyScript.Chest].Transform.Position, 0, BloodTime);
    }
}
