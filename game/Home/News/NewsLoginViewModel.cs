using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NewsLoginViewModel(
    IPopupFactory popupFactory, INetworkService networkService, PackageService packageService, IModelMultiContainerProvider catalogue,
    PlayerDataService playerData, HomeChoice homeChoice, LoginNews loginNews, ILogger logger, ChibiService chibiService)
    : VisualViewModelBase
{
    /// <summary>Toasts that wait until the popup is closed: they would cover the character's face.</summary>
    private const NotificationOverlayType LaterToasts = NotificationOverlayType.ServerNotification | NotificationOverlayType.MissionClaimed;

    private List<string> tracksWithPendingRewards = [];
    private bool beginnerTrack;
    private bool hasFailed;

    [ObservableProperty] private List<NewsItemDetails>? news;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(TitleKey), nameof(GreetingKey))] private LoginBonusDetails? consecutiveLoginDetails;
    [ObservableProperty] private int currentDay;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ClaimedToday), nameof(ButtonKey))] private PackagePayout? loginPayout;
    [ObservableProperty] private bool isDoingRequest;

    /// <summary>A present waits.</summary>
    public bool ClaimedToday => LoginPayout is not null;

    /// <summary>The button claims a waiting present; without one it only closes.</summary>
    public string ButtonKey => ClaimedToday ? "UI/LoginBonusTake" : "UI/Close";

    /// <summary>Home's character, shown above the news.</summary>
    public Monster? Companion => homeChoice.IsMenuShowCard ? homeChoice.MenuCardMob : homeChoice.MenuCharacterMob;
    public string TitleKey => $"UI/LoginTitle{Night}";
    public string GreetingKey => $"UI/LoginGreeting{Night}";

    /// <summary>The titles of the first week count the nights; later weeks have other ones.</summary>
    private string Night => $"{(loginNews.LoginBeginner ? "" : "Again")}{loginNews.LoginClaimIndex}";

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        SendMessage(NotificationBlockMessage.Block(LaterToasts));
    }

    public void Initialize()
    {
        if (loginNews.News is { } known)
            News = [.. known.Values.Select(x => new NewsItemDetails(x)).OrderByDescending(x => x.Arrange)];
    }

    public async Task InitializeSevenDayTrack(List<LoginPackage>? packages, PackagePayout? payout, int? claimIndex)
    {
        try
        {
            LoginPayout = payout ?? loginNews.LoginPayout;
            ConsecutiveLoginDetails =
                await GetTracksAsync(packages ?? loginNews.NextSevenPackages ?? [], payout, claimIndex ?? loginNews.LoginClaimIndex, Leaving);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            logger.LogException(e);
        }
    }

    public async Task<LoginBonusDetails> GetTracksAsync(List<LoginPackage> packages, PackagePayout? payout, int claimIndex, CancellationToken cancel)
    {
        tracksWithPendingRewards = [.. packages.Select(x => x.Pkg)];
        beginnerTrack = packages.Exists(x => x.Beginner);
        var details = new LoginBonusDetails();
        for (var i = 0; i < tracksWithPendingRewards.Count; i++)
        {
            var day = new LoginBonusItem(i + 1, i + 1 < claimIndex || i + 1 == claimIndex && !ClaimedToday, tracksWithPendingRewards[i], 100);
            var rows = PackageItemDataContentProvider.ProcessPackagePayout(await packageService.GetPackageAsync(day.Name, ResponseHandling.ShowError),
                catalogue, dupeMobsToAwkToken: true);
            if (cancel.IsCancellationRequested)
                return details;
            var icons = await LoadAssetAssetDictionaryAsync<Sprite>(rows.Select(IconOf).OfType<string>());
            if (cancel.IsCancellationRequested)
                return details;
            foreach (var row in rows)
            {
                day.RewardIcons.Add(IconOf(row) is { } icon ? icons.GetValueOrDefault(icon) : null);
                day.Names.Add(row.ItemName ?? "");
                day.Quantities.Add(row.Quantity);
                day.PackageItems.Add(row);
            }
            details.Bonus.Add(day);
        }
        (details.IsBeginnerTrack, details.ClaimIndex) = (beginnerTrack, claimIndex);
        details.IsClaimed = CurrentDay >= claimIndex || payout is null;
        CurrentDay = claimIndex;
        return details;
    }

    /// <summary>Characters are shown as small figures, without the background of their portrait.</summary>
    private static string? IconOf(PackageItemData row) => row is ModelPackageItemData { Model: Monster somebody } ? somebody.ChibiThumbnail : row.Icon;

    /// <summary>Claims a waiting present, then closes. After a failed claim the next press closes, and the present stays.</summary>
    public async Task LeaveAsync(NewsLoginView view)
    {
        if (IsDoingRequest)
            return;
        if (ClaimedToday && !hasFailed)
        {
            IsDoingRequest = true;
            try
            {
                hasFailed = !await ClaimAllAsync();
            }
            catch (Exception e)
            {
                hasFailed = true;
                logger.LogException(e);
            }
            finally
            {
                IsDoingRequest = false;
            }
            if (hasFailed)
            {
                loginNews.IsPutOff = true;
                await popupFactory.ShowWarningPopupOnTopForKeyAsync("UI/LoginBonusWaits");
                return;
            }
        }
        await popupFactory.CloseThisPopupAsync(view);
    }

    public async Task PlayLoginBonusVoice()
    {
        if (Companion?.SystemVoiceName is { } voice)
            await chibiService.PlayRandomVoiceForTimingAsync(voice, ChibiVoiceTiming.LoginBonusGained, this, stopExistingVoices: true);
    }

    public override void OnViewModelDestroyed()
    {
        SendMessage(NotificationBlockMessage.Unblock(LaterToasts));
        base.OnViewModelDestroyed();
    }

    private async Task<bool> ClaimAllAsync()
    {
        var request = new LoginBonusClaimRequest { TrackPosition = loginNews.LoginClaimIndex - 1, Beginner = loginNews.LoginBeginner };
        var response = await networkService.Do(request).ResponseHandling(ResponseHandling.BlockInput).FetchAsync<LoginBonusClaimResponse>();
        var payout = response?.LoginPayout;
        if (response?.ExpectedErrorKey == APIExceptionConstants.ALREADY_CLAIMED)
        {
            // The answer to an earlier claim was lost: the player already has the present, but this game doesn't know it yet.
            if (!await playerData.SyncAsync())
                return false;
            payout = loginNews.LoginPayout;
        }
        else if (response is not { IsErroredOrMaintenance: false })
            return false;
        loginNews.ClaimLoginPayout();
        LoginPayout = null;
        if (payout is not null && await RewardsLootView.ShowAsync(popupFactory, payout) is { } rewards)
            await rewards.WaitForExitAsync();
        return true;
    }
}
