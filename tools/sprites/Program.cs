using Vornak.Tools.Sprites;

// Exports every drawing below the given folder as a picture beside it and writes index.json.
string folder = args.Length == 1 ? args[0] : Path.Combine("content", "sprites");
if (!Directory.Exists(folder))
{
    Console.Error.WriteLine($"No folder {folder}. Run this from the top of the project, or name the folder of the drawings.");
    return 1;
}

var drawings = Drawing.LoadAll(folder);
var known = SpriteIndex.Load(folder);
var index = new SpriteIndex();
int exported = 0;

Parallel.ForEach(drawings, drawing =>
{
    string picture = Path.Combine(folder, drawing.Name + ".png");
    if (!known.IsCurrent(drawing) || !File.Exists(picture))
    {
        Renderer.Export(drawing.Source, drawing.Zoom, picture);
        Interlocked.Increment(ref exported);
    }
    index.Add(drawing, Png.SizeOf(picture));
});

int removed = known.RemovePicturesMissingFrom(index, folder);
index.Save(folder);
Console.WriteLine($"{drawings.Count} sprites: {exported} exported, {removed} removed.");
return 0;
