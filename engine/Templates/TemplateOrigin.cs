namespace Nightlore.Engine;

/// <summary>A place in a template file.</summary>
public sealed record TemplateOrigin(string File, int Line, int Column)
{
    public override string ToString() => $"{File}({Line},{Column})";
}

/// <summary>Logs mistakes of templates that only show while the game runs: each once, with the line to correct.</summary>
public sealed class TemplateMistakes
{
    private readonly HashSet<string> told = [];

    /// <param name="message">What is wrong, as the rest of a sentence that begins with the component's name.</param>
    public void Tell(Component at, string message)
    {
        var text = $"{at.Origin?.ToString() ?? at.SceneObject.Path}: {at.GetType().Name} {message}";
        if (told.Add(text))
            Log.Error(text);
    }
}

/// <summary>Thrown to stop the running code after a mistake that <see cref="TemplateMistakes"/> has already logged, so that it isn't logged again.</summary>
public sealed class ToldMistakeException(string message, Exception? inner) : InvalidCastException(message, inner);
