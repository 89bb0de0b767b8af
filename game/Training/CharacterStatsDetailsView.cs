using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the character, a postcard, or the player's uid and the character's name.</remarks>
public sealed class CharacterStatsDetailsView : UICanvasComponentView<CharacterStatsDetailsViewModel>
{
    private const string Route = "CharacterDetails";

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, MonsterInstanceDetails details) => popupFactory.ShowPopupOnTopByAddressAsync(Route, details).Forget();

    public static void Show(IPopupFactory popupFactory, string uid, string modelType) =>
        popupFactory.ShowPopupOnTopByAddressAsync(Route, uid, modelType).Forget();

    [Wired]
    public void DoShowRankings() => ViewModel.OpenRankings();

    [Wired]
    public void DoShowPostCard() => ViewModel.OpenPostCard();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (userObjects?.ElementAtOrDefault(0) is MonsterInstanceDetails shown)
            ViewModel.Initialize(shown);
        else if (userObjects?.ElementAtOrDefault(0) is PostCardInstanceDetails card)
            ViewModel.Initialize(card);
        else
            ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0)!, GetUserStringOrDefault(userObjects, 1)!);
    }
}
