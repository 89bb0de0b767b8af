namespace Nightlore.Engine;

/// <summary>A template file with mistakes, each told with its place: also those of the templates that it uses.</summary>
public sealed class TemplateException(string file, IReadOnlyList<string> mistakes) : Exception(string.Join(Environment.NewLine, mistakes))
{
    public string File { get; } = file;
    public IReadOnlyList<string> Mistakes { get; } = mistakes;

    /// <summary>The rest of the template, to look for others in it.</summary>
    public SceneObject? Readable { get; init; }
}
