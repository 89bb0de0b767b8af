/*
 * Shows the seasons of the main story as a list and opens the episodes of the one pressed. Presses
 * on an element go through its content provider, which has the popup factory; the wish not to
 * scroll goes up to the view and on to its view model.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class SeasonStoryView : UICanvasComponentView<SeasonStoryViewModel>
{
    [Authored] private GridView gridView = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    [Wired]
    public void SkipScrollOnReturn() => ViewModel.SkipScrollOnReturn = true;

    [Wired]
    public void ShowCommentsPopup() => ViewModel.ShowCommentsPopup();

    /// <summary>
    /// The view model scrolls the list itself, so it is given the grid.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(gridView);
}

[DefaultListElement(typeof(MainStoryEventFamilyDetailsElement))]
public sealed class MainStoryEventFamilyDetailsContentProvider : ListModelContentProvider<MainStoryEventFamilyDetails>
{
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Initalize(IPopupFactory popups) => popupFactory = popups;

    public void ShowEpisodesSelection(MainStoryEventFamilyDetails? season)
    {
        // An element without a season opens nothing.
        if (season is not null)
            EpisodeSelectionView.Show(popupFactory, season);
    }
}

public sealed class MainStoryEventFamilyDetailsElement : ListElementT<MainStoryEventFamilyDetails>
{
    [Wired]
    public void ShowEpisodesSelection() => (ContentProvider as MainStoryEventFamilyDetailsContentProvider)?.ShowEpisodesSelection(Item);

    /// <summary>
    /// Does nothing when no SeasonStoryView is found above the element.
    /// </summary>
    [Wired]
    public void SkipScrollOnReturn() => SceneObject.GetComponentInParent<SeasonStoryView>()?.SkipScrollOnReturn();
}
