namespace Nightlore;

/// <summary>The messages for players when a story's assets can't be loaded.</summary>
public enum LoadingErrorPromptType
{
    None = 0,

    /// <summary>A warning; the story closes.</summary>
    WarnClose = 1,

    /// <summary>A warning; then it is tried again, until it works.</summary>
    WarnRetry = 2,

    /// <summary>The player chooses, as often as the caller allows.</summary>
    ConfirmRetryOrClose = 3,
}

public enum LoadingErrorAction
{
    None = 0,
    Close = 1,
    Retry = 2,
}

public readonly record struct LoadingErrorPromptState(LoadingErrorAction Action, int RetryCount, int MaxRetries)
{
    public bool IsDone => Action != LoadingErrorAction.Retry || RetryCount >= MaxRetries;
}
