using System.Text.Json.Serialization;

namespace Nightlore.Studio;

/// <summary>A piece of music or a sound, as described in <c>content/music</c>.</summary>
public sealed record Piece
{
    public string Title { get; init; } = "";
    public double Tempo { get; init; } = 60;
    public double Beats { get; init; } = 4;

    /// <summary>Names of sections, in order. The loop can be repeated without a gap. The intro before it is a separate file.</summary>
    public string Intro { get; init; } = "";
    public string Loop { get; init; } = "";

    /// <summary>Names of sections that are played once, with the echo after them.</summary>
    public string Once { get; init; } = "";

    /// <summary>The name of a piece whose intro begins during the last echo of this one, so that its loop can follow.</summary>
    public string Into { get; init; } = "";

    /// <summary>Loudness in decibels below full scale; for short sounds the highest peak instead.</summary>
    public double Loudness { get; init; } = -20;
    public double Room { get; init; } = 2.4;
    public double Quality { get; init; } = 0.4;
    public bool Mono { get; init; }
    public OrderedDictionary<string, Part> Parts { get; init; } = [];

    /// <summary>
    /// The lines of notes, by section and part. <c>chords</c> contains the harmony, and <c>like</c> names another section whose lines are used too.
    /// </summary>
    public Dictionary<string, Dictionary<string, string>> Sections { get; init; } = [];
}

/// <summary>A part: its instrument, its loudness in decibels, its position between left (-1) and right (1), and the strength of its echo.</summary>
public sealed record Part
{
    public string Instrument { get; init; } = "";
    public double Level { get; init; }
    public double Pan { get; init; }
    public double Space { get; init; } = 0.25;

    /// <summary>The greatest deviation of notes from the beat, in seconds.</summary>
    public double Loose { get; init; } = 0.006;

    [JsonIgnore] public float Gain => (float)Math.Pow(10, Level / 20);
}
