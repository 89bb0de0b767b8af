namespace Nightlore.Engine;

/// <summary>A template file with mistakes, each told with its line.</summary>
public sealed class TemplateException(string file, IReadOnlyList<string> mistakes)
    : Exception(string.Join(Environment.NewLine, mistakes.Select(x => $"{file}{x}")))
{
    public string File { get; } = file;
    public IReadOnlyList<string> Mistakes { get; } = mistakes;
}
