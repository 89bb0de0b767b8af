using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells the player when a story's files can't be loaded.</summary>
public abstract partial class DialogueScriptPresenterBase
{
    private const string LoadingErrorKey = "StoryEventLoadingError";
    private const string LoadingErrorRetryKey = "StoryEventLoadingErrorRetry";
    private const string LoadingErrorConfirm = "StoryEventLoadingErrorConfirm";
    private const string LoadingErrorCancel = "StoryEventLoadingErrorCancel";

    /// <summary>Tells the player that a load failed. The loader tries again until the answer is "done".</summary>
    protected async Task<LoadingErrorPromptState> ShowLoadingErrorPromptIfResourcesFailed(LoadingErrorPromptState state)
    {
        var failures = state.RetryCount + 1;
        switch (loadingErrorPromptType)
        {
            case LoadingErrorPromptType.WarnClose:
                PopupFactory.ShowWarningPopupOnTopForKeyAsync(LoadingErrorKey).Forget();
                return state with { Action = LoadingErrorAction.Close, RetryCount = state.MaxRetries };
            case LoadingErrorPromptType.WarnRetry:
                await PopupFactory.ShowWarningPopupOnTopForKeyAsync(LoadingErrorRetryKey, waitForClose: true);
                return state with { Action = LoadingErrorAction.Retry, RetryCount = 0 };
            case LoadingErrorPromptType.ConfirmRetryOrClose when failures >= state.MaxRetries:
                await PopupFactory.ShowWarningPopupOnTopForKeyAsync(LoadingErrorKey, waitForClose: true);
                return state with { Action = LoadingErrorAction.Close, RetryCount = failures };
            case LoadingErrorPromptType.ConfirmRetryOrClose:
                var isRetried = await PopupFactory.ShowConfirmationPopupOnTopForKeyAsync(LoadingErrorKey, LoadingErrorConfirm, LoadingErrorCancel);
                return state with { Action = isRetried ? LoadingErrorAction.Retry : LoadingErrorAction.Close, RetryCount = failures };
            default:
                return state with { Action = LoadingErrorAction.None };
        }
    }
}
