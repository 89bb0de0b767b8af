using System.Globalization;

namespace Nightlore;

/// <summary>A reader's place in a story.</summary>
/// <param name="Edition">The <see cref="StoryProgram.Edition"/>. In another one the place means nothing.</param>
/// <param name="Lines">How many were shown, this one included.</param>
/// <param name="Ways">Which way was taken at each condition and each choice before it.</param>
public sealed record StoryPlace(string Edition, int Lines, string Ways)
{
    /// <summary>None if the text holds no place.</summary>
    public static StoryPlace? Parse(string? text) =>
        text?.Split(' ') is [var edition, var lines, var ways] && int.TryParse(lines, CultureInfo.InvariantCulture, out var count)
            ? new(edition, count, ways) : null;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Edition} {Lines} {Ways}");
}
