using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>
/// A trade as screens show it, with the amount that the player has chosen. The shop's list and the dialog in front of it share the same object.
/// </summary>
public partial class ShopTradeDetails(ExchangeShopService service, ShopTradeClient client) : ObservableObject
{
    private int amount = 1;

    /// <summary>Whether it gives what the player is looking for.</summary>
    [ObservableProperty] private bool isSought;

    protected ExchangeShopService Service { get; } = service;

    public ShopTradeClient Client { get; } = client;
    public string NameKey => Client.Name;
    public string Item => Client.Item;
    public string Cost => Client.Cost;

    /// <summary>What it gives.</summary>
    public PackagePayout? Icon { get; set; }

    /// <summary>What it costs; none when it is free.</summary>
    public PackagePayout? CostIcon { get; set; }

    /// <summary>Level of the accessory that it gives.</summary>
    public int Level { get; set; }

    /// <summary>The currencies of the price, with the amounts that the player has.</summary>
    public List<CurrencyCost>? Currencies { get; set; }

    public int Amount
    {
        get => amount;
        set
        {
            if (!SetProperty(ref amount, value))
                return;
            OnPropertyChanged(nameof(Limit));
            OnPropertyChanged(nameof(ReachedLimit));
            OnPropertyChanged(nameof(IsForSale));
            OnPropertyChanged(nameof(AmountAndLimitText));
        }
    }

    /// <summary>The rank from which the accessory can be worn.</summary>
    public int PlayerRankLock => Level - Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP;

    public bool LockedByRank => Service.IsForgeTradeLockedByRank(this);
    public virtual bool CanTrade => Service.CanTrade(this);
    public virtual bool CanIncrease => Service.CanIncrease(this);
    public bool CanDecrease => ExchangeShopService.CanDecrease(this);
    public virtual bool IsValid => Service.GetTradeLimits(this) >= Amount;

    /// <summary>The main part of the price. Most prices have only one; gold, if there is any, comes first.</summary>
    public CurrencyCost? Price => CostIcon is null ? null : Service.GetCurrencyCost(CostIcon, 1).LastOrDefault();
    public long Held => Price?.Held ?? 0;

    /// <summary>The gold that is paid besides the main price, if any.</summary>
    public CurrencyCost? GoldPrice => CostIcon is null || Service.GetCurrencyCost(CostIcon, 1) is not { Count: > 1 } lines ? null : lines[0];

    /// <summary>Updates the price after the player's currencies have changed.</summary>
    public void RefreshPrice()
    {
        OnPropertyChanged(nameof(Price));
        OnPropertyChanged(nameof(GoldPrice));
    }

    /// <summary>The price of the chosen amount.</summary>
    public virtual List<CurrencyCost> Costs => CostIcon is null ? [] : Service.GetCurrencyCost(CostIcon, Amount);
    public virtual int Limit => Service.GetTradeLimits(this);
    public virtual bool HasLimit => Client.Max > 0;

    /// <summary>The period of the limit: 1 for a night, 2 for a month, 0 for as long as the shop exists.</summary>
    public int LimitPeriod => Client.MaxIsDaily ? 1 : Client.MaxIsMonthly ? 2 : 0;
    public bool ReachedLimit => Limit < 1;
    public bool IsForSale => !ReachedLimit;
    public bool IsLuckyOffer => Client.PackRandomChoices is { Count: > 0 };
    public string AmountAndLimitText => HasLimit ? $"{Amount}/{Limit}" : $"{Amount}";

    public virtual Task TradeAsync() => Service.TradeAsync(this);
}

/// <summary>The trade that turns stones into gold.</summary>
public sealed class AlchemyTradeDetails(ExchangeShopService service, ShopTradeClient client) : ShopTradeDetails(service, client)
{
    public override bool CanTrade => Service.CanDoAlchemy(Amount);
    public override bool CanIncrease => base.CanIncrease && Amount < Limit;
    public override List<CurrencyCost> Costs => [Service.GetAlchemyCost(Amount)];
    public override int Limit => Math.Max(Service.AlchemyVIPIndexEnd - Service.ExistingAlchemyCount, 0);
    public override bool HasLimit => true;
    public override bool IsValid => Service.Alchemy?.Count > Service.ExistingAlchemyCount && Service.AlchemyVIPIndexEnd > Service.ExistingAlchemyCount;

    public override Task TradeAsync() => Service.TradeAlchemyAsync(Amount);
}
