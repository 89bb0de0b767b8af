using System.Text.RegularExpressions;

namespace Duskmere;

/// <summary>How a neighbour ends and spells what others say in the same words.</summary>
public enum Handwriting
{
    AsWritten,
    WithoutStop,
    Small,
    TrailingOff,
}

/// <summary>
/// What neighbours say in chats is sent as an entry of a table, so that everybody reads it in their own language. The first argument is the neighbour's
/// <see cref="Handwriting"/>, and the others fill the places {1}, {2} and so on.
/// </summary>
public static partial class NeighbourLine
{
    public const string Table = "Talk";

    /// <summary>The entry with the dots of those who trail off.</summary>
    public const string Dots = "Trailing";

    public static string Write(string text, IReadOnlyList<string> arguments, string dots)
    {
        var hand = Enum.TryParse<Handwriting>(arguments.Count > 0 ? arguments[0] : "", out var known) ? known : Handwriting.AsWritten;
        if (text is [.. var words, '.' or '。'])
        {
            // After several sentences, dots would look like a cut text.
            if (hand == Handwriting.TrailingOff && words.IndexOfAny(['.', '。']) < 0)
                text = words + dots;
            else if (hand is Handwriting.WithoutStop or Handwriting.Small)
                text = words;
        }
        if (hand == Handwriting.Small)
            text = text.ToLowerInvariant();
        // All at once, so that nothing in a name is taken for a place.
        return Places().Replace(text, x => int.Parse(x.ValueSpan[1..^1]) is var place && place < arguments.Count ? arguments[place] : "");
    }

    /// <summary>False where another version's text has more places than were sent.</summary>
    public static bool IsFilled(string text, int arguments) => Places().Matches(text).All(x => int.Parse(x.ValueSpan[1..^1]) < arguments);

    [GeneratedRegex(@"\{\d\}")]
    private static partial Regex Places();
}
