using System.Collections.ObjectModel;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Everything that the player has, a bundle or list for each tab.</summary>
public sealed partial class BagViewModel(PlayerDataService playerData, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Things))] private PackagePayout? items;
    [ObservableProperty] private PackagePayout? recipes;
    [ObservableProperty] private PackagePayout? awkTokens;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Things))] private PackagePayout? chests;
    [ObservableProperty] private ObservableCollection<PostCardInstanceDetails>? postCards;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasEquippables))] private ObservableCollection<AccessoryInstanceDetails>? equippables;

    /// <summary>Chests and items in one list.</summary>
    public PackagePayout Things
    {
        get
        {
            var all = new PackagePayout();
            all.AddPayout(Chests ?? new());
            all.AddPayout(Items ?? new());
            return all;
        }
    }

    /// <summary>For the popup that sells many of them.</summary>
    public object[] Equippables_UserObject => [Equippables ?? []];
    public bool HasEquippables => Equippables?.Count > 0;

    /// <summary>Plain accessories are picked out when many are sold. Kept with the save.</summary>
    public bool AutoSell
    {
        get => playerData.BagAutoSell;
        set
        {
            if (value == AutoSell)
                return;
            playerData.BagAutoSell = value;
            OnPropertyChanged();
        }
    }

    public void Initialize()
    {
        viewMessenger.Register(this);
        ShowThings();
        PostCards = [.. inventory.GetPostCards(includeEquipped: true).Select(x => new PostCardInstanceDetails(playerData.Rank, x, catalogue)).OrderByDescending(static x => x.Rarity)];
    }

    public void Receive(OwnedChangedMessage message) => ShowThings();

    private void ShowThings()
    {
        Chests = ReadChests();
        Equippables = [.. inventory.GetAccessories().Select(AccessoryInstanceDetails (x) => new MainAccessoryInstanceDetails(playerData.Rank, null, x, catalogue))
            .Concat(inventory.GetSubAccessories().Select(x => new SubAccessoryInstanceDetails(playerData.Rank, null, x, catalogue))).OrderByDescending(static x => x.Rarity)];
        Items = ReadItems();
        Recipes = Read(InventoryCategory.Recipes, static (all, name, amount) => all.AddRecipes(name, amount));
        AwkTokens = Read(InventoryCategory.AwkTokens, static (all, name, amount) => all.AddAwkToken(name, amount));
    }

    /// <summary>An album from which one can choose is kept as a ticket.</summary>
    private PackagePayout ReadChests()
    {
        var all = new PackagePayout();
        foreach (var (name, (_, count)) in playerData.Chests.Where(static x => x.Value.Quantity != 0))
            all.AddChests(name, count);
        if (inventory.GetAmount(InventoryCategory.Tickets, Constants.SELECT_POSTCARD_PACK) is > 0 and var packs)
            all.AddChests(Constants.SELECT_POSTCARD_CHEST_A, (int)packs);
        return all;
    }

    private PackagePayout ReadItems()
    {
        var all = Read(InventoryCategory.Currencies, static (all, name, amount) =>
        {
            if (name != Constants.TOTAL_STONES)
                all.AddCurrency(name, amount);
        });
        all.AddPayout(Read(InventoryCategory.Tickets, (all, name, amount) =>
        {
            // The stock of a specific hammer includes the general ones.
            var own = SharedStock.IsSpecificHammer(name) ? amount - (int)inventory.GetAmount(InventoryCategory.Tickets, Constants.HAMMER_SSR) : amount;
            if (own > 0 && name is not (Constants.SELECT_POSTCARD_CHEST_A or Constants.SELECT_POSTCARD_PACK))
                all.AddTickets(name, own);
        }));
        all.AddPayout(Read(InventoryCategory.ImproveItems, static (all, name, amount) =>
        {
            if (Enum.TryParse<ImproveItemName>(name, out var item))
                all.AddImproveItems(item, amount);
        }));
        all.AddPayout(Read(InventoryCategory.MaestroBrushTokens, static (all, name, amount) => all.AddMaestroBrushToken(name, amount)));
        return all;
    }

    private PackagePayout Read(string category, Action<PackagePayout, string, int> add)
    {
        var (all, amounts) = (new PackagePayout(), new Dictionary<IInventoryKey, long>());
        inventory.GetDict(category, amounts);
        foreach (var (key, amount) in amounts.Where(static x => x.Value != 0))
            add(all, key.Key!, (int)Math.Min(amount, int.MaxValue));
        return all;
    }
}

public sealed class BagView : UICanvasComponentView<BagViewModel>
{
    [Authored] private SwitchToggle autoSell = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void SetAutoSell(bool isOn) => ViewModel.AutoSell = isOn;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize();
        autoSell.SetToggleStart(ViewModel.AutoSell);
    }
}
