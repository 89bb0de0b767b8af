namespace Nightlore.Studio;

/// <summary>A way of speaking, independent of the voice.</summary>
public sealed record Mood
{
    /// <summary>The lowest and the highest number of syllables.</summary>
    public int[] Syllables { get; init; } = [3, 5];

    /// <summary>Seconds for one syllable.</summary>
    public double Pace { get; init; } = 0.14;

    /// <summary>The melody from first to last syllable, in semitones above the speaker's own pitch.</summary>
    public double[] Tune { get; init; } = [0];
    public double Force { get; init; } = 0.7;
    public double Breath { get; init; } = 0.05;

    /// <summary>Whether the lips are closed.</summary>
    public bool Hummed { get; init; }
}

public sealed record Murmurs
{
    public Dictionary<string, Mood> Moods { get; init; } = [];

    /// <summary>For each occasion, the moods of its clips.</summary>
    public OrderedDictionary<string, string[]> Timings { get; init; } = [];
}
