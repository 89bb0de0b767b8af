namespace Nightlore.Engine;

/// <summary>Thrown for a template file with mistakes. Lists each with its file and line, including those of the templates that it uses.</summary>
public sealed class TemplateException(string file, IReadOnlyList<string> mistakes) : Exception(string.Join(Environment.NewLine, mistakes))
{
    public string File { get; } = file;
    public IReadOnlyList<string> Mistakes { get; } = mistakes;

    /// <summary>The template as far as it could be read, so that checks can find further mistakes in it.</summary>
    public SceneObject? Readable { get; init; }
}
