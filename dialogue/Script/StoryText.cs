namespace Nightlore;

/// <summary>A mark inside a line, such as [e=smile]: at one place, or up to its end [/e].</summary>
/// <param name="Position">In the text without its marks.</param>
public sealed record StoryAttribute(string Name, int Position, int Length, IReadOnlyDictionary<string, string> Properties)
{
    /// <summary>The text of a property, such as that of the mark itself under its own name.</summary>
    public string? Find(string property) => Properties.GetValueOrDefault(property);
}

/// <summary>A line as it is shown: its text, for a label that knows tags, and the marks that were in it.</summary>
public sealed record StoryText(string Text, IReadOnlyList<StoryAttribute> Attributes)
{
    public static readonly StoryText Empty = new("", []);

    /// <summary>Places of full stops without a pause.</summary>
    public IReadOnlyList<int> QuietStops { get; init; } = [];

    /// <summary>The text without a leading "Name: " of a known speaker.</summary>
    public string WithoutCharacterName =>
        Text.IndexOf(": ", StringComparison.Ordinal) is var colon and > 0 && StorySpeakers.IsKnown(Text[..colon]) ? Text[(colon + 2)..] : Text;

    public StoryAttribute? Find(string name) => Attributes.FirstOrDefault(x => x.Name == name);

    /// <summary>One text behind the other, with the marks of both.</summary>
    public StoryText Append(StoryText next) =>
        new(Text + next.Text, [.. Attributes, .. next.Attributes.Select(x => x with { Position = x.Position + Text.Length })])
        {
            QuietStops = [.. QuietStops, .. next.QuietStops.Select(x => x + Text.Length)],
        };

    /// <summary>The text without the part that an attribute covers.</summary>
    public StoryText Delete(StoryAttribute attribute)
    {
        var (from, to) = (attribute.Position, attribute.Position + attribute.Length);
        return new(Text.Remove(from, attribute.Length), [.. Attributes.Where(x => x != attribute).Select(Move)]);

        StoryAttribute Move(StoryAttribute x)
        {
            var (start, end) = (Shift(x.Position), Shift(x.Position + x.Length));
            return x with { Position = start, Length = end - start };
        }

        int Shift(int at) => at <= from ? at : Math.Max(at - attribute.Length, from);
    }
}
