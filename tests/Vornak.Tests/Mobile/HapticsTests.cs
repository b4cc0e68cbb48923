/*
 * Checks which vibrations the game asks for, by standing in for the vibrator and noting each
 * pattern in one list. Cues are either called directly or arise from play on a small floor, and
 * the tests compare what the list then holds. Patterns are told apart by total length and
 * strongest amplitude alone. Because a running pattern can hold back another, the pauses between
 * cues are part of what is tested.
 */
using Vornak.Body;
using Vornak.Engine.Input;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;
using Vornak.Levels;
using Vornak.Mobile;
using Vornak.Player;
using Vornak.Weapons;

namespace Vornak.Tests.Mobile;

public sealed class HapticsTests : IDisposable, IVibrator
{
    /// <summary>Each pattern as the sum of its milliseconds and its strongest amplitude.</summary>
    readonly List<(int Milliseconds, int Strongest)> felt = [];
    bool isCancelled;

    public HapticsTests()
    {
        // Set before Bootstrap, so the haptics find a vibrator when they start.
        Device.Vibrator = this;
        VornakHaptics.Bootstrap();
    }

    public void Dispose() => Device.Vibrator = null;

    void IVibrator.Play(ReadOnlySpan<int> timings, ReadOnlySpan<int> amplitudes)
    {
        int sum = 0, strongest = 0;
        // Each timing counts towards the length, whatever its amplitude. Both spans are read with
        // one index, so amplitudes must be at least as long as timings.
        for (int i = 0; i < timings.Length; i++) (sum, strongest) = (sum + timings[i], Math.Max(strongest, amplitudes[i]));
        felt.Add((sum, strongest));
    }

    void IVibrator.Cancel() => isCancelled = true;

    int FeltBy(Action cues)
    {
        // Earlier patterns are dropped, so afterwards the list holds just what these cues caused.
        felt.Clear();
        cues();
        return felt.Count;
    }

    [Fact]
    public void Every_cue_has_a_pattern_of_its_own()
    {
        WeaponPreset weapon(string name) => Resources.Load<WeaponPreset>(name)!;
        Action[] cues =
        [
            static () => VornakHaptics.ControlPressed(Key.A), static () => VornakHaptics.ControlPressed(Key.Space), VornakHaptics.UiTick,
            VornakHaptics.Confirm, VornakHaptics.Kick, VornakHaptics.DryFire, VornakHaptics.ReloadStart, VornakHaptics.ReloadInsert,
            VornakHaptics.ReloadComplete, VornakHaptics.WeaponSwitch, VornakHaptics.LevitateStart, VornakHaptics.LevitateRelease,
            VornakHaptics.HeartbeatPulse, VornakHaptics.OxygenPulse, VornakHaptics.Death, static () => VornakHaptics.Explosion(1),
            static () => VornakHaptics.Focus(true), static () => VornakHaptics.Focus(false),
            () => VornakHaptics.Gunshot(weapon("Pistol")), () => VornakHaptics.Gunshot(weapon("Vitya")), () => VornakHaptics.Gunshot(weapon("Shotgun")),
            static () => VornakHaptics.Damage(0.02f), static () => VornakHaptics.Damage(0.1f), static () => VornakHaptics.Damage(0.3f),
            static () => VornakHaptics.Landing(4.5f), static () => VornakHaptics.Landing(10),
        ];
        foreach (Action cue in cues)
        {
            cue();
            // Long enough for a pattern to end, so that none holds back the next cue.
            Played.Run(1.2f);
        }
        // Two cues with the same length and the same strongest amplitude would count as one here,
        // so a new pattern must differ in at least one of them.
        Assert.Equal((26, 26), (felt.Count, felt.Distinct().Count()));
        // Just below the weakest that are felt above: 0.02 for damage and 4.5 for a landing.
        Assert.Equal(0, FeltBy(static () => { VornakHaptics.Damage(0.01f); VornakHaptics.Landing(4.4f); }));
    }

    [Fact]
    public void A_weak_pattern_neither_breaks_into_a_strong_one_nor_repeats_at_once()
    {
        Assert.Equal(1, FeltBy(static () => { VornakHaptics.UiTick(); Played.Run(0.02f); VornakHaptics.UiTick(); }));
        Played.Run(0.06f);
        // No frame runs between these four cues, so their strength and order alone decide that two
        // get through.
        Assert.Equal(2, FeltBy(static () => { VornakHaptics.Explosion(1); VornakHaptics.UiTick(); VornakHaptics.Kick(); VornakHaptics.Death(); }));
        Played.Run(0.1f);
        // Only 0.1 s has passed, less than the 454 ms that a death lasts in the play test, so
        // these cues meet a pattern still running.
        Assert.Equal(1, FeltBy(static () => { VornakHaptics.UiTick(); VornakHaptics.Death(); VornakHaptics.Kick(); }));
        Played.Run(1);

        // Lower than the least intensity: 72 × 0.1 would give 7, while the 25 felt is about 0.35
        // of 72. The length stays 8 ms.
        Settings.SetFloat("QV_Vornak_Haptics_Intensity", 0.1f);
        VornakHaptics.UiTick();
        // 72 at the least intensity.
        Assert.Equal((8, 25), felt[^1]);
        VornakHaptics.SetEnabled(false);
        Played.Run(1);
        Assert.Equal((0, true), (FeltBy(VornakHaptics.Death), isCancelled));
    }

    [Fact]
    public void The_player_feels_what_happens_in_play()
    {
        Played.BeginOnFloor();
        PlayerScript player = PlayerScript.player!;
        BodyScript body = player.bodyScript;
        Played.Run(1);
        Assert.Empty(felt);

        // Frames run after the happening, because the haptics may notice it only in a later one.
        int feltAfter(Action happening, float seconds = 0.1f) => FeltBy(() => { happening(); Played.Run(seconds); });
        Assert.Equal(1, feltAfter(() => body.Arm(Resources.Load<WeaponPreset>("Shotgun")!)));
        Played.Run(1);
        feltAfter(static () => ScriptedInput.Tap(Key.Mouse0));
        Assert.Contains((166, 255), felt);
        feltAfter(() => body.rb.Velocity = new(0, 14), 3);
        // Either landing pattern will do, as the speed of the fall is not fixed here.
        Assert.Contains(felt, static f => f.Milliseconds is 45 or 145);
        player.slowmoBar = 5;
        feltAfter(static () => ScriptedInput.Tap(Key.Q));
        Assert.Contains((94, 210), felt);
        Played.Run(1);
        // Health is lowered directly with no cue called, so the loss has to be noticed from the
        // value itself.
        feltAfter(() => body.health -= 0.3f * body.maxHealth);
        Assert.Contains((183, 255), felt);
        Played.Run(1);
        feltAfter(body.Death);
        Assert.Contains((454, 242), felt);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_kick_is_not_felt_as_an_explosion_but_one_beside_it_is(bool flies)
    {
        VornakHaptics.Explosion(1);
        // The length by which an explosion is recognised below.
        int milliseconds = felt.Single().Milliseconds;
        // Three crates on one another, centred at heights 0.5, 1.5 and 2.5, so that a kick from
        // the air can meet one as well.
        Played.BeginOnFloor([.. Enumerable.Range(0, 3).Select(static i => new LevelPart(new(1.2f, 0.5f + i), 0, "Building/Crate"))]);
        ScriptedInput.Point(new(1000, 360));
        Played.Run(1);
        if (flies)
        {
            ScriptedInput.Tap(Key.Space);
            Played.Run(0.4f);
        }
        felt.Clear();
        ScriptedInput.Tap(Key.F);
        Played.Run(0.45f);
        // In the air the kick shakes the camera by at least 0.2, and even so no explosion may be
        // felt.
        Assert.InRange(CameraFollow.cam!.screenShakeAmount, flies ? 0.2f : 0, 0.5f);
        Assert.DoesNotContain(felt, f => f.Milliseconds == milliseconds);
        ExplosionHandler.JoltPlayer(CameraFollow.cam.Transform.Position);
        Played.Run(0.04f);
        Assert.Contains(felt, f => f.Milliseconds == milliseconds);
    }
}
