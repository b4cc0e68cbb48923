/*
 * Renders only what the index of the previous run does not list as current, while a new index is
 * filled for this run. The local Export serves drawings and figures alike and uses folder, known
 * and index, so these must be set before its first call.
 */
using Vornak.Engine.Scenes;
using Vornak.Tools.Sprites;

// Exports every drawing as a picture beside it and writes index.json; then the figures, which are put together from them.
// Wants the content folder.
Resources.Folder = Path.GetFullPath(args[0]);
string folder = Path.Combine(Resources.Folder, "sprites");
SpriteIndex known = SpriteIndex.Load(folder);
SpriteIndex index = new();
List<Drawing> drawings = Drawing.LoadAll(folder);
int exported = Export(drawings);
index.Save(folder);

List<Drawing> figures = Figures.Draw(drawings.ToDictionary(drawing => drawing.Name)).ToList();
exported += Export(figures);
index.Save(folder);

Crossplay.Write();
int embedded = Embedded.Export(drawings, Path.Combine(Resources.Folder, "../src/Vornak.Online"));
// Comes after both exports, since the index must list the figures as well.
int removed = known.RemovePicturesMissingFrom(index, folder);
Console.WriteLine($"{drawings.Count + figures.Count} sprites: {exported} exported, {removed} removed, {embedded} embedded in online play.");

int Export(List<Drawing> wanted)
{
    int count = 0;
    Parallel.ForEach(wanted, drawing =>
    {
        string picture = Path.Combine(folder, drawing.Name + ".png");
        if (!known.IsCurrent(drawing) || !File.Exists(picture))
        {
            Renderer.Export(drawing.Source, drawing.Zoom, picture);
            Interlocked.Increment(ref count);
        }
        // Runs for skipped drawings too, and from several threads at once; the size is read once
        // the picture exists.
        index.Add(drawing, Png.SizeOf(picture));
    });
    return count;
}
