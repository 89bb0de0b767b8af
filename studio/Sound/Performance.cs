/*
 * Renders the written sections of a piece into stereo sound at its final level. Play calls Render
 * for each form it needs; Render walks the parts and sections, lets Line read the notes, and has
 * Perform mix them into two sounds: dry, which is heard directly, and sent, which feeds the Room.
 * Levelling comes before joining or trimming, because Join copies loop samples that must already
 * have their final level. Random numbers are seeded from texts, so a new run draws the same ones.
 */
namespace Nightlore.Studio;

/// <summary>Plays a piece: each part with its instrument, and all in the same room.</summary>
public sealed class Performance(Piece piece, IReadOnlyDictionary<string, Instrument> orchestra)
{
    /// <summary>Seconds in which the end of the intro fades into the end of the loop, so that the loop always begins after the same sound.</summary>
    private const double JoinSeconds = 0.25;

    public record struct Result(Sound Main, Sound? Intro);

    public Result Play()
    {
        if (piece.Loop == "")
        {
            var once = Render(piece.Once, ring: false);
            Finish(once, piece.Loudness, byPeak: true);
            return new Result(Trim(once), null);
        }
        var loop = Render(piece.Loop, ring: true);
        // The intro gets the gain measured on the loop, not one of its own, so that the level
        // doesn't jump where the loop takes over.
        var gain = Finish(loop, piece.Loudness, byPeak: false);
        if (piece.Intro == "") return new Result(loop, null);

        var intro = Render(piece.Intro, ring: false, tail: 0);
        Limit(intro, gain);
        Join(intro, loop);
        return new Result(loop, intro);
    }

    /// <summary>Returns the first piece, with the intro of the other one beginning at the end of its last bar.</summary>
    public static Sound LeadInto(Sound once, Piece piece, Sound intro)
    {
        // The start is counted in bars, because the sound itself also holds a dying echo and has
        // been trimmed. Two bars of 4 beats at tempo 120 give 8 * 60 / 120 = 4 seconds.
        var beats = piece.Once.Split(' ', StringSplitOptions.RemoveEmptyEntries).Sum(x => Bars(piece.Sections[x]).Length * piece.Beats);
        var start = Sound.Samples(beats * 60 / piece.Tempo);
        var whole = new Sound(start + intro.Length);
        whole.Add(once, once.Length, 0, 1, 1);
        whole.Add(intro, intro.Length, start, 1, 1);
        return whole;
    }

    private Sound Render(string form, bool ring, double tail = 1)
    {
        var sections = form.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => (Name: name, Lines: Section(name))).ToArray();
        var beat = 60 / piece.Tempo;
        var beats = sections.Sum(section => Bars(section.Lines).Length * piece.Beats);
        // A loop is exactly as long as its bars, since extra silence would break the rhythm at
        // each repeat. With a tail of 0, the intro also ends on the bar line where the loop
        // begins.
        var length = Sound.Samples((beats * beat) + (ring ? 0 : tail * (piece.Room + 0.5)));
        var (dry, sent) = (new Sound(length, ring), new Sound(length, ring));

        foreach (var (name, part) in piece.Parts)
        {
            if (!orchestra.TryGetValue(part.Instrument, out var instrument))
                throw new FormatException($"{piece.Title}: {name} plays '{part.Instrument}', which is no instrument");
            var at = 0.0;
            foreach (var (section, lines) in sections)
            {
                var bars = Bars(lines);
                // The seed depends on the section and the part: a repeated section sounds the same, and each part has its own small deviations.
                var chance = new Random(Seed(section + name));
                // Notes draws from chance before Perform does, so a change in how many numbers
                // Line takes also shifts the loose timing. A part without a line here is silent,
                // but its place still moves on.
                if (lines.TryGetValue(name, out var text))
                    Perform(Notes(section, name, text, bars, chance), part, instrument, at, beat, chance, dry, sent);
                at += bars.Length * piece.Beats;
            }
        }
        new Room(piece.Room).Answer(sent, dry, ring);
        return dry;
    }

    private void Perform(List<Note> notes, Part part, Instrument instrument, double from, double beat, Random chance, Sound dry, Sound sent)
    {
        // One buffer serves all notes and grows when a note needs more than 4 seconds. It is
        // cleared for each note, because instruments such as Struck add to what is there.
        var scratch = new Sound(Sound.Samples(4));
        // Pan weakens only the far side: with 0.5, left gets half of Gain and right all of it.
        var (left, right) = (part.Gain * (float)Math.Min(1, 1 - part.Pan), part.Gain * (float)Math.Min(1, 1 + part.Pan));
        var space = (float)part.Space;
        foreach (var note in notes)
        {
            var seconds = note.Length * beat;
            var count = Sound.Samples(instrument.Sounding(note.Frequency, seconds));
            if (count > scratch.Length) scratch = new Sound(count);
            scratch.Clear(count);
            // The seed holds the beat within the bar but not the bar, so an equal note at the same
            // place in another bar gets the same chance values.
            instrument.Play(note.Frequency, seconds, note.Force, scratch, count,
                new Random(Seed(FormattableString.Invariant($"{note.Pitch}/{note.Length}/{note.Start % piece.Beats}"))));
            var start = Sound.Samples(((from + note.Start) * beat) + (part.Loose * chance.NextDouble()));
            dry.Add(scratch, count, start, left, right);
            sent.Add(scratch, count, start, left * space, right * space);
        }
    }

    private List<Note> Notes(string section, string part, string text, Chord[][] bars, Random chance)
    {
        try
        {
            return new Line(piece.Beats, bars, chance).Read(text);
        }
        catch (Exception mistake) when (mistake is FormatException or IndexOutOfRangeException or ArgumentException)
        {
            throw new FormatException($"{piece.Title}, section {section}, {part}: {mistake.Message}", mistake);
        }
    }

    private Dictionary<string, string> Section(string name)
    {
        if (!piece.Sections.TryGetValue(name, out var lines)) throw new FormatException($"{piece.Title} has no section '{name}'");
        if (!lines.TryGetValue("like", out var other)) return lines;
        // The copy leaves the piece's own section unchanged. Own lines replace those of the other
        // section, which may itself be like a further one.
        var merged = new Dictionary<string, string>(Section(other));
        foreach (var (part, line) in lines) merged[part] = line;
        return merged;
    }

    private static Chord[][] Bars(Dictionary<string, string> lines) =>
        [.. lines["chords"].Split('|').Select(bar => bar.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Chord.Read).ToArray())];

    private static float Finish(Sound sound, double loudness, bool byPeak)
    {
        // By peak, -6 dB and a highest sample of 0.25 give 0.501 / 0.25, a gain of about 2; the
        // floor of 1e-6 avoids a division by zero in silence. Otherwise the gain covers the
        // distance to the measured loudness: from -26 to -20 is also about 2.
        var gain = byPeak
            ? (float)(Math.Pow(10, loudness / 20) / Math.Max(1e-6, sound.Peak()))
            : (float)Math.Pow(10, (loudness - sound.Loudness()) / 20);
        Limit(sound, gain);
        return gain;
    }

    /// <summary>Reduces the few peaks above -3 dB. As it changes each sample independently, the transition of a loop stays smooth.</summary>
    private static void Limit(Sound sound, float gain)
    {
        const float knee = 0.7f, room = 0.2f;
        foreach (var side in (float[][])[sound.Left, sound.Right])
            for (var i = 0; i < side.Length; i++)
            {
                var value = side[i] * gain;
                var size = Math.Abs(value);
                // Above the knee, the curve bends without a corner towards 0.7 + 0.2 = 0.9, so a
                // value of 0.9 becomes 0.7 + 0.2 * tanh(1), about 0.85.
                side[i] = size <= knee ? value : Math.Sign(value) * (knee + (room * MathF.Tanh((size - knee) / room)));
            }
    }

    private static void Join(Sound intro, Sound loop)
    {
        var count = Sound.Samples(JoinSeconds);
        for (var i = 0; i < count; i++)
        {
            // With i + 1, the last step reaches a full quarter turn, so the intro ends on the
            // loop's own last sample. Both sounds must be at least JoinSeconds long.
            var turn = Math.PI / 2 * (i + 1) / count;
            var (from, to) = ((float)Math.Cos(turn), (float)Math.Sin(turn));
            var (at, end) = (intro.Length - count + i, loop.Length - count + i);
            intro.Left[at] = (intro.Left[at] * from) + (loop.Left[end] * to);
            intro.Right[at] = (intro.Right[at] * from) + (loop.Right[end] * to);
        }
    }

    /// <summary>Removes the silence after the last echo, and fades the end.</summary>
    private static Sound Trim(Sound sound)
    {
        var end = sound.Length;
        while (end > 1 && Math.Abs(sound.Left[end - 1]) < 0.0008f && Math.Abs(sound.Right[end - 1]) < 0.0008f) end--;
        // Up to 20 ms of the quiet end are kept, so that the fade below falls on them and not on
        // the last audible samples.
        end = Math.Min(sound.Length, end + Sound.Samples(0.02));
        var cut = new Sound(end);
        cut.Add(sound, end, 0, 1, 1);
        var fade = Math.Min(end, Sound.Samples(0.02));
        for (var i = 0; i < fade; i++)
        {
            cut.Left[end - 1 - i] *= (float)i / fade;
            cut.Right[end - 1 - i] *= (float)i / fade;
        }
        return cut;
    }

    /// <summary>Returns a number for a text, which is the same on every machine and in every run.</summary>
    private static int Seed(string text) => text.Aggregate(17, (seed, letter) => unchecked((seed * 31) + letter));
}
