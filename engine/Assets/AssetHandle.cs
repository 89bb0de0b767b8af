namespace Nightlore.Engine;

/// <summary>
/// Refers to one load of an asset. Release it once; copies of the handle refer to the same load. A failed load sets the status and throws no exception.
/// </summary>
public readonly struct AssetHandle : IEquatable<AssetHandle>
{
    internal AssetHandle(AssetOperation? operation) => Operation = operation;

    internal AssetOperation? Operation { get; }

    /// <summary>True until all references to the load are released.</summary>
    public bool IsValid => Operation is { IsValid: true };
    public bool IsDone => Operation is { IsDone: true };
    public AssetStatus Status => Operation?.Status ?? AssetStatus.Failed;
    public object? Result => IsValid ? Operation!.Result : null;
    public Exception? Failure => Operation?.Failure;

    /// <summary>Completes with the asset, or with null when the load failed.</summary>
    public Task<object?> Task => Operation?.Task ?? System.Threading.Tasks.Task.FromResult<object?>(null);

    public void WhenDone(Action<AssetHandle> listener)
    {
        var self = this;
        Operation?.WhenDone(() => listener(self));
    }

    public AssetHandle<T> As<T>() where T : class => new(Operation);

    public bool Equals(AssetHandle other) => ReferenceEquals(Operation, other.Operation);

    public override bool Equals(object? other) => other is AssetHandle handle && Equals(handle);

    public override int GetHashCode() => Operation?.GetHashCode() ?? 0;

    public static bool operator ==(AssetHandle a, AssetHandle b) => a.Equals(b);

    public static bool operator !=(AssetHandle a, AssetHandle b) => !a.Equals(b);
}

/// <inheritdoc cref="AssetHandle"/>
public readonly struct AssetHandle<T> : IEquatable<AssetHandle<T>> where T : class
{
    internal AssetHandle(AssetOperation? operation) => Operation = operation;

    internal AssetOperation? Operation { get; }

    public bool IsValid => Operation is { IsValid: true };
    public bool IsDone => Operation is { IsDone: true };
    public AssetStatus Status => Operation?.Status ?? AssetStatus.Failed;
    public T? Result => IsValid ? Operation!.Result as T : null;
    public Exception? Failure => Operation?.Failure;

    public void WhenDone(Action<AssetHandle<T>> listener)
    {
        var self = this;
        Operation?.WhenDone(() => listener(self));
    }

    /// <summary>Waits for the asset. If it is already in memory, it is returned at once.</summary>
    public async Task<T?> WaitAsync()
    {
        if (Operation is { IsDone: false } running)
            await running.Task;
        return Result;
    }

    public static implicit operator AssetHandle(AssetHandle<T> handle) => new(handle.Operation);

    public bool Equals(AssetHandle<T> other) => ReferenceEquals(Operation, other.Operation);

    public override bool Equals(object? other) => other is AssetHandle<T> handle && Equals(handle);

    public override int GetHashCode() => Operation?.GetHashCode() ?? 0;

    public static bool operator ==(AssetHandle<T> a, AssetHandle<T> b) => a.Equals(b);

    public static bool operator !=(AssetHandle<T> a, AssetHandle<T> b) => !a.Equals(b);
}
