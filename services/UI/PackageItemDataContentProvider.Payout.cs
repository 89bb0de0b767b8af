using Brindle.Battle;
using Duskmere;

namespace Nightlore;

public sealed partial class PackageItemDataContentProvider
{
    private const string Capital = nameof(PackagePayout.Capital);
    private const string Likes = nameof(Likes);

    [ThreadStatic] private static Dictionary<string, PackageItemData>? spare;

    /// <summary>The rows of a payout, kind after kind, always in the same order.</summary>
    /// <param name="payout">What is shown.</param>
    /// <param name="catalogue">Names that it doesn't know keep a plain row.</param>
    /// <param name="gems">Shows each gem by itself.</param>
    /// <param name="groupMobs">One row for all copies of a character or postcard.</param>
    /// <param name="groupPostCards">Without effect: postcards are grouped as characters are.</param>
    /// <param name="dupeMobsToAwkToken">Further copies of a character are shown as what they become.</param>
    /// <param name="dupePCToAwkToken">The same for postcards.</param>
    public static List<PackageItemData> ProcessPackagePayout(
        PackagePayout? payout, IModelMultiContainerProvider catalogue, GemPackageItemDataExtension? gems = null,
        bool groupMobs = false, bool groupPostCards = false, bool dupeMobsToAwkToken = false, bool dupePCToAwkToken = false)
    {
        _ = groupPostCards;
        var rows = new List<PackageItemData>();
        if (payout is null)
            return rows;

        AddUnique(payout, catalogue, rows, groupMobs, dupeMobsToAwkToken, dupePCToAwkToken);
        foreach (var name in payout.Accessories ?? [])
            rows.Add(catalogue.Get<Accessory>(name) is { } found
                ? new AccessoryRarityPackageItemData(found, InventoryCategory.Accessories, 1)
                : Unknown(name, InventoryCategory.Accessories));
        foreach (var name in payout.SubAccessories ?? [])
            rows.Add(catalogue.Get<SubAccessory>(name) is { } found
                ? new AccessoryRarityPackageItemData(found, InventoryCategory.SubAccessories, 1)
                : Unknown(name, InventoryCategory.SubAccessories));
        foreach (var name in payout.Spirits ?? [])
            rows.Add(catalogue.Get<Spirit>(name) is { } found
                ? new SpiritRarityPackageItemData(found, InventoryCategory.Spirits, 1)
                : Unknown(name, InventoryCategory.Spirits));

        foreach (var kind in Belonging.All)
        {
            if (kind == Belonging.FreeGems && payout.Gems is not null && gems != null)
                gems.OnBuildFromPackage(payout, rows);
            else
                rows.AddRange(kind.In(payout).Select(x => RowOf(kind, x.Key, x.Value, catalogue)));
            if (kind == Belonging.Currencies)
                AddShownOnly(payout, rows);
        }
        return rows;
    }

    /// <summary>Equipment comes piece by piece, and has no stock: here it has one row for each kind of piece.</summary>
    public static List<PackageItemData> CountPieces(List<PackageItemData> rows)
    {
        var kinds = new Dictionary<(string?, string?), PackageItemData>();
        return rows.FindAll(row =>
        {
            if (row.InventoryKey is not null || row.QuantityString is not null || kinds.TryAdd((row.CollectionName, row.ItemName), row))
                return true;
            kinds[(row.CollectionName, row.ItemName)].Quantity += row.Quantity;
            return false;
        });
    }

    /// <summary>Rows for rewards that go to the campus and to the house.</summary>
    private static void AddShownOnly(PackagePayout payout, List<PackageItemData> rows)
    {
        foreach (var amount in payout.Capital ?? [])
            rows.Add(new() { Icon = Capital, CollectionName = Capital, ItemName = Capital, QuantityString = amount, FullSizeImage = "FS" + Capital });
        if (payout.Fame >= 1)
            rows.Add(new() { Icon = Likes, ItemName = Likes, Quantity = payout.Fame });
    }

    private static PackageItemData RowOf(Belonging kind, string name, long quantity, IModelMultiContainerProvider catalogue)
    {
        if (kind == Belonging.AwkTokens)
            return AwkToken(name, name, catalogue.Find(name), quantity);
        if (kind == Belonging.MaestroBrushTokens)
            return catalogue.Get<PostCard>(name) is { } found
                ? new BonusItemData.MaestroBrushTokenPackageItemData(found, (int)quantity)
                : Unknown(name, kind.Category, quantity);
        if (kind == Belonging.FreeGems)
            return PackageItemDataUtility.ItemDataFromGem(name, catalogue.Get<Gem>(name), (int)quantity);
        if (kind == Belonging.Recipes)
            return PackageItemDataUtility.ItemDataFromRecipe(name, (int)quantity);
        return new()
        {
            Icon = name,
            CollectionName = kind.Category,
            ItemName = name,
            Quantity = quantity,
            InventoryKey = kind == Belonging.Currencies ? InventoryKeys.Currency(name) : new InventoryKey(kind.Category, name),
        };
    }

    /// <summary>Characters and postcards, whose further copies may be counted or turn into tokens.</summary>
    private static void AddUnique(
        PackagePayout payout, IModelMultiContainerProvider catalogue, List<PackageItemData> rows, bool groups, bool dupeMobs, bool dupePostCards)
    {
        var seen = spare ?? [];
        spare = null;
        try
        {
            foreach (var name in payout.Mobs ?? [])
            {
                var monster = catalogue.Get<Monster>(name);
                if (IsCounted(name, monster, dupeMobs))
                    continue;
                var row = monster is null ? Unknown(name, InventoryCategory.Mobs) : new RarityPackageItemData(monster, InventoryCategory.Mobs, 1);
                Add(name, row, InventoryOwnershipKey.CreateMob(name, false, false));
            }
            foreach (var name in payout.PostCards ?? [])
            {
                var postCard = catalogue.Get<PostCard>(name);
                if (IsCounted(name, postCard, dupePostCards))
                    continue;
                var row = postCard is null ? Unknown(name, InventoryCategory.PostCards) : new RarityPackageItemData(postCard, InventoryCategory.PostCards, 1);
                Add(name, row, InventoryOwnershipKey.CreatePostCard(name, false, false));
            }
        }
        finally
        {
            seen.Clear();
            spare = seen;
        }

        bool IsCounted(string name, Model? model, bool becomesToken)
        {
            if (!seen.TryGetValue(name, out var first))
                return false;
            if (becomesToken)
                rows.Add(AwkToken(name, name, model, 1));
            else if (groups)
                first.Quantity++;
            return becomesToken || groups;
        }

        void Add(string name, PackageItemData row, IInventoryKey key)
        {
            row.InventoryKey = key;
            rows.Add(row);
            seen[name] = row;
        }
    }

    private static PackageItemData Unknown(string name, string category, long quantity = 1) =>
        new() { Icon = name, CollectionName = category, ItemName = name, Quantity = quantity };

    private static ModelPackageItemData AwkToken(string icon, string name, Model? model, long quantity) => new()
    {
        Model = model,
        Icon = icon,
        CollectionName = InventoryCategory.AwkTokens,
        ItemName = name,
        Quantity = quantity,
        InventoryKey = InventoryKeys.AwkTokens(name),
    };
}
