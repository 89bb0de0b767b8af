using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A jewel, perfume or brooch that a character wears. Common ones are only put on and taken off.</summary>
public sealed partial class AccessoryViewModel(
    PlayerDataService playerData, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, TrainingService training, ChibiService chibis, IPopupFactory popupFactory)
    : PieceTrainingViewModel(playerData, inventory, catalogue, training, chibis)
{
    private const int Main = -1;

    private ImproveAccessoryRequest mainRequest = new();
    private ImproveSubAccessoryRequest subRequest = new();
    private Action<TransferEquipmentMessage, int>? swap;
    private int slot = Main;

    public AccessoryInstanceDetails? Accessory => Piece as AccessoryInstanceDetails;
    public override string NameKey => Accessory?.NameKey ?? "";
    public override bool CanTrain => CanChange && Accessory is { IsUpgradableType: true };

    /// <summary>The player takes it off: done once the screen closes, after all improvements.</summary>
    public bool Unequip { get; set; }

    protected override ImproveCommonHeldItemRequest Pending => slot == Main ? mainRequest : subRequest;
    protected override ResetCommonEquipableRequest ResetRequest => Accessory!.GetResetCommonEquipableRequest();
    protected override IEnumerable<string> ShownProperties => base.ShownProperties.Append(nameof(Accessory));

    public void Initialize(AccessoryInstanceDetails accessory, int place, Action<AccessoryInstanceDetails, int, bool>? changed, Action<TransferEquipmentMessage, int>? swapped, float seconds)
    {
        (slot, swap) = (place, swapped);
        if (accessory.Mi is not { } holder)
            return;
        if (changed is null)
            Initialize(new MonsterInstanceDetails(PlayerData.Rank, holder, Catalogue));
        else
            Initialize(holder.ModelType, _ => changed(Accessory!, slot, Unequip), seconds);
    }

    protected override EquipmentInstanceDetails? PieceOf(MonsterInstance character) => slot == Main
        ? character.MainAccessory is { } main ? new MainAccessoryInstanceDetails(PlayerData.Rank, character, main, Catalogue) : null
        : character.SubAccessories?.ElementAtOrDefault(slot) is { } sub ? new SubAccessoryInstanceDetails(PlayerData.Rank, character, sub, Catalogue) : null;

    protected override PackagePayout Refund(CommonEquipable piece) =>
        piece is SubAccessoryInstance sub ? Tables.RefundSubAccessory(sub) : Tables.RefundAccessory((AccessoryInstance)piece);

    protected override void Count(PieceStep step)
    {
        base.Count(step);
        if (step != PieceStep.Level)
            return;
        if (slot == Main)
            mainRequest.BattleStatIndexToAdd++;
        else
            subRequest.BattleStatIndexToAdd++;
    }

    protected override void Send(INLInventoryTransaction transaction)
    {
        Pending.HeldBy = Details!.ModelType;
        if (slot == Main)
        {
            mainRequest.Accessory = Accessory!.ID;
            Training.AddRequest<ImproveAccessoryRequest, ImproveResponse>(mainRequest, transaction);
        }
        else
        {
            subRequest.SubAccessory = Accessory!.ID;
            Training.AddRequest<ImproveSubAccessoryRequest, ImproveResponse>(subRequest, transaction);
        }
        (mainRequest, subRequest) = (new(), new());
    }

    /// <summary>Another piece takes its place, and takes over what was put into this one.</summary>
    [RelayCommand]
    private void Swap()
    {
        if (!CanChange || swap is null)
            return;
        Commit(onExit: false);
        var character = Details!.Instance;
        ListModel<AccessoryInstanceDetails> free = slot == Main
            ? new([.. Inventory.GetAccessories().Where(x => x.Accessory!.Type == Details.Monster.AccessoryType).Select(x => new MainAccessoryInstanceDetails(PlayerData.Rank, character, x, Catalogue))])
            : new([.. Inventory.GetSubAccessories().Where(x => EquipRules.Suits(slot, x.SubAccessory!)).Select(x => new SubAccessoryInstanceDetails(PlayerData.Rank, character, x, Catalogue))]);
        GenericAccessorySelectView.Show(popupFactory, free, chosen =>
        {
            swap(new() { AccessoryInstanceDetails = chosen, SubAccessoryIndex = slot, TransferGems = true, TransferPeculiarityRank = true, TransferHistoryNatureLevel = true }, slot);
            Reload();
        });
    }
}

/// <remarks>User objects: the piece, its place (-1 for the jewel), who hears of changes, and who swaps it; without the third it is only looked at.</remarks>
public sealed class AccessoryView : UICanvasComponentView<AccessoryViewModel>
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
        if (GetUserObjectOrDefault<AccessoryInstanceDetails>(userObjects, 0) is { } accessory && userObjects!.ElementAtOrDefault(1) is int place)
            ViewModel.Initialize(accessory, place, userObjects!.ElementAtOrDefault(2) as Action<AccessoryInstanceDetails, int, bool>, userObjects!.ElementAtOrDefault(3) as Action<TransferEquipmentMessage, int>, secondsOfTraining);
    }

    protected override void OnViewExit() => ViewModel.Commit(onExit: true);
}
