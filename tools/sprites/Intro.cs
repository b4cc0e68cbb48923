/*
 * Turns intro.json into a run of SVG drawings, one for each frame. Frames loads the layers once
 * and yields lazily; Frame asks each Layer for its pose at the frame's time and wraps the layer's
 * shapes in a matching group. The JSON document stays open until the enumeration ends, because
 * Frame reads its settings from it each time.
 */
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Vornak.Tools.Sprites;

/// <summary>Puts the still pictures of the intro together: some drawings that move along keys.</summary>
static class Intro
{
    const string Folder = "QVIntroFrames";

    public static IEnumerable<Drawing> Frames(string folder)
    {
        using JsonDocument document = JsonDocument.Parse(File.ReadAllText(Path.Combine(folder, Folder, "intro.json")));
        JsonElement intro = document.RootElement;
        int rate = intro.GetProperty("framesPerSecond").GetInt32();
        // 2 seconds at 24 frames give 48 frames, numbered 0 to 47; the last shows 47/24 s, not the
        // end itself.
        int count = (int)Math.Round(intro.GetProperty("seconds").GetDouble() * rate);
        List<Layer> layers = intro.GetProperty("layers").EnumerateArray()
            .Select(layer => new Layer(folder, layer.GetProperty("picture").GetString()!, layer.GetProperty("keys"))).ToList();
        for (int frame = 0; frame < count; frame++)
            yield return new Drawing($"{Folder}/{frame:000}", Frame(intro, layers, frame / (double)rate), zoom: 1);
    }

    static string Frame(JsonElement intro, List<Layer> layers, double time)
    {
        int width = intro.GetProperty("size")[0].GetInt32(), height = intro.GetProperty("size")[1].GetInt32();
        double scale = intro.GetProperty("scale").GetDouble();
        double fadeFrom = intro.GetProperty("fade").GetProperty("from").GetDouble();
        double fadeTo = intro.GetProperty("fade").GetProperty("to").GetDouble();
        // Fading from 3 to 4, time 3.25 gives 0.75; the clamp keeps 1 before and 0 after. It
        // multiplies the layers' opacity only, so the ground stays.
        double visible = 1 - Math.Clamp((time - fadeFrom) / (fadeTo - fadeFrom), 0, 1);

        StringBuilder svg = new();
        svg.Append(CultureInfo.InvariantCulture, $"<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 {width} {height}\" width=\"{width}\" height=\"{height}\">");
        svg.Append(CultureInfo.InvariantCulture, $"<rect width=\"{width}\" height=\"{height}\" fill=\"{intro.GetProperty("ground").GetString()}\"/>");
        foreach (Layer layer in layers)
        {
            double[] pose = layer.At(time);
            // SVG applies the rightmost transform first: scale, turn, then move. The keys' x and y
            // therefore count from the centre of the picture and are not scaled.
            svg.Append(CultureInfo.InvariantCulture, $"<g opacity=\"{pose[3] * visible:0.###}\" transform=\"translate({(width / 2) + pose[0]:0.##} {(height / 2) + pose[1]:0.##}) rotate({pose[2]:0.##}) scale({scale})\">");
            svg.Append(layer.Shapes).Append("</g>");
        }
        return svg.Append("</svg>").ToString();
    }

    sealed class Layer
    {
        // Time, then x, y, degrees and opacity.
        readonly List<double[]> keys = [];
        readonly HashSet<int> held = [];

        public string Shapes { get; }

        public Layer(string folder, string picture, JsonElement keys)
        {
            string source = Drawing.WithColours(Path.Combine(folder, "hud", picture + ".svg"), skin: "");
            // Cuts off the outer svg tag but keeps the style element, which WithColours inserts
            // right behind it.
            int from = source.IndexOf('>', source.IndexOf("<svg", StringComparison.Ordinal)) + 1;
            Shapes = source[from..source.LastIndexOf("</svg>", StringComparison.Ordinal)];
            foreach (JsonElement key in keys.EnumerateArray())
            {
                // A sixth element marks a held key; its value is not read. The count before adding
                // is the index this key will get.
                if (key.GetArrayLength() == 6)
                    held.Add(this.keys.Count);
                this.keys.Add([.. key.EnumerateArray().Take(5).Select(number => number.GetDouble())]);
            }
        }

        public double[] At(double time)
        {
            // Relies on keys being in order of time.
            int last = Math.Max(0, keys.FindLastIndex(key => key[0] <= time));
            double[] from = keys[last], to = keys[Math.Min(last + 1, keys.Count - 1)];
            // Between keys at 1 and 3, time 1.5 gives 0.25, so x from 10 to 30 becomes 15. A held
            // key stays at 0 until the next one; at the last key both ends are the same array,
            // which avoids dividing by zero.
            double way = held.Contains(last) || to == from ? 0 : (time - from[0]) / (to[0] - from[0]);
            return [.. Enumerable.Range(1, 4).Select(i => from[i] + ((to[i] - from[i]) * way))];
        }
    }
}
