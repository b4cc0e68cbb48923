using System.Collections.Concurrent;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Synth;

/// <summary>Plays patterns of steps on instruments, over a row of chords; every stem becomes a clip of its own.</summary>
sealed partial class Score
{
    /// <summary>Name of the folder of instruments, which lies beside a piece or further up.</summary>
    public const string Instruments = "instruments";

    static readonly Dictionary<string, int[]> Scales = new()
    {
        ["major"] = [0, 2, 4, 5, 7, 9, 11],
        ["minor"] = [0, 2, 3, 5, 7, 8, 10],
        ["dorian"] = [0, 2, 3, 5, 7, 9, 10],
        ["phrygian"] = [0, 1, 3, 5, 7, 8, 10],
    };

    static readonly HashSet<string> TrackWords =
        ["octave", "stack", "strum", "from", "play", "loose", "swing", "steps", "gain"];

    sealed record Tone(int Step, int Pitch, int Length, double Strength, int Order = 0, int Slide = 0);

    readonly Recipe recipe;
    readonly string instruments;
    readonly int bars;
    readonly double beat;
    readonly double bar;
    readonly int key;
    readonly int[] scale;
    readonly string[] chords;
    readonly ConcurrentDictionary<(string, int, double, int, bool, int), Lazy<float[][]>> notes = new();

    public Score(Recipe recipe)
    {
        this.recipe = recipe;
        string folder = recipe.Folder;
        while (!Directory.Exists(instruments = Path.Combine(folder, Instruments)))
            folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException($"{recipe.Name}: no folder \"{Instruments}\"");
        bars = (int)recipe.Number("bars", 16);
        beat = 60 / recipe.Number("tempo", 120);
        bar = beat * recipe.Number("beats", 4);
        Line mode = recipe.Settings["key"];
        key = (int)new Take(0, 0).Number(mode.Values[0], mode);
        scale = Scales[mode.Values[1]];
        chords = recipe.Settings["chords"].Values;
    }

    public List<(string Name, float[][] Sound)> Render()
    {
        List<(Block Stem, List<Block> Tracks)> stems = new();
        foreach (Block block in recipe.Blocks)
            if (block.Kind == "stem")
                stems.Add((block, []));
            else if (block.Kind == "track")
                stems[^1].Tracks.Add(block);
        return [.. stems.AsParallel().AsOrdered().Select(stem => (stem.Stem.Name, Stem(stem.Stem, stem.Tracks)))];
    }

    // A piece goes round for ever, unless it "ends": then it rings that many seconds after the last bar.
    Take Whole() => recipe.Settings.ContainsKey("ends")
        ? new(bars * bar + recipe.Number("ends", 0), 1) { Recipe = recipe, Beat = beat }
        : new(bars * bar, 1, loop: true) { Recipe = recipe, Beat = beat };

    float[][] Stem(Block stem, List<Block> tracks)
    {
        Take take = Whole();
        Mix mix = new(take, stereo: true);
        foreach ((Block? track, float[][]? played) in tracks.AsParallel().AsOrdered().Select(track => (track, Track(track, Whole()))))
            mix.Add(played, track);
        float[][] sound = mix.Finish(recipe);
        Studio.Work(sound, Timed(stem.Lines, stem), take);
        if (take.Period > 0)
            return Finish.Close(sound, take.Period);
        Finish.Fade(sound, recipe.Number("ends", 0) / 2);
        return sound;
    }

    float[][] Track(Block track, Take take)
    {
        Line? Find(string word) => track.Lines.Find(line => line.Word == word);
        double Value(string word, double fallback) => Find(word) is { } line ? take.Number(line.Text, line) : fallback;

        float[][] sound = [new float[take.Length], new float[take.Length]];
        int steps = (int)Value("steps", Math.Round(bar / beat * 4));
        double step = bar / steps;
        double gain = Arguments.Gain(Value("gain", 0));
        double swing = Value("swing", recipe.Number("swing", 0.5));
        foreach (Tone note in Notes(track, steps, Find("play")?.Text ?? "a", Find("stack")?.Text ?? "", Find("from")?.Text == "key"))
        {
            double late = note.Step % 2 == 1 ? (swing - 0.5) * 2 * step : 0;
            late += note.Order * Value("strum", 0) / 1000;
            late += take.Dice.NextDouble() * Value("loose", 0) / 1000;
            // A loose hand is uneven in strength, too.
            double hand = 1 - take.Dice.NextDouble() * Math.Min(0.3, Value("loose", 0) / 40);
            int pitch = key + 12 * (int)Value("octave", 0) + note.Pitch;
            // Short notes come in three versions, so that no drum repeats itself exactly.
            float[][] piece = Note(track.Name, pitch, note.Length * step, note.Length > 4 ? 0 : note.Step % 3, note.Strength < 1, note.Slide);
            for (int side = 0; side < 2; side++)
                take.Place(sound[side], piece[Math.Min(side, piece.Length - 1)],
                    (int)((note.Step * step + late) * Take.Rate), gain * hand * note.Strength);
        }
        Block effects = Timed(track.Lines.Where(line => line.Word.Length > 1 && !TrackWords.Contains(line.Word)), track);
        Studio.Work(sound, effects, take);
        return sound;
    }

    // Curves may count their time in bars: "shape 0.3,|9:1" is loud from bar 9 on.
    Block Timed(IEnumerable<Line> lines, Block block) => block with
    {
        Lines = [.. lines.Select(line => line with
        {
            Values = [.. line.Values.Select(value => BarTime().Replace(value, match =>
                ((double.Parse(match.ValueSpan[1..], CultureInfo.InvariantCulture) - 1) * bar).ToString(CultureInfo.InvariantCulture)))],
        })],
    };

    [GeneratedRegex(@"\|[\d.]+")]
    private static partial Regex BarTime();

    // Patterns are lines of one letter: "a x...x...". A step is
    //   .  silence        -  hold on         x  the chord, or a drum (X loud, o soft)
    //   1..9  a degree of the chord's scale, then ' octave up, , octave down, ! loud, ? soft, + and b half a tone,
    //   ~ slides in from the note before
    IEnumerable<Tone> Notes(Block track, int steps, string play, string stack, bool fromKey)
    {
        int last = 0;
        for (int bar = 0, part = 0; bar < bars; part++)
        {
            string name = play[part % play.Length].ToString();
            if (name == ".")
            {
                bar++;
                continue;
            }
            Line line = track.Lines.Find(l => l.Word == name) ?? throw track.Lines[0].Fault($"no pattern \"{name}\"");
            string pattern = line.Text.Replace("|", "");
            int step = bar * steps;
            for (int i = 0; i < pattern.Length && step < bars * steps;)
            {
                char sign = pattern[i++];
                char[] marks = pattern[i..].TakeWhile(c => "',!?+b~".Contains(c)).ToArray();
                i += marks.Length;
                int length = 1 + pattern[i..].TakeWhile(c => c == '-').Count();
                double strength = sign == 'X' || marks.Contains('!') ? 1.3 : sign == 'o' || marks.Contains('?') ? 0.5 : 1;
                string chord = Chord(step, steps);
                int lift = Lift(step / steps + 1);
                if (char.IsDigit(sign))
                {
                    int pitch = (fromKey ? Degree("1", sign - '0') : Near(chord) + Degree(chord, sign - '0')) + marks.Sum(Shift) + lift;
                    yield return new(step, pitch, length, strength, Slide: marks.Contains('~') ? last - pitch : 0);
                    last = pitch;
                }
                else if ("xXo".Contains(sign) && stack == "")
                    yield return new(step, 0, length, strength);
                else if ("xXo".Contains(sign))
                    for (int tone = 0, order = 0; tone < stack.Length; order++)
                    {
                        // Each tone stays in the same octave whatever the chord: the voices move little.
                        int pitch = (Degree(chord, stack[tone++] - '0') + lift + 60) % 12;
                        while (tone < stack.Length && !char.IsDigit(stack[tone]))
                            pitch += Shift(stack[tone++]);
                        yield return new(step, pitch, length, strength, order);
                    }
                else if (sign is not ('.' or '-'))
                    throw line.Fault($"unknown step \"{sign}\"");
                step++;
            }
            bar += Math.Max(1, (step - bar * steps + steps - 1) / steps);
        }
    }

    static int Shift(char mark) => mark switch { '\'' => 12, ',' => -12, '+' => 1, 'b' => -1, _ => 0 };

    // "lift 17:3 25:0": from bar 17 on everything sounds three half tones higher, from bar 25 on as written.
    int Lift(int number) => !recipe.Settings.TryGetValue("lift", out Line? lift) ? 0
        : lift.Values.Select(value => value.Split(':').Select(int.Parse).ToArray()).LastOrDefault(pair => pair[0] <= number)?[1] ?? 0;

    // "4/5M" is a bar that changes its chord in the middle.
    string Chord(int step, int steps)
    {
        string[] halves = chords[step / steps % chords.Length].Split('/');
        return halves[step % steps * halves.Length / steps];
    }

    // Roots stay within half an octave around the key's own note.
    int Near(string chord) => Degree(chord, 1) > 6 ? -12 : 0;

    // A chord is a degree of the key; "5M" has a major third, "5m" a minor one, "2b" is a major chord half a tone lower.
    int Degree(string chord, int degree)
    {
        int root = chord[0] - '1';
        int index = root + degree - 1;
        int pitch = scale[index % 7] + 12 * (index / 7);
        return (degree % 7, chord[^1]) switch
        {
            (3, 'M') => scale[root] + 4 + 12 * (degree / 7),
            (3, 'm') => scale[root] + 3 + 12 * (degree / 7),
            (1, 'b') => pitch - 1,
            (3, 'b') => scale[root] + 3 + 12 * (degree / 7),
            (5, 'b') => scale[root] + 6 + 12 * (degree / 7),
            _ => pitch,
        };
    }

    float[][] Note(string instrument, int pitch, double hold, int version, bool soft, int slide) =>
        notes.GetOrAdd((instrument, pitch, hold, version, soft, slide), _ => new(() =>
        {
            Recipe sound = Recipe.Load(Path.Combine(instruments, instrument + ".sound"));
            Take take = new(hold + sound.Number("length", 0.5), version)
            {
                Recipe = sound,
                Note = 440 * Math.Pow(2, (pitch - 69) / 12.0),
                Hold = hold,
                Beat = beat,
            };
            float[][] note = Studio.Render(sound, take);
            if (soft)
                foreach (float[] side in note)
                    Soften(side);
            if (slide != 0)
                note = [.. note.Select(side => Slide(side, slide))];
            Finish.Fade(note, 0.01);
            Finish.Level(note, -16, 0.1);
            return note;
        })).Value;

    // What is touched softly is not only quieter but darker.
    static void Soften(float[] note)
    {
        float dull = 0f;
        for (int i = 0; i < note.Length; i++)
            note[i] = dull += (note[i] - dull) * 0.3f;
    }

    // The note begins at another pitch, so many half tones away, and arrives within a tenth of a second.
    static float[] Slide(float[] note, int halfTones)
    {
        const double Arrival = 0.1 * Take.Rate;
        float[] result = new float[note.Length];
        double at = 0.0;
        for (int i = 0; i < result.Length && at < note.Length - 1; i++)
        {
            int index = (int)at;
            result[i] = (float)(note[index] + (note[index + 1] - note[index]) * (at - index));
            double left = Math.Max(0, 1 - i / Arrival);
            at += Math.Pow(2, halfTones / 12.0 * left * left * (3 - 2 * left));
        }
        return result;
    }
}
