using System.Numerics;
using System.Text;
using Raylib_cs;
using Vornak.Engine.Platform;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>A program of the graphics device, made of two files of the folder of shaders.</summary>
sealed unsafe class ShaderProgram
{
    /// <summary>Numbers of the device's own interface.</summary>
    const int VertexPart = 0x8B31, PixelPart = 0x8B30;

    readonly Dictionary<string, int> places = [];
    readonly uint id;

    /// <param name="textures">Names of the textures it reads, by their slots.</param>
    public ShaderProgram(string corners, string pixels, params ReadOnlySpan<string> textures)
    {
        uint cornerPart = Compile(corners + ".vs", VertexPart), pixelPart = Compile(pixels + ".fs", PixelPart);
        id = cornerPart != 0 && pixelPart != 0 ? Rlgl.LoadShaderProgram(cornerPart, pixelPart) : Rlgl.GetShaderIdDefault();
        Rlgl.EnableShader(id);
        for (int slot = 0; slot < textures.Length; slot++)
            Rlgl.SetUniform(Place(textures[slot]), &slot, (int)ShaderUniformDataType.Int, 1);
    }

    public void Use() => Rlgl.EnableShader(id);

    // The program must be in use for these.
    public void Set(string name, float value) => Rlgl.SetUniform(Place(name), &value, (int)ShaderUniformDataType.Float, 1);
    public void Set(string name, Vector2 value) => Rlgl.SetUniform(Place(name), &value, (int)ShaderUniformDataType.Vec2, 1);
    public void Set(string name, Vector3 value) => Rlgl.SetUniform(Place(name), &value, (int)ShaderUniformDataType.Vec3, 1);

    int Place(string name)
    {
        if (places.TryGetValue(name, out int place)) return place;
        fixed (byte* text = Encoding.ASCII.GetBytes(name + '\0')) place = Rlgl.GetLocationUniform(id, (sbyte*)text);
        return places[name] = place;
    }

    /// <summary>Whether the graphics device understands a file of the folder of shaders.</summary>
    public static bool Runs(string file)
    {
        uint compiled = Compile(file, file.EndsWith(".vs") ? VertexPart : PixelPart);
        if (compiled != 0) Rlgl.UnloadShaderProgram(compiled);
        return compiled != 0;
    }

    /// <summary>0 after a warning. The library prints the line and what is wrong there.</summary>
    static uint Compile(string file, int part)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        uint compiled;
        fixed (byte* code = (byte[])[.. File.ReadAllBytes(Resources.Needed("shaders/" + file)), 0])
            compiled = Rlgl.CompileShader((sbyte*)code, part);
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
        if (compiled == 0) Log.Warning($"shaders/{file} cannot be compiled, so what it draws is missing.");
        return compiled;
    }
}
