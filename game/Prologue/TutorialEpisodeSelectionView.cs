/*
 * Shows a season's episodes as a popup that ignores the global back input; the season, grid and
 * template list go to the view model, whose base class and event updates drive the list.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the season.</remarks>
public sealed class TutorialEpisodeSelectionView : UICanvasComponentView<TutorialEpisodeSelectionViewModel>
{
    [Authored] private GridView grid = null!;
    /// <summary>
    /// The view model loads these once, when the last episode but one is watched, then drops its
    /// list so later updates don't repeat it.
    /// </summary>
    [Authored] private List<string> templatesAhead = [];
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static Task<TutorialEpisodeSelectionView?> ShowAsync(IPopupFactory popupFactory, EventFamilyDetails family) =>
        popupFactory.ShowPopupOnTopAsync<TutorialEpisodeSelectionView>(family);

    public override bool PreventGlobalBackInput() => true;

    [Wired]
    public void Close() => popups.CloseThisPopup(this);

    [Wired]
    public void ChooseServer() => popups.ShowPopupOnTopAsync<ServerSelectionView>().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserObjectOrDefault<EventFamilyDetails>(userObjects, 0), grid, templatesAhead);
}
