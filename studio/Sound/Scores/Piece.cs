using System.Text.Json.Serialization;

namespace Nightlore.Studio;

/// <summary>A piece of music or a sound, as it stands in <c>content/music</c>.</summary>
public sealed record Piece
{
    public string Title { get; init; } = "";
    public double Tempo { get; init; } = 60;
    public double Beats { get; init; } = 4;

    /// <summary>Names of sections, in order. What has a loop is written as a loop without a seam; its intro is a file of its own.</summary>
    public string Intro { get; init; } = "";
    public string Loop { get; init; } = "";

    /// <summary>Sections played once, with the room's echo after them.</summary>
    public string Once { get; init; } = "";

    /// <summary>A piece with an intro that begins under this one's last echo, so that its loop can follow.</summary>
    public string Into { get; init; } = "";

    /// <summary>Loudness in decibels below full scale; for short sounds the highest peak instead.</summary>
    public double Loudness { get; init; } = -20;
    public double Room { get; init; } = 2.4;
    public double Quality { get; init; } = 0.4;
    public bool Mono { get; init; }
    public OrderedDictionary<string, Part> Parts { get; init; } = [];

    /// <summary>Section name to part name to a line of notes; <c>chords</c> holds the harmony and <c>like</c> another section to start from.</summary>
    public Dictionary<string, Dictionary<string, string>> Sections { get; init; } = [];
}

/// <summary>Who plays, how loud in decibels, where between left (-1) and right (1), and how much of the room is heard.</summary>
public sealed record Part
{
    public string Instrument { get; init; } = "";
    public double Level { get; init; }
    public double Pan { get; init; }
    public double Space { get; init; } = 0.25;

    /// <summary>How far, in seconds, notes stray from the beat.</summary>
    public double Loose { get; init; } = 0.006;

    [JsonIgnore] public float Gain => (float)Math.Pow(10, Level / 20);
}
