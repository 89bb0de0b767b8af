namespace Nightlore.Engine;

/// <summary>A place in a template file.</summary>
public sealed record TemplateOrigin(string File, int Line, int Column)
{
    public override string ToString() => $"{File}({Line},{Column})";
}

/// <summary>Mistakes of templates that only show while the game runs. Each is logged once, with the line to mend.</summary>
public sealed class TemplateMistakes
{
    private readonly HashSet<string> told = [];

    /// <param name="message">Begins with what is wrong about the component; its name comes before it.</param>
    public void Tell(Component at, string message)
    {
        var text = $"{at.Origin?.ToString() ?? at.SceneObject.Path}: {at.GetType().Name} {message}";
        if (told.Add(text))
            Log.Error(text);
    }
}

/// <summary>Stops what was running for a mistake that <see cref="TemplateMistakes"/> has logged; it isn't logged again.</summary>
public sealed class ToldMistakeException(string message, Exception? inner) : InvalidCastException(message, inner);
