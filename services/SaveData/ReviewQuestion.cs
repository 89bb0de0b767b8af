using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks now and then whether the player likes the game.</summary>
public sealed class ReviewQuestion(
    PlayTime played, PlayerProfile player, AccountVariables variables, NetworkService network, IPopupFactory popups, TimeService time)
{
    private const string PreferenceKey = "ReviewPromptInitial";
    private const int MinutesBeforeFirst = 30;
    private const long SecondsBetween = 60 * 86400;

    private readonly Host host = Host.Current;

    public GameReviewPromptStatus? Status { get; set; }

    private bool WasAsked => host.Part<Preferences>().HasKey(PreferenceKey) || Status is { ShownInitialPrompt: true };

    /// <summary>First after half an hour of play, then at most once per version and never within sixty days.</summary>
    public bool ShouldShow()
    {
        if (played.Minutes < MinutesBeforeFirst || !variables.IsInitialTutorialDone || Status is { DeclinedToReview: true })
            return false;
        if (!WasAsked)
            return true;
        var last = Status is { LastReviewTime: >= 1 } status ? status.LastReviewTime : player.User?.Created ?? 0;
        return time.NowUTX - last is < 0 or > SecondsBetween && host.Part<ApplicationInfo>().Version != Status?.LastReviewVersion;
    }

    public async Task ShowAsync()
    {
        if (!ShouldShow())
            return;
        var key = WasAsked ? "ReviewPromptRepeatConfirm" : "ReviewPromptConfirm";
        if (await popups.ShowChoicePopupOnTopForKeyAsync(key, key + "Confirm", key + "Cancel") is { } likesIt)
            await popups.ShowPopupOnTopByAddressAsync(likesIt ? "Nightlore.ReviewPromptView" : "Nightlore.FeedbackPromptView");
        else
            NoteAnswer(declined: false);
    }

    /// <summary>The player was asked, and isn't asked again for a while; after declining, never.</summary>
    public void NoteAnswer(bool declined)
    {
        var status = Status ??= new();
        (status.DeclinedToReview, status.ShownInitialPrompt) = (declined, true);
        (status.LastReviewVersion, status.LastReviewTime) = (host.Part<ApplicationInfo>().Version, time.NowUTX);
        network.Do(new FeedbackRequest { Status = status }).ResponseHandling(ResponseHandling.None).FetchAsync<FeedbackResponse>().Forget();
    }
}
