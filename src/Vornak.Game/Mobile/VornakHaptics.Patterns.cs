/*
 * Holds the fixed vibration patterns that the cue methods hand to Play. Timings and amplitudes
 * belong together by index, so both arrays of a pattern need the same length. Play uses the cue
 * name as the key for the cooldown, the priority to decide which cue may cut into another, and the
 * duration to decide how long a cue is shielded.
 */
namespace Vornak.Mobile;

public static partial class VornakHaptics
{
    /// <summary>Parts in milliseconds with their amplitudes, 0 to 255. The cue does not play again within its cooldown, in seconds.</summary>
    sealed record Pattern(string Cue, int[] Timings, int[] Amplitudes, int Priority, float Cooldown)
    {
        /// <summary>Seconds.</summary>
        public float Duration { get; } = Timings.Sum() / 1000f;
    }

    /// <summary>
    /// Each of these starts with an empty part of 0 ms, then shaking parts and pauses take turns.
    /// Pistol shakes 12 ms at 150, pauses 9, shakes 28 at 232, pauses 24 and shakes 18 at 72: 91
    /// ms, so its Duration is 0.091. A cooldown may be shorter than its pattern: Rifle lasts 82 ms
    /// but may start again after 50, which lets quick fire be felt shot by shot.
    /// </summary>
    static readonly Pattern
        Direction = new("dir", [0, 9], [0, 62], 1, 0.035f),
        Ui = new("ui", [0, 8], [0, 72], 1, 0.045f),
        ConfirmP = new("confirm", [0, 10, 9, 19], [0, 92, 0, 170], 3, 0.08f),
        JumpP = new("jump", [0, 12, 10, 24], [0, 92, 0, 168], 3, 0.1f),
        KickP = new("kick", [0, 10, 8, 27, 14, 25], [0, 104, 0, 214, 0, 82], 5, 0.1f),
        Pistol = new("pistol", [0, 12, 9, 28, 24, 18], [0, 150, 0, 232, 0, 72], 5, 0.07f),
        Rifle = new("rifle", [0, 9, 7, 18, 17, 31], [0, 172, 0, 246, 0, 98], 5, 0.05f),
        Shotgun = new("shotgun", [0, 16, 11, 47, 20, 72], [0, 216, 0, 255, 0, 128], 7, 0.14f),
        Dry = new("dry", [0, 7, 18, 7], [0, 58, 0, 92], 2, 0.16f),
        ReloadStartP = new("reload_start", [0, 9, 16, 13], [0, 62, 0, 108], 2, 0.14f),
        ReloadInsertP = new("reload_insert", [0, 8], [0, 115], 2, 0.08f),
        ReloadDoneP = new("reload_done", [0, 10, 8, 20], [0, 90, 0, 176], 4, 0.12f),
        SwitchP = new("switch", [0, 7, 12, 7], [0, 66, 0, 104], 2, 0.08f),
        DamageLight = new("damage_l", [0, 18, 10, 20], [0, 100, 0, 154], 5, 0.14f),
        DamageMedium = new("damage_m", [0, 22, 10, 34, 18, 30], [0, 146, 0, 220, 0, 94], 6, 0.2f),
        DamageHeavy = new("damage_h", [0, 28, 11, 48, 18, 78], [0, 224, 0, 255, 0, 142], 8, 0.3f),
        LandingLight = new("land_l", [0, 15, 10, 20], [0, 82, 0, 136], 3, 0.16f),
        LandingHeavy = new("land_h", [0, 24, 10, 44, 22, 45], [0, 172, 0, 238, 0, 106], 6, 0.28f),
        ExplosionP = new("explosion", [0, 35, 16, 68, 22, 118], [0, 184, 0, 255, 0, 126], 9, 0.42f),
        DeathP = new("death", [0, 82, 28, 122, 38, 184], [0, 242, 0, 180, 0, 92], 10, 1.1f),
        FocusOn = new("focus_on", [0, 10, 18, 18, 18, 30], [0, 62, 0, 128, 0, 210], 5, 0.2f),
        FocusOff = new("focus_off", [0, 25, 18, 10], [0, 165, 0, 70], 4, 0.2f),
        LevitStartP = new("levit_start", [0, 12, 18, 18, 16, 25], [0, 68, 0, 128, 0, 194], 4, 0.16f),
        LevitReleaseP = new("levit_release", [0, 18, 18, 8], [0, 135, 0, 62], 3, 0.14f),
        Heartbeat = new("heartbeat", [0, 42, 82, 62], [0, 164, 0, 220], 4, 0.45f),
        Oxygen = new("oxygen", [0, 18, 32, 18, 32, 25], [0, 95, 0, 120, 0, 165], 5, 0.55f);
}
