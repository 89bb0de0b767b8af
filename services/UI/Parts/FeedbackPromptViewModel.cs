using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class FeedbackPromptViewModel(
    INetworkService networkService, IPopupFactory popupFactory, IShellPlayer player, ITimeService timeService) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasAnswer))] private int commentLength;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasAnswer))] private bool isTicked;

    public bool HasAnswer => IsTicked || CommentLength > 0;

    public async Task SendFeedbackAsync(IVisualBase view, bool fb1, bool fb2, bool fb3, bool fb4, string comment)
    {
        var request = new FeedbackRequest { FeedbackOne = fb1, FeedbackTwo = fb2, FeedbackThree = fb3, FeedbackFour = fb4, Comment = comment };
        if (await networkService.Do(request).FetchGoodAsync<FeedbackResponse>() is null)
            return;
        SyncReviewPromptStatus();
        await popupFactory.ShowWarningPopupOnTopForKeyAsync("FeedbackSent");
        await popupFactory.CloseThisPopupAsync(view);
    }

    /// <summary>Asks before a written text is dropped.</summary>
    public async Task GoBackAsync(IVisualBase view)
    {
        if (CommentLength == 0 || await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("TextDiscard", "GuildBulletinDiscardConfirm",
            "GuildBulletinDiscardCancel", kind: QuestionKind.Loss))
        {
            await CloseAsync(view);
        }
    }

    public Task CloseAsync(IVisualBase view)
    {
        SyncReviewPromptStatus();
        return popupFactory.CloseThisPopupAsync(view);
    }

    /// <summary>Records that the player was asked, so that the question doesn't return soon.</summary>
    private void SyncReviewPromptStatus()
    {
        var status = player.GameReviewPromptStatus ??= new();
        (status.ShownInitialPrompt, status.DeclinedToReview) = (true, true);
        (status.LastReviewVersion, status.LastReviewTime) = (Host.Current.Part<ApplicationInfo>().Version, timeService.NowUTX);
        networkService.Do(new FeedbackRequest { Status = status }).ResponseHandling(ResponseHandling.None).FetchAsync<FeedbackResponse>().Forget();
    }
}
