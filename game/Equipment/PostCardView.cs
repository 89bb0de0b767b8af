using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The postcard that a character carries.</summary>
public sealed partial class PostCardViewModel(
    PlayerDataService playerData, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, TrainingService training, ChibiService chibis, IPopupFactory popupFactory)
    : PieceTrainingViewModel(playerData, inventory, catalogue, training, chibis)
{
    private ImprovePostCardRequest serverRequest = new();
    private Action<TransferEquipmentMessage>? swap;

    public PostCardInstanceDetails? Card => Piece as PostCardInstanceDetails;
    public override string NameKey => Card?.NameKey ?? "";
    public bool IsLinked => Card?.LinkBonusActive == true;

    /// <summary>The player takes it off: done once the screen closes, after all improvements.</summary>
    public bool Unequip { get; set; }

    protected override ImproveCommonHeldItemRequest Pending => serverRequest;
    protected override ResetCommonEquipableRequest ResetRequest => new() { HeldBy = Details!.ModelType, PostCard = true };
    protected override IEnumerable<string> ShownProperties => base.ShownProperties.Append(nameof(Card)).Append(nameof(IsLinked));

    public void Initialize(PostCardInstanceDetails card, Action<TransferEquipmentMessage>? swapped, Action<PostCardInstanceDetails, bool>? changed, float seconds)
    {
        swap = swapped;
        if (card.Mi is not { } holder)
            return;
        if (changed is null)
            Initialize(new MonsterInstanceDetails(PlayerData.Rank, holder, Catalogue));
        else
            Initialize(holder.ModelType, _ => changed(Card!, Unequip), seconds);
    }

    protected override EquipmentInstanceDetails? PieceOf(MonsterInstance character) =>
        character.PostCard is { } card ? new PostCardInstanceDetails(PlayerData.Rank, character, card, Catalogue) : null;

    protected override PackagePayout Refund(CommonEquipable piece) => Tables.RefundPostCard((PostCardInstance)piece, Catalogue.BattleStatsProvider, resetLevel: false);

    protected override void Count(PieceStep step)
    {
        base.Count(step);
        if (step == PieceStep.Level)
            serverRequest.BattleStatTrackIndexToAdd++;
        else if (step == PieceStep.Awakening)
            serverRequest.AwkToAdd++;
    }

    protected override void Send(INLInventoryTransaction transaction)
    {
        (serverRequest.HeldBy, serverRequest.PostCard) = (Details!.ModelType, Card!.ModelType);
        Training.AddRequest<ImprovePostCardRequest, ImproveResponse>(serverRequest, transaction);
        serverRequest = new();
    }

    /// <summary>Another card takes its place, and takes over what was put into this one.</summary>
    [RelayCommand]
    private void Swap()
    {
        if (!CanChange || swap is null)
            return;
        Commit(onExit: false);
        var free = Inventory.GetPostCards(includeEquipped: false).Select(x => new PostCardInstanceDetails(PlayerData.Rank, Details, x, Catalogue));
        GenericPostCardSelectView.Show(popupFactory, Details, free, chosen =>
        {
            swap(new() { PostCardDetails = chosen, TransferGems = true, TransferPeculiarityRank = true, TransferHistoryNatureLevel = true });
            Reload();
        });
    }
}

/// <remarks>User objects: the card, who swaps it, and who hears of changes; without the last it is only looked at.</remarks>
public sealed class PostCardView : UICanvasComponentView<PostCardViewModel>
{
    [Authored] private float secondsOfTraining = 1.1f;
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void Improve() => ViewModel.Improve();

    [Wired]
    public void Unequip()
    {
        ViewModel.Unequip = true;
        popupFactory.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<PostCardInstanceDetails>(userObjects, 0) is { } card)
            ViewModel.Initialize(card, userObjects!.ElementAtOrDefault(1) as Action<TransferEquipmentMessage>, userObjects!.ElementAtOrDefault(2) as Action<PostCardInstanceDetails, bool>, secondsOfTraining);
    }

    protected override void OnViewExit() => ViewModel.Commit(onExit: true);
}
