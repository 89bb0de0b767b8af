namespace Nightlore.Engine;

public enum AssetStatus
{
    None,
    Succeeded,
    Failed,
}

/// <summary>One load, shared by all callers that requested the asset. Valid until the last of them releases it.</summary>
internal sealed class AssetOperation(string key)
{
    private readonly TaskCompletionSource<object?> done = new();
    private Action? listeners;

    public string Key { get; } = key;
    public int References { get; set; } = 1;
    public AssetStatus Status { get; private set; }
    public object? Result { get; private set; }
    public Exception? Failure { get; private set; }

    /// <summary>The work on another thread, for assets that come from files.</summary>
    public Task<object>? Reading { get; set; }

    /// <summary>Called after the last reference was released.</summary>
    public Action? Unload { get; set; }
    public bool IsValid => References > 0;
    public bool IsDone => Status != AssetStatus.None;
    public Task<object?> Task => done.Task;

    public void WhenDone(Action listener)
    {
        if (IsDone)
            listener();
        else
            listeners += listener;
    }

    public void Succeed(object result) => Finish(AssetStatus.Succeeded, result, null);

    public void Fail(Exception failure) => Finish(AssetStatus.Failed, null, failure);

    private void Finish(AssetStatus status, object? result, Exception? failure)
    {
        (Status, Result, Failure) = (status, result, failure);
        done.SetResult(result);
        listeners?.Tell($"the load of '{Key}'");
        listeners = null;
    }
}
