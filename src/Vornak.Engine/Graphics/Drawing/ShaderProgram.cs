using System.Numerics;
using System.Text;
using Raylib_cs;
using Vornak.Engine.Scenes;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>A program of the graphics device, made of two files of the folder of shaders.</summary>
sealed unsafe class ShaderProgram
{
    readonly Dictionary<string, int> places = [];
    readonly uint id;

    /// <param name="textures">Names of the textures it reads, by their slots.</param>
    public ShaderProgram(string corners, string pixels, params ReadOnlySpan<string> textures)
    {
        fixed (byte* vertexCode = Read(corners + ".vs"), pixelCode = Read(pixels + ".fs"))
            id = Rlgl.LoadShaderCode((sbyte*)vertexCode, (sbyte*)pixelCode);
        if (id == Rlgl.GetShaderIdDefault()) throw new InvalidDataException($"The shader {pixels}.fs cannot be used.");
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

    static byte[] Read(string file) => [.. File.ReadAllBytes(Path.Combine(Resources.Folder, "shaders", file)), 0];
}
