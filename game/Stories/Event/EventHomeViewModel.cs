using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The running event: how far the player is, what comes next, and the ways to all of its screens.</summary>
public sealed partial class EventHomeViewModel(
    IPopupFactory popupFactory, EventsService eventsService, Refills refills, IModelMultiContainerProvider catalogue, StoryPackages storyPackages,
    INLInventoryProvider inventory, INetworkService network) : StaminaViewModelBase(refills)
{
    private const int StepsShown = 5;

    /// <summary>Of the map's five places, the one of the next floor.</summary>
    private const int PlaceOfNext = 3;
    private const int HelpersShown = 6;

    [ObservableProperty]
    [NotifyPropertyChangedFor(
        nameof(CurrentPoints), nameof(Countdown), nameof(FeaturedRewards), nameof(IsPlayable), nameof(EpisodesDetails), nameof(Steps),
        nameof(StepsAmount), nameof(Course), nameof(Helpers),
        nameof(PointsMissing), nameof(StationTitleKey), nameof(StationLineKey), nameof(StationPoints), nameof(IsRewardReady))]
    private ActiveEventFamilyDetails? details;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasUnread))]
    private List<EventDetails> episodesDetails = [];

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasNextReward))]
    private PackagePayout? nextReward;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(PointsMissing), nameof(IsRewardReady))]
    private long pointsForNextReward;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsPlayable))]
    private bool isReady;

    /// <summary>The player's place in the ranking; 0 without points.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(HasRank))]
    private long lastRank;

    public long CurrentPoints => Math.Max(0, Details?.CurrentPoints ?? 0);

    /// <summary>When it ends, in Unix seconds.</summary>
    public long Countdown => Details?.SoftStop ?? 0;
    public bool HasNextReward => NextReward is not null;
    public long PointsMissing => Math.Max(0, PointsForNextReward - CurrentPoints);
    public bool IsRewardReady => HasNextReward && PointsMissing == 0;
    public bool HasUnread => EpisodesDetails.Exists(static x => x.New);
    public bool HasRank => LastRank > 0;
    public bool IsPlayable => Details?.IsPlayable != false && IsReady;

    /// <summary>Things that make people come, of any catalogue.</summary>
    public PackagePayout FeaturedRewards => FeaturedRewardsOf(Details, catalogue);

    /// <summary>The rewards around the next one.</summary>
    public List<EventStep> Steps => StepsOf(Details);

    /// <summary>How far the bar is filled. All steps are equally wide.</summary>
    public float StepsAmount => AmountOf(Steps, CurrentPoints, PointsBefore);

    /// <summary>Three floors behind the next one, and one ahead.</summary>
    public List<EventStation> Course =>
        [.. Enumerable.Range(0, StepsShown).Select(x => (Details?.StoryFloor ?? 0) + 1 + x - PlaceOfNext)
            .Select((x, i) => new EventStation(x, i < PlaceOfNext, i == PlaceOfNext))];

    /// <summary>The floors are named after the episodes, again and again.</summary>
    public string? StationTitleKey => Station is null ? null : "Title" + Station;
    public string? StationLineKey => Station is null ? null : Details!.StoryFloor < Details.TotalEvents ? Station + "Subtitle" : "EventCourseAgain";

    /// <summary>The reward for winning the next floor.</summary>
    public int StationPoints => Tables.EventPoints((Details?.StoryFloor ?? 0) + 1);

    public List<BonusItemData> Helpers => [.. (Details?.BonusMobs(catalogue, inventory) ?? []).Take(HelpersShown)];

    private string? Station => Details is { TotalEvents: > 0 } family ? family.Events[(int)(family.StoryFloor % family.TotalEvents)].Name : null;
    private long PointsBefore => Steps.FirstOrDefault() is { } first ? Details!.PointRewards.Keys.Where(x => x < first.Points).DefaultIfEmpty().Max() : 0;

    public static List<EventStep> StepsOf(ActiveEventFamilyDetails? family)
    {
        if (family is null)
            return [];
        var all = family.PointRewards.Keys.Order().ToList();
        var next = all.FindIndex(x => x > family.CurrentPoints);
        var first = Math.Clamp((next < 0 ? all.Count : next) - PlaceOfNext, 0, Math.Max(0, all.Count - StepsShown));
        return [.. all.Skip(first).Take(StepsShown)
            .Select((x, i) => new EventStep(x, family.PointsRewardsClaimed?.Contains(x) == true, x <= family.CurrentPoints, first + i == next))];
    }

    public static float AmountOf(List<EventStep> steps, long points, long before)
    {
        var filled = 0f;
        foreach (var step in steps)
        {
            if (points < step.Points)
                return (filled + Math.Clamp((points - before) / (float)(step.Points - before), 0, 1)) / steps.Count;
            (filled, before) = (filled + 1, step.Points);
        }
        return steps.Count == 0 ? 0 : 1;
    }

    /// <summary>Each name as the first kind of thing that it names; unknown ones are left out.</summary>
    public static PackagePayout FeaturedRewardsOf(ActiveEventFamilyDetails? family, IModelMultiContainerProvider catalogue)
    {
        var payout = new PackagePayout();
        foreach (var name in family?.FeaturedRewards ?? [])
        {
            switch (catalogue.Find(name))
            {
                case Monster: payout.AddMob(name); break;
                case PostCard: payout.AddPostCards(name); break;
                case Accessory: payout.AddAccessory(name); break;
                case SubAccessory: payout.AddSubAccessory(name); break;
                case Gem: payout.AddGems(name, 1); break;
                case Spirit: payout.AddSpirit(name); break;
            }
        }
        return payout;
    }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        ReadRankAsync().Forget();
        eventsService.AddListener(UpdateEvents);
        LoadDetailsAsync().Forget();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        ReadRankAsync().Forget();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    public void OpenRewards()
    {
        if (Details is not null)
            EventRewardsView.Show(Details, popupFactory);
    }

    public void OpenStageSelection() => EventStageSelectionView.Show(popupFactory);

    public void OpenRankings()
    {
        if (Details is not null)
            EventRankingsView.Show(Details, popupFactory);
    }

    public void OpenBonus()
    {
        if (Details is not null)
            EventStageBonusView.Show(Details, popupFactory);
    }

    public void OpenStorySelection(Action onClosed) => EventStorySelectionView.Show(onClosed, popupFactory);

    private async Task LoadDetailsAsync()
    {
        IsReady = false;
        IsReady = await eventsService.InitializeActiveEventDetailsAsync(force: false);
    }

    private async Task ReadRankAsync()
    {
        if (await network.Do(EventRankingsViewModel.CreateRequest()).AskQuietly().FetchGoodAsync<LeaderboardResponse>() is { } answer)
            LastRank = answer.MyUserRow?.InternalRankIndex ?? 0;
    }

    private void UpdateEvents(EventsServiceResponse state)
    {
        if (Details is not null && Details.Name != state.ActiveEventFamilyDetails?.Name)
            popupFactory.ShowWarningPopupOnTopAsync("UI/OutOfDateEvent", "UI/OutOfDateEventContent").Forget();
        var isNewRun = Details is not null && Details.Start != state.ActiveEventFamilyDetails?.Start;
        // A copy is a new value, so that everything computed from it is updated.
        Details = state.ActiveEventFamilyDetails?.Copy();
        EpisodesDetails = EventDetails.ToList(Details, state.StoriesWatched);
        FindNextRewardAsync().Forget();
        if (isNewRun)
            LoadDetailsAsync().Forget();
    }

    /// <summary>The lowest that was not taken, reached or not.</summary>
    private async Task FindNextRewardAsync()
    {
        var next = (Details?.PointRewards ?? []).Where(x => Details!.PointsRewardsClaimed?.Contains(x.Key) != true).OrderBy(static x => x.Key).FirstOrDefault();
        if (next.Value is not { } name)
        {
            (NextReward, PointsForNextReward) = (null, 0);
            return;
        }
        if ((await storyPackages.GetAsync([name])).GetValueOrDefault(name) is { } payout)
            (NextReward, PointsForNextReward) = (payout, next.Key);
    }
}
