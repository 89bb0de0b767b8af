using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a postcard, owned or not. There is one such popup at a time.</summary>
/// <remarks>User objects: the postcard, a record of one or its name; and a player's rank.</remarks>
public sealed class InspectPostCardView : InspectView<InspectPostCardViewModel>
{
    public static void Show(PostCard card, IPopupFactory popupFactory, int rank = 0) =>
        InfoPopups.Introduce(InfoPopups.PostCardRoute, card.Name, popupFactory, card, rank);

    public static void Show(string name, IPopupFactory popupFactory, int rank = 0) =>
        InfoPopups.Introduce(InfoPopups.PostCardRoute, name, popupFactory, name, rank);

    public static void Show(PostCardInstanceDetails card, IPopupFactory popupFactory) =>
        InfoPopups.Introduce(InfoPopups.PostCardRoute, card.ModelType, popupFactory, card);

    [Wired]
    public void ShowSet() => ViewModel.ShowSet();

    public override void GoToFullScreen()
    {
        if (ViewModel.Details is { } shown)
            ImageFulllScreenView.Show(Popups, shown);
    }

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(0), userObjects?.ElementAtOrDefault(1) as int? ?? 0);
}
