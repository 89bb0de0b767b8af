using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Unreadable text: words and paragraphs of random letters.</summary>
public static class RandomTextGenerator
{
    private const string Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789,.!?";

    public static string RandomString(int length, bool addSpace, bool addParagraph) => RandomString(length, new Random(), addSpace, addParagraph);

    public static string RandomString(int length, int seed, bool addSpace, bool addParagraph) => RandomString(length, new Random(seed), addSpace, addParagraph);

    /// <summary>The same seed gives the same text, as long as the game runs.</summary>
    public static string RandomString(int length, string? seed, bool addSpace, bool addParagraph) =>
        RandomString(length, (seed ?? "").GetHashCode(StringComparison.Ordinal), addSpace, addParagraph);

    public static string RandomString(int length, Random random, bool addSpace, bool addParagraph)
    {
        var text = random.GetItems<char>(Alphabet, length);
        if (!addSpace || length == 0)
            return new(text);

        var (words, paragraph) = (0, 0);
        for (var at = 0; at < length; words++)
        {
            if (addParagraph && words >= paragraph)
            {
                paragraph = random.Next(50, 100);
                if (at > 0)
                    text[at - 1] = '\n';
                text[at] = '\t';
                words = 0;
            }
            at += random.Next(3, 8);
            if (at < length)
                text[at] = ' ';
        }
        return new(text);
    }
}

/// <summary>Shows unreadable text in place of a bound one, always the same for the same text.</summary>
public sealed class RandomTextGeneratorTextEvent : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_BindAddress = new();
    [Authored] private int textLength = 750;
    [Authored] private Label textLabel = null!;
    [Authored] public bool generateWhenNullOrEmpty;

    protected override PropertyBindingReference<string> Reference => m_BindAddress;

    protected override void OnValue(string? value)
    {
        if (generateWhenNullOrEmpty || !string.IsNullOrEmpty(value))
            textLabel.Text = RandomTextGenerator.RandomString(textLength, value, addSpace: true, addParagraph: true);
    }
}
