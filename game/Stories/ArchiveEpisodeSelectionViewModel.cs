using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>All episodes of a past event, with their prices.</summary>
public sealed partial class ArchiveEpisodeSelectionViewModel(
    EventsService eventsService, INLInventoryProvider inventory, StoryPackages packages) : VisualViewModelBase, IFollowsOwned
{
    [ObservableProperty] private EventFamilyDetails? details;
    [ObservableProperty] private List<EventDetails> episodesDetails = [];

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(ShowUnlockAllButton))]
    private long totalStoneUnlockPrice;

    public bool ShowUnlockAllButton => TotalStoneUnlockPrice > 0;
    public long StonesAmount => inventory.GetAmount(InventoryKeys.TotalStones);

    public void Initialize(EventFamilyDetails? family)
    {
        Details = family;
        eventsService.AddListener(UpdateEvents);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    public void OnOwnedChanged() => UpdateStones();

    public void UpdateStones() => OnPropertyChanged(nameof(StonesAmount));

    private void UpdateEvents(EventsServiceResponse state)
    {
        if (state.Archive is { } archive)
        {
            if (archive.Find(x => x.Name == Details?.Name) is not { } fresh)
                return;
            Details = fresh;
        }
        EpisodesDetails = EventDetails.ToList(Details, state.StoriesWatched, state.StoriesUnlocked);
        TotalStoneUnlockPrice = EpisodesDetails.Where(static x => x.IsLocked).Sum(static x => x.StoneUnlockPrice);
        UpdateStones();
        packages.ShowRewardsAsync(EpisodesDetails).Forget();
    }
}
