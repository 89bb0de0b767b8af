using Nightlore.Engine;

namespace Brindle;

/// <summary>The root of a source's bindings: it holds the view model of a view, or the component itself.</summary>
public sealed class SourceBindingMetadata() : BindingMetadata(PropertyPathPart.Member(""), null), IDisposable
{
    /// <summary>The component that owns the bindings.</summary>
    public Component? Container { get; set; }

    public override Type? BindingType => Target?.GetType();

    public override string Path => $"{Container?.ToString() ?? "a source without component"}: ";

    /// <summary>
    /// Binds an observer, which receives the current value before this returns; there may be none yet. A former binding of the observer ends.
    /// </summary>
    /// <exception cref="FormatException">The path is malformed.</exception>
    public PropertyBindingState? Bind(string path, IBindingObserver? observer)
    {
        if (observer is null)
            return null;
        var node = FindBindingMetadata(path);
        observer.Handle?.Dispose();
        var state = new PropertyBindingState(node, observer);
        node.Attach(state);
        observer.OnBoundToState(state);
        observer.SendChange();
        return state;
    }

    public BindingMetadata FindBindingMetadata(string path)
    {
        BindingMetadata node = this;
        foreach (var part in PropertyPath.Parse(path))
            node = node.GetOrCreate(part);
        return node;
    }

    public void Dispose()
    {
        Container = null;
        End();
    }
}
