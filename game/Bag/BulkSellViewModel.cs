using System.Collections.ObjectModel;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Sells all accessories of the chosen rarities that no character wears.</summary>
public sealed partial class BulkSellViewModel(
    INLInventoryProvider inventory, PlayerProfile player, PlayerSave save, IModelMultiContainerProvider catalogue, NetworkService networkService,
    IPopupFactory popupFactory) : VisualViewModelBase
{
    /// <summary>The rarities to sell. Rare ones are never preselected, common ones if the player wants that.</summary>
    [ObservableProperty] private bool sellSSR;
    [ObservableProperty] private bool sellSR;
    [ObservableProperty] private bool sellR;
    [ObservableProperty] private bool sellA = save.BagAutoSell;
    [ObservableProperty] private bool sellB = save.BagAutoSell;
    [ObservableProperty] private bool sellC_F = save.BagAutoSell;
    [ObservableProperty] private bool doNotSellAbovePlayerLevel = true;
    [ObservableProperty] private PackagePayout? packagePayout;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsInteractable))] private bool isDoingRequest;
    private ObservableCollection<AccessoryInstanceDetails> equippables = [];

    public List<AccessoryInstanceDetails> EquippablesToSell { get; private set; } = [];
    public int CountToSell => EquippablesToSell.Count;
    public bool IsInteractable => !IsDoingRequest && EquippablesToSell.Count > 0;
    public int SSR_Count => Count(AccessoryRarity.SSR, AccessoryRarity.SSR);
    public int SR_Count => Count(AccessoryRarity.SR, AccessoryRarity.SR);
    public int R_Count => Count(AccessoryRarity.R, AccessoryRarity.R);
    public int A_Count => Count(AccessoryRarity.A, AccessoryRarity.A);
    public int B_Count => Count(AccessoryRarity.B, AccessoryRarity.B);
    public int C_F_Count => Count(AccessoryRarity.F, AccessoryRarity.C);

    public void Initialize(ObservableCollection<AccessoryInstanceDetails>? pieces)
    {
        equippables = pieces
            ?? [.. inventory.GetAccessories().Select(AccessoryInstanceDetails (x) => new MainAccessoryInstanceDetails(player.Rank, null, x, catalogue))
            .Concat(inventory.GetSubAccessories().Select(x => new SubAccessoryInstanceDetails(player.Rank, null, x, catalogue)))];
        Choose();
    }

    /// <summary>Updates the list after a rarity was chosen.</summary>
    public void Choose()
    {
        EquippablesToSell = [.. equippables.Where(CanSell)];
        var price = new PackagePayout();
        foreach (var piece in EquippablesToSell)
            Sale.Price(piece, price, catalogue.BattleStatsProvider);
        PackagePayout = price;
        foreach (var name in new[] { nameof(CountToSell), nameof(IsInteractable), nameof(SSR_Count), nameof(SR_Count), nameof(R_Count),
            nameof(A_Count), nameof(B_Count), nameof(C_F_Count) })
        {
            OnPropertyChanged(name);
        }
    }

    /// <summary>Sells in several requests. If one is refused, the others are still sent.</summary>
    public async Task SellAsync()
    {
        if (!IsInteractable || (SellSSR && SSR_Count > 0
            && !await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("UI/BagSellRarest", "UI/Sell", kind: QuestionKind.Payment)) || !IsInteractable)
        {
            return;
        }
        IsDoingRequest = true;
        try
        {
            PackagePayout? all = null;
            foreach (var request in Sale.Requests(EquippablesToSell).ToArray())
            {
                if (await networkService.Do(request).IgnoreCache(true).FetchGoodAsync<SellResponse>() is { Payout: { } payout })
                    (all ??= new()).AddPayout(payout);
            }
            if (all is not null && await RewardsLootView.ShowAsync(popupFactory, all) is { } rewards)
                await rewards.WaitForExitAsync();
        }
        finally
        {
            IsDoingRequest = false;
            SendMessage(new NavigateMessage("Bag", null));
        }
    }

    private bool CanSellLevel(AccessoryInstanceDetails piece) => !DoNotSellAbovePlayerLevel || piece.Level <= player.Rank;

    private bool CanSell(AccessoryInstanceDetails piece) => CanSellLevel(piece) && piece.Rarity switch
    {
        AccessoryRarity.SSR => SellSSR,
        AccessoryRarity.SR => SellSR,
        AccessoryRarity.R => SellR,
        AccessoryRarity.A => SellA,
        AccessoryRarity.B => SellB,
        _ => SellC_F,
    };

    private int Count(AccessoryRarity from, AccessoryRarity to) => equippables.Count(x => x.Rarity >= from && x.Rarity <= to && CanSellLevel(x));
}
