using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The past events, whose episodes can still be unlocked.</summary>
public sealed partial class EventArchiveViewModel(EventsService eventsService) : VisualViewModelBase
{
    [ObservableProperty] private List<EventFamilyDetails> archive = [];

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        eventsService.AddListener(UpdateEvents);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        eventsService.RemoveListener(UpdateEvents);
    }

    private void UpdateEvents(EventsServiceResponse state) => Archive = [.. state.Archive ?? []];
}

public sealed class EventArchiveView : UICanvasComponentView<EventArchiveViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

[DefaultListElement(typeof(EventFamilyDetailsElement))]
public sealed class EventFamilyDetailsContentProvider : ListModelContentProvider<EventFamilyDetails>
{
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Initalize(IPopupFactory popups) => popupFactory = popups;

    public void ShowEpisodesSelectionArchive(EventFamilyDetails? family)
    {
        if (family is not null)
            ArchiveEpisodeSelectionView.Show(popupFactory, family);
    }
}

public sealed class EventFamilyDetailsElement : ListElementT<EventFamilyDetails>
{
    [Wired]
    public void ShowEpisodesSelectionArchive() => (ContentProvider as EventFamilyDetailsContentProvider)?.ShowEpisodesSelectionArchive(Item);
}

/// <summary>All episodes of a past event, with their prices.</summary>
public sealed partial class ArchiveEpisodeSelectionViewModel(EventsService eventsService, INLInventoryProvider inventory, StoryPackages packages) : VisualViewModelBase, IFollowsOwned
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

/// <remarks>User object: the event.</remarks>
public sealed class ArchiveEpisodeSelectionView : UICanvasComponentView<ArchiveEpisodeSelectionViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, EventFamilyDetails family) => popupFactory.ShowPopupOnTopAsync<ArchiveEpisodeSelectionView>(family).Forget();

    [Wired]
    public void OnEventUnlocked() => ViewModel.UpdateStones();

    [Wired]
    public void OnEventWatched() => ViewModel.UpdateStones();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<EventFamilyDetails>(userObjects, 0));
}
