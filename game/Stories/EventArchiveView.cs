/*
 * Lists past events and opens the episodes of the one that is pressed. EventArchiveViewModel
 * listens to EventsService and fills the list; a press goes from the list element through its
 * content provider, which has the popup factory, to ArchiveEpisodeSelectionView. That view takes
 * the event as its user object and hands it to its own view model.
 */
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
        // AddListener calls UpdateEvents before it returns, so the list is filled from what the
        // service knows already.
        eventsService.AddListener(UpdateEvents);
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        // Pairs with AddListener; the service would otherwise keep this view model and go on
        // calling it.
        eventsService.RemoveListener(UpdateEvents);
    }

    /// <summary>
    /// A new list every time, so the setter sees a different object and announces the change. A
    /// missing archive gives an empty list.
    /// </summary>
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
    /// <summary>
    /// Does nothing when the element sits in a list with another kind of provider.
    /// </summary>
    [Wired]
    public void ShowEpisodesSelectionArchive() => (ContentProvider as EventFamilyDetailsContentProvider)?.ShowEpisodesSelectionArchive(Item);
}

/// <remarks>User object: the event.</remarks>
public sealed class ArchiveEpisodeSelectionView : UICanvasComponentView<ArchiveEpisodeSelectionViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, EventFamilyDetails family) =>
        popupFactory.ShowPopupOnTopAsync<ArchiveEpisodeSelectionView>(family).Forget();

    /// <summary>
    /// An unlock is paid for in stones, so the amount on screen has to be renewed.
    /// </summary>
    [Wired]
    public void OnEventUnlocked() => ViewModel.UpdateStones();

    [Wired]
    public void OnEventWatched() => ViewModel.UpdateStones();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserObjectOrDefault<EventFamilyDetails>(userObjects, 0));
}
