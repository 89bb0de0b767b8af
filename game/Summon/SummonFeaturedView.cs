/*
 * Shows a list of characters in a popup: Show passes the list as the only user object, and
 * OnViewInitialize stores it in the view model, whose generated property announces the change.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class SummonFeaturedViewModel : VisualViewModelBase
{
    [ObservableProperty] private List<MonsterInstanceDetails> featured = [];
}

/// <summary>The rarest characters of a banner.</summary>
/// <remarks>User objects: the characters.</remarks>
public sealed class SummonFeaturedView : UICanvasComponentView<SummonFeaturedViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, List<MonsterInstanceDetails> characters) =>
        popupFactory.ShowPopupOnTopAsync<SummonFeaturedView>(characters).Forget();

    /// <summary>
    /// A missing list becomes an empty one, so Featured isn't set to null.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Featured = GetUserObjectOrDefault<List<MonsterInstanceDetails>>(userObjects, 0) ?? [];
}
