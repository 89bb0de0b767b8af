namespace Brindle;

/// <summary>One binding of one observer to one node. It ends when it is disposed, or with the source.</summary>
public sealed class PropertyBindingState : IDisposable
{
    internal PropertyBindingState(BindingMetadata metadata, IBindingObserver observer) => (Metadata, Observer) = (metadata, observer);

    public BindingMetadata? Metadata { get; private set; }
    public IBindingObserver? Observer { get; private set; }
    public bool IsBound => Metadata is not null;

    public object? GetValue() => Metadata?.GetValue();

    public bool SetValue(object? value) => Metadata?.SetValue(value) ?? false;

    /// <summary>True when the path to the bound value ends with the given path.</summary>
    public bool ContainsPropertyPath(string path)
    {
        var node = Metadata;
        foreach (var part in PropertyPath.Parse(path).Reverse())
        {
            if (node?.Id != part)
                return false;
            node = node.Parent;
        }
        return IsBound;
    }

    public void Dispose()
    {
        Metadata?.Detach(this);
        End();
    }

    internal void End() => (Metadata, Observer) = (null, null);
}
