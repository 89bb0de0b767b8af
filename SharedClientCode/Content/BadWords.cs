namespace Duskmere;

/// <summary>Offensive words of one language.</summary>
/// <param name="list">One word on each line.</param>
public sealed class BadWords(string language, string list)
{
    private readonly string[] words = list.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries);

    /// <summary>These languages are written without spaces, so a word may be anywhere in a text.</summary>
    private readonly bool findsInside = language is ['j', 'a', ..] or ['z', 'h' or 't', ..];

    public bool IsIn(string text) => text.Split(' ').Any(part => Find(part) is not null);

    /// <summary>The word that a part between two spaces is, or holds.</summary>
    public string? Find(string part)
    {
        foreach (var word in words)
        {
            if (word.Equals(part, StringComparison.OrdinalIgnoreCase))
                return word;
        }
        foreach (var word in findsInside ? words : [])
        {
            if (part.Contains(word, StringComparison.OrdinalIgnoreCase))
                return word;
        }
        return null;
    }
}
