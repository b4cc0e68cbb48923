/*
 * Sends one pistol shot of another player from 6 units left or right and checks that exactly one
 * spatial sound starts there. Sources already playing are remembered in known, to which Listen
 * adds each new one, so none is counted twice.
 */
using System.Numerics;
using Vornak.Engine.Audio;
using Vornak.Engine.Scenes;
using Vornak.Online;

namespace Vornak.Tests.Players;

public sealed class ShotSoundTests : MirrorGame
{
    [Theory]
    [InlineData(-6)]
    [InlineData(6)]
    public void A_shot_of_another_player_is_heard_once_and_from_his_side(float side)
    {
        Begin();
        Join(Mirrored);
        Mirror();
        Run(1);
        HashSet<AudioSource> known = [.. Find.All<AudioSource>().Where(static source => source.IsPlaying)];
        others.Send(Mirrored, new ShotVisualPacket(Own.Transform.Position + new Vector2(side, 0.5f), Vector2.UnitX, Vector2.UnitY, "Pistol", false, [], 1, [], []));
        List<(string Clip, float Side, float Spatial)> heard = [];
        void Listen()
        {
            foreach (AudioSource source in Find.All<AudioSource>())
                if (source.IsPlaying && known.Add(source)) heard.Add((source.Clip!.Name, source.Transform.Position.X - Own.Transform.Position.X, source.SpatialBlend));
        }

        Until(() =>
        {
            Listen();
            return heard.Count > 0;
        });
        // Listens for another 0.3 seconds, since a second copy of the sound might start some
        // frames after the first.
        for (int i = 0; i < 15; i++)
        {
            Run(0.02f);
            Listen();
        }
        (string clip, float place, float spatial) = Assert.Single(heard);
        Assert.Equal(("pistol", 1), (clip, spatial));
        Assert.Equal(side, place, 0.1f);
    }
}
