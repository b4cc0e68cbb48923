/*
 * Loads pictures and sounds embedded in the module. Pictures are asked for by full resource name
 * and compared with their pixel size; sounds are found by walking the loader's public static
 * properties with reflection, so a clip added there is checked without a change here.
 */
using System.Reflection;
using Vornak.Engine.Audio;
using Vornak.Engine.Graphics;
using Vornak.Online;

namespace Vornak.Tests.Host;

public class EmbeddedResourcesTests
{
    [Theory]
    [InlineData("Assets.UI.close.png", 16, 16)]
    [InlineData("Assets.UI.orange-nametag-preview.png", 200, 150)]
    [InlineData("Assets.emoji.png", 256, 64)]
    public void Pictures_come_out_of_the_module_in_their_own_size(string name, int width, int height)
    {
        Sprite sprite = EmbeddedSpriteLoader.Load($"VornakMultiplayer.{name}", 16, 0.5f, 0.5f)!;
        Assert.Equal(new(width, height), sprite.PixelSize);
        // The loader answers by name alone: the other arguments differ here, yet the first sprite
        // comes back.
        Assert.Same(sprite, EmbeddedSpriteLoader.Load(sprite.Name, 100, 0, 0));
    }

    [Fact]
    public void Every_sound_is_there_and_a_missing_picture_is_none()
    {
        Assert.All(typeof(EmbeddedAudioLoader).GetProperties(BindingFlags.Public | BindingFlags.Static), static p => Assert.InRange(((AudioClip)p.GetValue(null)!).Length, 0.1f, 8));
        Assert.Null(EmbeddedSpriteLoader.Load("VornakMultiplayer.Assets.UI.none.png", 16, 0.5f, 0.5f));
    }
}
