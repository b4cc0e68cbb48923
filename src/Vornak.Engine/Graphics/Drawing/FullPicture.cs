using Raylib_cs;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Runs the shader in use over every pixel of the target in use.</summary>
static class FullPicture
{
    static uint noCorners;

    public static void ForgetDevice() => noCorners = 0;

    /// <param name="textures">What the shader reads, by slots.</param>
    public static void Draw(params ReadOnlySpan<uint> textures)
    {
        if (noCorners == 0) noCorners = Rlgl.LoadVertexArray();
        for (int slot = textures.Length - 1; slot >= 0; slot--)
        {
            Rlgl.ActiveTextureSlot(slot);
            Rlgl.EnableTexture(textures[slot]);
        }
        Rlgl.EnableVertexArray(noCorners);
        Rlgl.DrawVertexArray(0, 3);
        Rlgl.DisableVertexArray();
    }
}
