using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Vornak.Engine.Graphics.Drawing;

/// <summary>Corner of a quad. The look is read by the shader: lit, covering, in shadow, char; 255 means fully.</summary>
struct Vertex(Vector2 place, Vector2 source, uint color, uint look)
{
    public Vector2 Place = place, Source = source;
    public uint Color = color, Look = look;
}

/// <summary>
/// Collects the quads of a frame in the order in which they are drawn, and draws neighbours of the same texture and shader
/// together. Triangles are quads with two corners in one place.
/// </summary>
sealed unsafe class Batch
{
    /// <summary>As many corners as the numbers of an index buffer reach.</summary>
    const int QuadsInBlock = 65536 / 4;

    record struct Run(uint Texture, ShaderProgram Shader, int Block, int First, int Count);

    readonly List<Run> runs = [];
    readonly List<Block> blocks = [];

    Run run;
    Vertex* next, end;

    public int DrawCalls => runs.Count;

    public void Clear()
    {
        runs.Clear();
        run = default;
        run.Block = -1;
        next = end = null;
    }

    /// <summary>What is added from now on is drawn so.</summary>
    public void Use(uint texture, ShaderProgram shader)
    {
        if (run.Texture == texture && run.Shader == shader) return;
        EndRun();
        (run.Texture, run.Shader) = (texture, shader);
    }

    /// <summary>Room for four corners, in turning order. All of them must be filled.</summary>
    public Vertex* AddQuad()
    {
        if (next == end) NextBlock();
        Vertex* quad = next;
        next += 4;
        run.Count++;
        return quad;
    }

    /// <summary>A quad without a size.</summary>
    public void AddNothing() => new Span<Vertex>(AddQuad(), 4).Clear();

    void EndRun()
    {
        if (run.Count > 0) runs.Add(run);
        run.First += run.Count;
        run.Count = 0;
    }

    void NextBlock()
    {
        EndRun();
        run.Block++;
        run.First = 0;
        if (run.Block == blocks.Count) blocks.Add(new());
        next = blocks[run.Block].Corners;
        end = next + QuadsInBlock * 4;
    }

    /// <summary>Ends the collecting and hands the corners to the device.</summary>
    public void Upload()
    {
        EndRun();
        for (int i = 0; i <= run.Block; i++)
            blocks[i].Upload(i < run.Block ? QuadsInBlock : run.First);
    }

    public void Draw(Vector3 toViewX, Vector3 toViewY)
    {
        ShaderProgram? shader = null;
        int block = -1;
        foreach (ref readonly Run r in CollectionsMarshal.AsSpan(runs))
        {
            if (r.Shader != shader)
            {
                shader = r.Shader;
                shader.Use();
                shader.Set("toViewX", toViewX);
                shader.Set("toViewY", toViewY);
            }
            if (r.Block != block) blocks[block = r.Block].Use();
            Rlgl.ActiveTextureSlot(0);
            Rlgl.EnableTexture(r.Texture);
            Rlgl.DrawVertexArrayElements(r.First * 6, r.Count * 6, null);
        }
        Rlgl.DisableVertexArray();
    }

    /// <summary>A buffer for corners on both sides. Two on the device take turns, so that none is written while it is read.</summary>
    sealed class Block
    {
        public readonly Vertex* Corners = (Vertex*)NativeMemory.Alloc(QuadsInBlock * 4, (nuint)sizeof(Vertex));
        readonly uint[] arrays = new uint[2], buffers = new uint[2];
        int turn;

        public void Upload(int quads)
        {
            turn ^= 1;
            if (arrays[turn] == 0) Create();
            Rlgl.UpdateVertexBuffer(buffers[turn], Corners, quads * 4 * sizeof(Vertex), 0);
        }

        public void Use() => Rlgl.EnableVertexArray(arrays[turn]);

        void Create()
        {
            arrays[turn] = Rlgl.LoadVertexArray();
            Rlgl.EnableVertexArray(arrays[turn]);
            buffers[turn] = Rlgl.LoadVertexBuffer(null, QuadsInBlock * 4 * sizeof(Vertex), true);
            Attribute(0, 2, Rlgl.FLOAT, 0);
            Attribute(1, 2, Rlgl.FLOAT, 8);
            Attribute(2, 4, Rlgl.UNSIGNED_BYTE, 16);
            Attribute(3, 4, Rlgl.UNSIGNED_BYTE, 20);
            LoadIndices();
            Rlgl.DisableVertexArray();
        }

        static void Attribute(uint place, int count, int type, int offset)
        {
            Rlgl.SetVertexAttribute(place, count, type, type == Rlgl.UNSIGNED_BYTE, sizeof(Vertex), offset);
            Rlgl.EnableVertexAttribute(place);
        }

        static void LoadIndices()
        {
            ushort[] numbers = new ushort[QuadsInBlock * 6];
            ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
            for (int i = 0; i < numbers.Length; i++) numbers[i] = (ushort)(i / 6 * 4 + corners[i % 6]);
            fixed (ushort* data = numbers) _ = Rlgl.LoadVertexBufferElement(data, numbers.Length * sizeof(ushort), false);
        }
    }
}
