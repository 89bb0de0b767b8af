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

    public void Dispose()
    {
        Metadata?.Detach(this);
        End();
    }

    internal void End() => (Metadata, Observer) = (null, null);
}
