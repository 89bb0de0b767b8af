using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Pieces that could take the place of a worn one.</summary>
public abstract class TransferSelectionView<ViewModelT, T> : TwoStepSelectView<ViewModelT, T> where ViewModelT : TwoStepSelectViewModel<T> where T : class
{
    protected Action<TransferEquipmentMessage>? OnSwap { get; set; }

    protected void Swap(TransferEquipmentMessage message)
    {
        Popups.CloseThisPopupAsync(this).Forget();
        OnSwap?.Invoke(message);
    }
}

/// <summary>Postcards that could take the place of the one that a character carries.</summary>
public sealed partial class PostCardTransferSelectionViewModel(PlayerProfile player) : GenericPostCardSelectViewModel(player)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(SetCountCurrent))] private PostCardInstanceDetails? currentDetails;

    public int SetCountCurrent => CurrentDetails?.SetCount ?? 0;

    public bool CanTransfer => SelectedDetails is { CanEquip: true };

    /// <summary>The chosen one is worn with all that goes over to it.</summary>
    protected override MonsterInstanceDetails? HolderThen => SelectedDetails is { } next ? BulkTransferUtils.Filled(CurrentDetails, next).HolderWhenWorn : null;

    public override void DoSelect(int index)
    {
        base.DoSelect(index);
        OnPropertyChanged(nameof(CanTransfer));
    }
}

/// <remarks>User objects: the character, the cards, what to do with a chosen one, the card that is carried now, and who swaps it.</remarks>
public sealed class PostCardTransferSelectionView : TransferSelectionView<PostCardTransferSelectionViewModel, PostCardInstanceDetails>
{
    public static void Show(IPopupFactory popupFactory, MonsterInstanceDetails owner, IEnumerable<PostCardInstanceDetails> cards,
        PostCardInstanceDetails current, Action<TransferEquipmentMessage> swap) =>
        popupFactory.ShowPopupOnTopAsync<PostCardTransferSelectionView>(owner, cards, null, current, swap).Forget();

    [Wired]
    public void DoTransfer()
    {
        if (ViewModel is { CanTransfer: true, CurrentDetails: { } current, SelectedDetails: { } next })
            PostCardTransferView.Show(Popups, current, next, Swap);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize(
            GetUserObjectOrDefault<MonsterInstanceDetails>(userObjects, 0), GetUserObjectOrDefault<IEnumerable<PostCardInstanceDetails>>(userObjects, 1) ?? [],
            userObjects?.ElementAtOrDefault(2) as Action<PostCardInstanceDetails>);
        ViewModel.CurrentDetails = GetUserObjectOrDefault<PostCardInstanceDetails>(userObjects, 3);
        OnSwap = userObjects?.ElementAtOrDefault(4) as Action<TransferEquipmentMessage>;
    }
}

/// <summary>Accessories that could take the place of the one that a character wears.</summary>
public sealed partial class AccessoryTransferSelectionViewModel(
    PlayerProfile player, IModelMultiContainerProvider cacheProvider) : GenericAccessorySelectViewModel(player, cacheProvider)
{
    private readonly IModelMultiContainerProvider catalogue = cacheProvider;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(SetCountCurrent))] private AccessoryInstanceDetails? currentDetails;

    public int SetCountCurrent => CurrentDetails?.SetCount(catalogue) ?? 0;

    public bool CanTransfer => SelectedDetails is { CanEquip: true };

    /// <summary>The chosen one is worn with all that goes over to it.</summary>
    protected override MonsterInstanceDetails? HolderThen => SelectedDetails is { } next ? BulkTransferUtils.Filled(CurrentDetails, next).HolderWhenWorn : null;

    public override void DoSelect(int index)
    {
        base.DoSelect(index);
        OnPropertyChanged(nameof(CanTransfer));
    }
}

/// <remarks>User objects: the accessory that is worn now, the others, what to do with a chosen one, and who swaps it.</remarks>
public sealed class AccessoryTransferSelectionView : TransferSelectionView<AccessoryTransferSelectionViewModel, AccessoryInstanceDetails>
{
    public static void Show(
        IPopupFactory popupFactory, AccessoryInstanceDetails current, ListModel<AccessoryInstanceDetails> accessories, Action<TransferEquipmentMessage> swap) =>
        popupFactory.ShowPopupOnTopAsync<AccessoryTransferSelectionView>(current, accessories, null, swap).Forget();

    /// <summary>The player is only asked when something can go over.</summary>
    [Wired]
    public void DoTransfer()
    {
        if (ViewModel is not { CanTransfer: true, CurrentDetails: { } current, SelectedDetails: { } next })
            return;
        if (BulkTransferUtils.CanTransferAccessory(current, next))
            AccessoryTransferView.Show(Popups, current, next, Swap);
        else
            Swap(BulkTransferUtils.CreateMessage(next));
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.CurrentDetails = GetUserObjectOrDefault<AccessoryInstanceDetails>(userObjects, 0);
        ViewModel.Initialize(GetUserObjectOrDefault<ListModel<AccessoryInstanceDetails>>(userObjects, 1) ?? [],
            userObjects?.ElementAtOrDefault(2) as Action<AccessoryInstanceDetails>, ViewModel.CurrentDetails?.TypeName);
        OnSwap = userObjects?.ElementAtOrDefault(3) as Action<TransferEquipmentMessage>;
    }
}

/// <summary>Spirits to merge into another one, in the order in which they were given.</summary>
public sealed partial class SpiritMergeSelectionViewModel(PlayerProfile player, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue)
    : GenericSpiritSelectViewModel(player, inventory, catalogue)
{
    [ObservableProperty] private SpiritInstanceDetails? baseDetails;

    protected override IEnumerable<SpiritInstanceDetails> Order(IEnumerable<SpiritInstanceDetails> rows) => rows;
}

/// <remarks>User objects: the spirit that grows, the others or their ids, and what to do with the chosen one.</remarks>
public sealed class SpiritMergeSelectionView : TwoStepSelectView<SpiritMergeSelectionViewModel, SpiritInstanceDetails>
{
    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.BaseDetails = GetUserObjectOrDefault<SpiritInstanceDetails>(userObjects, 0);
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(1), userObjects?.ElementAtOrDefault(2) as Action<SpiritInstanceDetails>);
    }
}

/// <summary>Spirits that could take the place of one that a character carries: first those that the character can take.</summary>
public sealed partial class SpiritSwapSelectionViewModel(PlayerProfile player, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue)
    : GenericSpiritSelectViewModel(player, inventory, catalogue)
{
    [ObservableProperty] private SpiritInstanceDetails? baseDetails;

    public bool CanTransfer => SelectedDetails?.CanSwap(SlotIndex) == true;

    public void Initialize(SpiritInstanceDetails? current, object? rows, Action<SpiritInstanceDetails>? selected)
    {
        BaseDetails = current;
        SlotIndex = Array.FindLastIndex(current?.Mi?.Spirit ?? [], x => x?.ID == current!.Instance.ID);
        Initialize(rows, selected);
    }

    public override void DoSelect(int index)
    {
        base.DoSelect(index);
        OnPropertyChanged(nameof(CanTransfer));
    }

    protected override IEnumerable<SpiritInstanceDetails> Order(IEnumerable<SpiritInstanceDetails> rows) =>
        rows.OrderByDescending(x => x.CanSwap(SlotIndex)).ThenByDescending(static x => x.Rarity).ThenByDescending(static x => x.Level);
}

/// <remarks>User objects: the spirit that is carried now, the others or their ids, and what to do with the chosen one.</remarks>
public sealed class SpiritSwapSelectionView : TwoStepSelectView<SpiritSwapSelectionViewModel, SpiritInstanceDetails>
{
    public static void Show(
        IPopupFactory popupFactory, SpiritInstanceDetails current, ListModel<SpiritInstanceDetails> spirits, Action<SpiritInstanceDetails> selected) =>
        popupFactory.ShowPopupOnTopAsync<SpiritSwapSelectionView>(current, spirits, selected).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserObjectOrDefault<SpiritInstanceDetails>(userObjects, 0), userObjects?.ElementAtOrDefault(1),
        userObjects?.ElementAtOrDefault(2) as Action<SpiritInstanceDetails>);
}
