using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the shared rules give for accessories, and the requests that sell them.</summary>
internal static class Sale
{
    /// <summary>The most pieces that one request names.</summary>
    public const int MostAtOnce = 80;

    public static void Price(AccessoryInstanceDetails piece, PackagePayout payout, IBattleStatPresetProvider presets)
    {
        if (piece is MainAccessoryInstanceDetails main)
            Tables.SellAccessory(main.Instance, payout, presets);
        else if (piece is SubAccessoryInstanceDetails sub)
            Tables.SellSubAccessory(sub.Instance, payout, presets);
    }

    public static IEnumerable<SellRequest> Requests(IEnumerable<AccessoryInstanceDetails> pieces) => pieces.Chunk(MostAtOnce).Select(static batch => new SellRequest
    {
        AccessoryIds = IdsOf<MainAccessoryInstanceDetails>(batch),
        SubAccessoryIds = IdsOf<SubAccessoryInstanceDetails>(batch),
    });

    private static List<string>? IdsOf<T>(AccessoryInstanceDetails[] pieces) where T : AccessoryInstanceDetails =>
        pieces.OfType<T>().Select(static x => x.ID).ToList() is { Count: > 0 } ids ? ids : null;
}

/// <summary>Explains one accessory, and sells it where that is offered.</summary>
public sealed partial class AccessoryInfoViewModel(
    INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, NetworkService networkService, IPopupFactory popupFactory,
    IModelContainerProviderEnumerable<ItemLocations> places) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanFind), nameof(Suits))] private AccessoryInstanceDetails? details;
    [ObservableProperty] private long quantity = 1;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanSell))] private bool isSellable;
    [ObservableProperty] private PackagePayout? package;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanSell))] private bool isDoingRequest;

    public bool CanSell => IsSellable && !IsDoingRequest;
    public bool CanFind => Sought is { } sought && places.Of(sought, popupFactory).Count > 0;

    public SuitedFriends? Suits => Details is null ? null : SuitedFriends.Of(Details.TypeName, inventory);

    private PackageItemData? Sought => Details is null ? null : new() { CollectionName = InventoryCategory.Accessories, ItemName = Details.Name, Quantity = Quantity };

    public void Initialize(AccessoryInstanceDetails of, bool sellable)
    {
        Details = of;
        Quantity = inventory.GetAmount(of is MainAccessoryInstanceDetails ? InventoryOwnershipKey.CreateAccessory(of.Name, of.IsCommon) : InventoryOwnershipKey.CreateSubAccessory(of.Name, of.IsCommon));
        IsSellable = sellable;
        if (!sellable)
            return;
        var price = new PackagePayout();
        Sale.Price(of, price, catalogue.BattleStatsProvider);
        Package = price;
    }

    public void GoToFindItem()
    {
        if (Sought is { } sought)
            FindItemView.Show(sought, popupFactory);
    }

    public async Task SellAsync()
    {
        if (!CanSell || !await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("UI/BagSellAsk", "UI/Sell") || !CanSell)
            return;
        IsDoingRequest = true;
        try
        {
            var response = await networkService.Do(Sale.Requests([Details!]).Single()).IgnoreCache(true).FetchAsync<SellResponse>();
            if (response is { IsErroredOrMaintenance: false, Payout: { } payout } && await RewardsLootView.ShowAsync(popupFactory, payout) is { } rewards)
                await rewards.WaitForExitAsync();
        }
        finally
        {
            IsDoingRequest = false;
            SendMessage(new NavigateMessage("Bag", null));
        }
    }
}

/// <remarks>User objects: the accessory, and whether it can be sold.</remarks>
public sealed class AccessoryInfoView : UICanvasComponentView<AccessoryInfoViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(AccessoryInstanceDetails details, IPopupFactory popupFactory, bool sellable) => popupFactory.ShowPopupOnTopAsync<AccessoryInfoView>(details, sellable).Forget();

    [Wired]
    public void OnSell() => ViewModel.SellAsync().Forget();

    [Wired]
    public void GoToFindItem() => ViewModel.GoToFindItem();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<AccessoryInstanceDetails>(userObjects, 0, out var details))
            ViewModel.Initialize(details, GetUserObjectOrDefault<bool>(userObjects, 1));
    }
}
