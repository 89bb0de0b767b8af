using System.Globalization;

namespace Nightlore.Studio;

/// <summary>
/// Turns one part's line in one section into notes.
/// <list type="bullet">
/// <item><c>c5 a5:2 g5 | e5:3 - </c>: tones with lengths in beats (a length holds for one note, else 1), <c>-</c> a rest, <c>~</c> holds the note before,
/// <c>c4+e4</c> together, <c>%</c> the bar before again, <c>!70</c> the force from here on.</item>
/// <item><c>each 0.5 from c3: 0 2 3 4 . 3</c>: steps that walk the tones of the chord, <c>b</c> its bass, <c>.</c> a rest.</item>
/// <item><c>hold 4 from c3 to a4</c>: the chord in so many voices, each moving as little as it can.</item>
/// <item><c>beat 0.5: x . o .</c>: strokes, strong, weak or soft (<c>x</c>, <c>o</c>, <c>i</c>).</item>
/// <item><c>scatter 30 from e6 to e7</c>: so many chance notes per beat.</item>
/// </list>
/// </summary>
public sealed class Line(double beats, Chord[][] harmony, Random chance)
{
    private readonly List<Note> notes = [];
    private double force = 0.7;

    public double Length => harmony.Length * beats;

    public List<Note> Read(string text)
    {
        text = text.Trim();
        if (text.StartsWith('!'))
        {
            var end = text.IndexOf(' ');
            force = Number(text[1..end]) / 100;
            text = text[end..].Trim();
        }
        var words = text.Split([' ', ':'], StringSplitOptions.RemoveEmptyEntries);
        switch (words.FirstOrDefault())
        {
            case null: break;
            case "each": Steps(Number(words[1]), Pitch.Read(words[3]), text[(text.IndexOf(':') + 1)..]); break;
            case "hold": Held((int)Number(words[1]), Pitch.Read(words[3]), Pitch.Read(words[5])); break;
            case "beat": Strokes(Number(words[1]), text[(text.IndexOf(':') + 1)..]); break;
            case "scatter": Scattered(Number(words[1]), Pitch.Read(words[3]), Pitch.Read(words[5])); break;
            default: Melody(text); break;
        }
        return notes;
    }

    private void Melody(string text)
    {
        var bars = text.Split('|');
        if (bars.Length != harmony.Length) throw new FormatException($"has {bars.Length} bars where the chords have {harmony.Length}");
        for (var bar = 0; bar < bars.Length; bar++)
        {
            if (bars[bar].Trim() == "%") bars[bar] = bars[bar - 1];
            var at = 0.0;
            foreach (var word in bars[bar].Split(' ', StringSplitOptions.RemoveEmptyEntries))
            {
                if (word[0] == '!')
                {
                    force = Number(word[1..]) / 100;
                    continue;
                }
                var parts = word.Split(':');
                var length = parts.Length == 2 ? Number(parts[1]) : 1;
                if (parts[0] == "~") notes[^1] = notes[^1] with { Length = notes[^1].Length + length };
                else if (parts[0] != "-")
                    foreach (var tone in parts[0].Split('+'))
                        notes.Add(new Note((bar * beats) + at, length, Pitch.Read(tone), force));
                at += length;
            }
            if (Math.Abs(at - beats) > 0.01) throw new FormatException($"bar {bar + 1} is {at} beats long, not {beats}: {bars[bar].Trim()}");
        }
    }

    private void Steps(double step, int lowest, string text)
    {
        var pattern = text.Split([' ', '|'], StringSplitOptions.RemoveEmptyEntries);
        for (var i = 0; i * step < Length - 0.001; i++)
        {
            var at = i * step;
            var word = pattern[i % pattern.Length];
            if (word == ".") continue;
            var chord = ChordAt(at);
            var pitch = word == "b" ? chord.BassTone(lowest) : chord.Tone((int)Number(word), lowest);
            var accent = at % beats < 0.001 ? 1 : at % 1 < 0.001 ? 0.9 : 0.8;
            notes.Add(new Note(at, step, pitch, force * accent));
        }
    }

    private void Held(int voices, int lowest, int highest)
    {
        int[]? before = null;
        for (var bar = 0; bar < harmony.Length; bar++)
        {
            var length = beats / harmony[bar].Length;
            for (var i = 0; i < harmony[bar].Length; i++)
            {
                before = harmony[bar][i].Voicing(before, lowest, highest, voices);
                foreach (var pitch in before)
                    notes.Add(new Note((bar * beats) + (i * length), length, pitch, force));
            }
        }
    }

    private void Strokes(double step, string text)
    {
        var pattern = text.Split([' ', '|'], StringSplitOptions.RemoveEmptyEntries);
        for (var i = 0; i * step < Length - 0.001; i++)
        {
            var accent = pattern[i % pattern.Length] switch { "x" => 1, "o" => 0.6, "i" => 0.35, _ => 0 };
            if (accent > 0) notes.Add(new Note(i * step, step, 60, force * accent));
        }
    }

    private void Scattered(double perBeat, int lowest, int highest)
    {
        for (var i = 0; i < perBeat * Length; i++)
            notes.Add(new Note(chance.NextDouble() * Length, 0.1, lowest + (chance.NextDouble() * (highest - lowest)),
                force * (0.2 + (0.8 * Math.Pow(chance.NextDouble(), 3)))));
    }

    private Chord ChordAt(double beat)
    {
        var bar = harmony[(int)(beat / beats)];
        return bar[(int)(beat % beats / beats * bar.Length)];
    }

    private static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
}
