using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LoginPopupsViewModel(
    NetworkCacheTimestampService cachedLists, EventsService events, INLInventoryProvider inventory,
    IModelMultiContainerProvider catalogue) : VisualViewModelBase
{
    /// <summary>Null until the server has answered.</summary>
    public List<BannerDetails>? Banners { get; private set; }
    public List<MainStoryEventFamilyDetails>? Seasons { get; private set; }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        cachedLists.RefreshAll(forced: false);
        cachedLists.AddListener<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, UpdateBanners, doRequest: true);
        events.AddListener(UpdateEvents);
    }

    public override void OnExited()
    {
        base.OnExited();
        cachedLists.RemoveListener<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, UpdateBanners);
        events.RemoveListener(UpdateEvents);
    }

    private void UpdateBanners(BannersResponse response) => Banners = [.. (response.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventory))];

    private void UpdateEvents(EventsServiceResponse state) => Seasons = state.Seasons;
}

/// <summary>
/// Runs the popups between the start and home: news with the day's present, new banners, new seasons, the war of the schools.
/// Closes itself after the last one, or when one fails.
/// </summary>
/// <remarks>User objects: whether it ends after the news; whether the player is at home already, where only banners and seasons follow.</remarks>
public sealed class LoginPopupsView : UICanvasComponentView<LoginPopupsViewModel>
{
    /// <summary>How long the sequence waits for the banners.</summary>
    private const double MostSecondsForBanners = 5;

    /// <summary>From then on the way home keeps the picture by itself.</summary>
    private const float SecondsUntilHomeLoads = 0.1f;

    [Authored] private SceneObject ground = null!;
    [Inject] private PopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;
    [Inject] private LoginNews news = null!;
    [Inject] private ScheduleAdPopupsService schedule = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ground.SetActive(!GetUserObjectOrDefault<bool>(userObjects, 1));

    protected override void OnViewEnter(object?[]? userObjects) =>
        GreetAsync(GetUserObjectOrDefault<bool>(userObjects, 0), GetUserObjectOrDefault<bool>(userObjects, 1)).Forget();

    private async Task GreetAsync(bool skipShowcase, bool isAtHome)
    {
        try
        {
            if (!isAtHome && news.NextSevenPackages is not null && await navigation.NavigateAsync("NewsLogin") is { } board)
                await board.WaitForExitAsync();
            if (skipShowcase)
                return;
            var latest = Host.Time.UnscaledSeconds + MostSecondsForBanners;
            await Wait.Until(() => ViewModel.Banners is not null || Host.Time.UnscaledSeconds > latest, DestroyToken);
            await schedule.StartShowCasePopupAsync(ViewModel.Banners);
            await schedule.StartStoryShowCasePopupAsync(ViewModel.Seasons);
            if (!isAtHome)
                await schedule.StartClusterInvitationPopUpAsync();
        }
        finally
        {
            // Without it, the window would be black until home has loaded.
            using var picture = isAtHome ? null : popups.KeepPicture();
            await popups.CloseThisPopupAsync(this);
            await Wait.Seconds(SecondsUntilHomeLoads);
        }
    }
}
