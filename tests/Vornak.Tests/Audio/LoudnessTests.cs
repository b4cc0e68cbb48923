using System.Numerics;
using Vornak.Body;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;
using Vornak.Player;
using Vornak.Weapons;
using Vornak.World;

namespace Vornak.Tests.Audio;

/// <summary>What a player hears of a fight, recorded as a sound device would play it.</summary>
public sealed class LoudnessTests : IDisposable
{
    public void Dispose() => AudioMixer.Recording = null;

    /// <summary>Loudness of each tenth of a second in decibels below full scale.</summary>
    static float[] Listen(float seconds, Action? begin = null)
    {
        AudioMixer.Recording = [];
        begin?.Invoke();
        Played.Run(seconds);
        return [.. AudioMixer.Recording.Chunk(AudioMixer.Rate / 5).Select(static part => 10 * MathF.Log10(part.Average(static x => x * x) + 1e-9f))];
    }

    [Fact]
    public void Explosions_are_louder_than_guns_guns_than_kicks_and_music_is_heard_before_and_after()
    {
        Played.BeginOnFloor();
        BodyScript me = PlayerScript.player!.bodyScript;
        Assert.InRange(Listen(8)[20..].Average(), -36, -26);

        float kick = Listen(0.5f, me.Kick).Max();
        me.Arm(Resources.Load<WeaponPreset>("Pistol")!);
        Played.Run(1);
        float gun = Listen(0.5f, me.weapon.Shoot).Max();
        CrateScript barrel = Template.Named("Building/ExplodingBarrel").Create(new Vector2(-8, 0.5f)).Get<CrateScript>()!;
        Played.Run(0.5f);
        float[] blast = Listen(12, () => barrel.Damage(1000));
        Assert.True(blast.Max() > gun + 3 && gun > kick + 3, $"{blast.Max()} {gun} {kick}");
        // The blast rings out in closed ears, and they open again.
        Assert.True(blast[5] > -32);
        Assert.InRange(blast[^20..].Average(), -36, -22);
    }
}
