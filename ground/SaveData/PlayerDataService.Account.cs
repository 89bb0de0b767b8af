using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the server keeps for this account beside the game itself, and what the player is asked now and then.</summary>
public sealed partial class PlayerDataService
{
    private const string ReviewPromptPreferenceKey = "ReviewPromptInitial";
    private const int MinutesBeforeReview = 30;
    private const long SecondsBetweenReviews = 60 * 86400;

    private Dictionary<int, SubAccount>? subAccounts;

    public TutorialStatus TutorialStatus => TutorialChapters.Read(GetClientVariable(ClientVariable.TutorialStatus, "0"));

    public bool IsInitialTutorialDone => TutorialStatus >= TutorialStatus.EndDone;

    /// <summary>The tour of the first evening has begun, and isn't over.</summary>
    public bool IsBeingShownRound => TutorialStatus is >= TutorialStatus.PrologueDone and < TutorialStatus.EndDone;

    /// <summary>True as long as the player has no name yet.</summary>
    public bool CanShowName() => TutorialStatus < TutorialStatus.NameSet && CustomName.Length == 0;

    public Task<bool> SetSaveClientVariables(
        ClientVariable variable, string value, bool forceSaveLocal = false,
        ResponseHandling responseHandling = ResponseHandling.BlockInput | ResponseHandling.ShowError) =>
        SetSaveClientVariables(new() { [variable] = value }, forceSaveLocal, responseHandling);

    /// <summary>Changes them with the server and in the save; false when the server refused.</summary>
    /// <param name="forceSaveLocal">The save changes first, and stays changed whatever the server says.</param>
    public async Task<bool> SetSaveClientVariables(
        Dictionary<ClientVariable, string> variables, bool forceSaveLocal = false,
        ResponseHandling responseHandling = ResponseHandling.BlockInput | ResponseHandling.ShowError)
    {
        if (forceSaveLocal)
            await SaveAsync();
        var response = await networkService.Do(new AccountsRequest { RestoreCode = RCode, VariablesShard = Shard, Variables = variables })
            .ResponseHandling(responseHandling).FetchAsync<AccountsResponse>();
        var isAccepted = response is { IsErroredOrMaintenance: false };
        if (isAccepted && !forceSaveLocal)
            await SaveAsync();
        return isAccepted;

        Task SaveAsync()
        {
            LocalSaveData?.SetClientVariables(variables);
            return SaveLocalData();
        }
    }

    /// <summary>The player's accounts by shard; none when the server doesn't tell.</summary>
    public async Task<Dictionary<int, SubAccount>?> GetSubAccountsAsync(ResponseHandling responseHandling = ResponseHandling.None, bool forceRefetch = false)
    {
        if (subAccounts is not null && !forceRefetch)
            return subAccounts;
        var response = await networkService.Do(new AccountsRequest { RestoreCode = RCode }).ResponseHandling(responseHandling).FetchAsync<AccountsResponse>();
        return response is { IsErroredOrMaintenance: false } ? subAccounts = response.SubAccounts : null;
    }

    public bool IsNotificationBlocked(NotificationType type) => User?.PushBlocks?.GetValueOrDefault(type) ?? false;

    /// <summary>First after half an hour of play, then at most once per version and never within sixty days.</summary>
    public bool ShouldShowReviewPrompt()
    {
        if (GetPlaytimeMinutes() < MinutesBeforeReview || !IsInitialTutorialDone || GameReviewPromptStatus is { DeclinedToReview: true })
            return false;
        if (!WasAskedForReview)
            return true;
        var last = GameReviewPromptStatus is { LastReviewTime: >= 1 } status ? status.LastReviewTime : User?.Created ?? 0;
        return timeService.NowUTX - last is < 0 or > SecondsBetweenReviews && host.Part<ApplicationInfo>().Version != GameReviewPromptStatus?.LastReviewVersion;
    }

    /// <summary>Something went well. The player is asked at home, where nothing is interrupted.</summary>
    public bool HasReviewMoment { get; set; }

    public async Task ShowReviewPrompt()
    {
        HasReviewMoment = false;
        if (!ShouldShowReviewPrompt())
            return;
        var key = WasAskedForReview ? "ReviewPromptRepeatConfirm" : "ReviewPromptConfirm";
        if (await popupFactory.ShowChoicePopupOnTopForKeyAsync(key, key + "Confirm", key + "Cancel") is { } likesIt)
            await popupFactory.ShowPopupOnTopByAddressAsync(likesIt ? "Nightlore.ReviewPromptView" : "Nightlore.FeedbackPromptView");
        else
            SyncReviewPromptStatus(declined: false);
    }

    /// <summary>The player was asked, and isn't asked again for a while; after declining, never.</summary>
    public void SyncReviewPromptStatus(bool declined)
    {
        var status = GameReviewPromptStatus ??= new();
        (status.DeclinedToReview, status.ShownInitialPrompt) = (declined, true);
        (status.LastReviewVersion, status.LastReviewTime) = (host.Part<ApplicationInfo>().Version, timeService.NowUTX);
        networkService.Do(new FeedbackRequest { Status = status }).ResponseHandling(ResponseHandling.None).FetchAsync<FeedbackResponse>().Forget();
    }

    private Preferences Preferences => host.Part<Preferences>();

    private bool WasAskedForReview => Preferences.HasKey(ReviewPromptPreferenceKey) || GameReviewPromptStatus is { ShownInitialPrompt: true };
}
