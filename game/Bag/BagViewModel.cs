using System.Collections.ObjectModel;
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>Everything that the player owns, with a package or list for each tab.</summary>
public sealed partial class BagViewModel(
    PlayerProfile player, PlayerSave save, OwnedThings owned, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Things))] private PackagePayout? items;
    [ObservableProperty] private PackagePayout? recipes;
    [ObservableProperty] private PackagePayout? awkTokens;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Things))] private PackagePayout? chests;
    [ObservableProperty] private ObservableCollection<PostCardInstanceDetails>? postCards;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasEquippables))] private ObservableCollection<AccessoryInstanceDetails>? equippables;

    /// <summary>Chests and items in one package.</summary>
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

    /// <summary>The user objects of the popup that sells many accessories.</summary>
    public object[] Equippables_UserObject => [Equippables ?? []];
    public bool HasEquippables => Equippables?.Count > 0;

    /// <summary>Whether common accessories are preselected when many are sold. Saved with the player's settings.</summary>
    public bool AutoSell
    {
        get => save.BagAutoSell;
        set
        {
            if (value == AutoSell)
                return;
            save.BagAutoSell = value;
            OnPropertyChanged();
        }
    }

    public void Initialize()
    {
        viewMessenger.Register(this);
        ShowThings();
    }

    public void Receive(OwnedChangedMessage message) => ShowThings();

    private void ShowThings()
    {
        Chests = ReadChests();
        Equippables = [.. inventory.GetAccessories().Select(AccessoryInstanceDetails (x) => new MainAccessoryInstanceDetails(player.Rank, null, x, catalogue))
            .Concat(inventory.GetSubAccessories().Select(x => new SubAccessoryInstanceDetails(player.Rank, null, x, catalogue)))
            .OrderByDescending(static x => x.Rarity)];
        PostCards = [.. inventory.GetPostCards(includeEquipped: true).Select(x => new PostCardInstanceDetails(player.Rank, x, catalogue))
            .OrderByDescending(static x => x.Rarity)];
        Items = ReadItems();
        Recipes = Read(Belonging.Recipes);
        AwkTokens = ReadTokens();
    }

    /// <summary>The contents of the chests' tab. Albums to choose a postcard from are stored as tickets.</summary>
    private PackagePayout ReadChests()
    {
        var all = new PackagePayout();
        foreach (var (name, (_, count)) in owned.Chests.Where(static x => x.Value.Quantity != 0))
            all.AddChests(name, count);
        if (inventory.GetAmount(InventoryCategory.Tickets, Constants.SELECT_POSTCARD_PACK) is > 0 and var packs)
            all.AddChests(Constants.SELECT_POSTCARD_CHEST_A, (int)packs);
        return all;
    }

    /// <summary>Everything that has no tab of its own, except fish, which live in the house's tank.</summary>
    private PackagePayout ReadItems() =>
        Read([.. Belonging.All.Except([Belonging.Recipes, Belonging.AwkTokens, Belonging.Chests, Belonging.FreeGems, Belonging.Fish])]);

    /// <summary>Tokens. Those that can still awaken a character come first.</summary>
    private PackagePayout ReadTokens()
    {
        var all = Read(Belonging.AwkTokens);
        all.AwkTokens = all.AwkTokens?.OrderBy(x => ItemPlaces.IsFullyAwake(x.Key, inventory)).ToDictionary();
        return all;
    }

    private PackagePayout Read(params Belonging[] kinds)
    {
        var all = new PackagePayout();
        foreach (var kind in kinds)
        {
            var amounts = new Dictionary<IInventoryKey, long>();
            inventory.GetDict(kind.Category, amounts);
            foreach (var (key, amount) in amounts)
            {
                if (IsItem(key) && OwnAmount(key, amount) is not 0 and var own)
                    kind.AddTo(all, key.Key!, own);
            }
        }
        return all;
    }

    /// <summary>Leaves out the sum of all stones, and albums, which lie among the chests.</summary>
    private static bool IsItem(IInventoryKey key) =>
        key.Key is not (Constants.TOTAL_STONES or Constants.SELECT_POSTCARD_CHEST_A or Constants.SELECT_POSTCARD_PACK);

    /// <summary>How many the player has of this kind. The stock of a special hammer includes the general ones, so they are subtracted.</summary>
    private long OwnAmount(IInventoryKey key, long amount) =>
        SharedStock.IsSpecificHammer(key.Key) ? Math.Max(0, amount - inventory.GetAmount(InventoryCategory.Tickets, Constants.HAMMER_SSR)) : amount;
}
