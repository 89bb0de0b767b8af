using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the card, the callback for swaps, and the one for changes; without the last the card is only looked at.</remarks>
public sealed class PostCardView : PieceView<PostCardViewModel>
{
    [Authored] private string PostcardRankTooltip = "UI/PostcardRankTooltip";

    protected override string RankTooltip => PostcardRankTooltip;

    public override void ShowStats()
    {
        if (ViewModel.Card is { } card)
            Popups.ShowPopupOnTopByAddressAsync("PostCardDetails", card).Forget();
    }

    [Wired]
    public void GoToFullScreen()
    {
        if (ViewModel.Card is { } card)
            Popups.ShowPopupOnTopByAddressAsync("ImageFullScreen", card).Forget();
    }

    protected override void Initialize(object?[] userObjects)
    {
        if (GetUserObjectOrDefault<PostCardInstanceDetails>(userObjects, 0) is { } card)
            ViewModel.Initialize(card, userObjects.ElementAtOrDefault(1) as Action<TransferEquipmentMessage>,
                userObjects.ElementAtOrDefault(2) as Action<PostCardInstanceDetails, bool>, SecondsOfTraining);
    }
}
