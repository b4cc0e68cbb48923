/*
 * Owns a framebuffer and the colour texture behind it, so that one pass can draw into it and a
 * later one read it through Texture. Resize creates both and has to come before Use or
 * CopyToWindow.
 */
using Raylib_cs;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>A picture that is drawn into instead of the window.</summary>
sealed unsafe class Target(PixelFormat format = PixelFormat.UncompressedR8G8B8A8)
{
    uint frame;

    public uint Texture { get; private set; }
    public int Width { get; private set; }
    public int Height { get; private set; }

    public void Resize(int width, int height)
    {
        // Called for each frame, so an unchanged size must cost nothing. Otherwise the picture is
        // lost and Texture gets a new id, which callers should not keep.
        if (width == Width && height == Height) return;
        if (frame != 0) Rlgl.UnloadFramebuffer(frame);
        // Unloading the framebuffer leaves its colour texture alive.
        if (Texture != 0) Rlgl.UnloadTexture(Texture);
        (Width, Height) = (width, height);
        Texture = Rlgl.LoadTexture(null, width, height, format, 1);
        Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_MIN_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_MAG_FILTER, Rlgl.TEXTURE_FILTER_LINEAR);
        // Without clamping, smoothing at one border would mix in the opposite one.
        Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_WRAP_S, Rlgl.TEXTURE_WRAP_CLAMP);
        Rlgl.TextureParameters(Texture, Rlgl.TEXTURE_WRAP_T, Rlgl.TEXTURE_WRAP_CLAMP);
        frame = Rlgl.LoadFramebuffer();
        Rlgl.FramebufferAttach(frame, Texture, FramebufferAttachType.ColorChannel0, FramebufferAttachTextureType.Texture2D, 0);
    }

    /// <summary>What is drawn from now on goes into this one.</summary>
    public void Use()
    {
        Rlgl.EnableFramebuffer(frame);
        Rlgl.Viewport(0, 0, Width, Height);
    }

    /// <summary>As it is, by the library's own shader, which every device runs.</summary>
    public void CopyToWindow()
    {
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, Width, Height);
        Rlgl.DisableShader();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Texture2D picture = new() { Id = Texture, Width = Width, Height = Height, Mipmaps = 1, Format = format };
        // The negative height flips the picture, as OpenGL stores its bottom row first.
        Raylib.DrawTextureRec(picture, new(0, 0, Width, -Height), System.Numerics.Vector2.Zero, Raylib_cs.Color.White);
        // Raylib only queues the rectangle; this draws it while the state set above still holds.
        Rlgl.DrawRenderBatchActive();
    }
}
