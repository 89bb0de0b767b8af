/*
 * Reads a chord name into pitch classes, which repeat every 12 semitones, and finds actual pitches
 * for them. Read splits the name into root, kind and an optional bass. Tone and BassTone count up
 * from a lowest pitch, while Voicing tries each ascending choice of voices within a range and
 * keeps the one with the least cost.
 */
namespace Nightlore.Studio;

/// <summary>A chord by its usual name: <c>Dm9</c>, <c>Bbmaj7</c>, <c>F/A</c>.</summary>
public sealed record Chord(int Bass, int[] Tones)
{
    /// <summary>
    /// Semitones above the root. Their order matters: Cost asks only for the first four, so a fifth
    /// tone, such as the 14 of m9, may be left out.
    /// </summary>
    private static readonly Dictionary<string, int[]> kinds = new()
    {
        [""] = [0, 4, 7],
        ["m"] = [0, 3, 7],
        ["5"] = [0, 7],
        ["6"] = [0, 4, 7, 9],
        ["m6"] = [0, 3, 7, 9],
        ["7"] = [0, 4, 7, 10],
        ["m7"] = [0, 3, 7, 10],
        ["maj7"] = [0, 4, 7, 11],
        ["9"] = [0, 4, 7, 10, 14],
        ["m9"] = [0, 3, 7, 10, 14],
        ["maj9"] = [0, 4, 7, 11, 14],
        ["add9"] = [0, 4, 7, 14],
        ["madd9"] = [0, 3, 7, 14],
        ["sus4"] = [0, 5, 7],
        ["sus2"] = [0, 2, 7],
        ["7sus"] = [0, 5, 7, 10],
        ["9sus"] = [0, 5, 7, 10, 14],
        ["dim"] = [0, 3, 6],
        ["dim7"] = [0, 3, 6, 9],
        ["m7b5"] = [0, 3, 6, 10],
        ["7b9"] = [0, 4, 7, 10, 13],
        ["aug"] = [0, 4, 8],
    };

    public static Chord Read(string name)
    {
        var parts = name.Split('/');
        if (!Pitch.TryReadClass(parts[0], out var root, out var read) || !kinds.TryGetValue(parts[0][read..], out var intervals))
            throw new FormatException($"'{name}' is no chord known here");
        var bass = root;
        if (parts.Length == 2 && !Pitch.TryReadClass(parts[1], out bass, out _))
            throw new FormatException($"'{name}' has no bass tone after its stroke");
        // Tones beyond the octave wrap around: m9 on root 2 gives 2, 5, 9, 0 and 4.
        return new Chord(bass, [.. intervals.Select(interval => (root + interval) % 12)]);
    }

    /// <summary>Returns a tone of the chord, counted upwards from the lowest pitch: tone 0 is the first one that isn't lower.</summary>
    public int Tone(int index, int lowest)
    {
        // Starting one below lets the lowest pitch itself count. With tones 0, 4, 7 and lowest 50,
        // index 0 gives 52, 1 gives 55 and 2 gives 60.
        var pitch = lowest - 1;
        do
        {
            pitch++;
            while (!Tones.Contains(pitch % 12)) pitch++;
        }
        while (index-- > 0);
        return pitch;
    }

    public int BassTone(int lowest) => lowest + ((Bass - (lowest % 12) + 12) % 12);

    /// <summary>Returns the tones of the chord that are the closest to the ones before, so that every inner voice moves little.</summary>
    public int[] Voicing(int[]? before, int lowest, int highest, int count)
    {
        var tones = Enumerable.Range(lowest, highest - lowest + 1).Where(pitch => Tones.Contains(pitch % 12)).ToArray();
        if (tones.Length < count) throw new FormatException($"A range of {highest - lowest} semitones holds no {count} voices");
        // The first chord has none before it, so it is compared with evenly spread voices: four
        // between 48 and 69 give 52, 56, 60 and 64.
        before ??= [.. Enumerable.Range(0, count).Select(i => lowest + ((highest - lowest) * (i + 1) / (count + 1)))];
        var best = tones[..count];
        var bestCost = double.MaxValue;
        var picked = new int[count];
        Search(0, 0);
        return best;

        void Search(int voice, int from)
        {
            if (voice == count)
            {
                var cost = Cost(picked);
                // The search goes on overwriting picked, so the best choice has to be a copy. Of
                // equal costs, the first one found stays.
                if (cost < bestCost) (bestCost, best) = (cost, (int[])picked.Clone());
                return;
            }
            for (var i = from; i < tones.Length; i++)
            {
                picked[voice] = tones[i];
                Search(voice + 1, i + 1);
            }
        }

        double Cost(int[] voices)
        {
            var cost = 0.0;
            for (var i = 0; i < count; i++) cost += Math.Abs(voices[i] - before[i]);
            // Voices less than 3 semitones apart cost extra, and most between the lowest two.
            for (var i = 1; i < count; i++)
                if (voices[i] - voices[i - 1] < 3) cost += i == 1 ? 6 : 2;
            return cost + (3 * Tones.Take(4).Count(tone => !voices.Any(voice => voice % 12 == tone)));
        }
    }
}
