namespace Nightlore.Engine;

/// <summary>A text file of the content, such as JSON.</summary>
public sealed record TextAsset(string Name, string Text);

/// <summary>Data that a feature loads by address, such as a compiled story.</summary>
public abstract class DataAsset
{
    public string Name { get; set; } = "";
}
