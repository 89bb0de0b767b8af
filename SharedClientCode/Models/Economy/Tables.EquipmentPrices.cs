/*
 * Prices upgrades of postcards, accessories and sub accessories, and builds and reads recipe
 * names. The three public price methods share AddResearchCosts, for history, arcane and
 * peculiarity, and AddTrackCosts, which walks the stat track one step at a time; both add to the
 * package they are given. Prices start from the item's present levels, so they must be worked out
 * before ApplyChange raises them. The item's content record has to be loaded, even for a request
 * without track steps.
 */
using Brindle.Battle;

namespace Duskmere;

public static partial class Tables
{
    private const float FullRate = 1f;
    /// <summary>
    /// Halves the peculiarity costs; history, arcane and track costs aren't scaled by it.
    /// </summary>
    private const float SubAccessoryRate = 0.5f;

    /// <summary>Steps above this level take a recipe too.</summary>
    private const int LastLevelWithoutRecipe = 100;

    public static PackagePayout CostToImprovePostCard(
        PostCardInstance postCard,
        ImprovePostCardRequest request,
        IBattleStatPresetProvider provider)
    {
        var cost = new PackagePayout();
        AddResearchCosts(cost, postCard, request, FullRate);
        AddTrackCosts(cost, RecordOf(postCard), postCard.BattleStatTrackIndex, request.BattleStatTrackIndexToAdd, provider);
        // Paid in tokens of the postcard's own kind. The awakening limit isn't tested here but in
        // PostCardInstance.ApplyChange.
        if (request.AwkToAdd > 0) cost.AddAwkToken(postCard.ModelType, request.AwkToAdd * AWAKENING_POSTCARD_COST);
        return cost;
    }

    public static PackagePayout CostToImproveAccessory(
        AccessoryInstance accessory,
        ImproveAccessoryRequest request,
        IBattleStatPresetProvider provider)
    {
        var cost = new PackagePayout();
        AddResearchCosts(cost, accessory, request, FullRate);
        AddTrackCosts(cost, RecordOf(accessory), accessory.BattleStatTrackIndex, request.BattleStatIndexToAdd, provider);
        return cost;
    }

    public static PackagePayout CostToImproveSubAccessory(
        SubAccessoryInstance accessory,
        ImproveSubAccessoryRequest request,
        IBattleStatPresetProvider provider)
    {
        var cost = new PackagePayout();
        AddResearchCosts(cost, accessory, request, SubAccessoryRate);
        AddTrackCosts(cost, RecordOf(accessory), accessory.BattleStatTrackIndex, request.BattleStatIndexToAdd, provider);
        return cost;
    }

    /// <summary>Nothing but the spirits that are merged in.</summary>
    public static PackagePayout CostToImproveSpirit(SpiritInstance spirit, ImproveSpiritRequest request) => new();

    public static int MaxEquipableLevel(IEquipableModel model, IBattleStatPresetProvider provider) =>
        provider.GetEquipablePresetTrackLength(model.PresetTrack) - 1;

    public static int MaxEquipableLevel(CommonEquipable item, IBattleStatPresetProvider provider) =>
        MaxEquipableLevel(RecordOf(item), provider);

    /// <summary>
    /// The kind comes from an enum member's name, so a ring's step to 101 gives the prefix followed
    /// by "Ring101". Renaming such a member changes the recipe names.
    /// </summary>
    public static string CreateRecipeName(IEquipableModel model, int level) => $"{RECIPE_PREFIX}{KindOf(model)}{level}";

    /// <summary>The recipe's name without its level.</summary>
    public static string GetRecipeType(string recipe) => recipe.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9');

    public static int GetRecipeLevel(string recipe)
    {
        // Gathers digits from the whole name, not just its end, so the prefix and kind must hold
        // none: "Ring120" gives 120, but "Ring2x120" would give 2120.
        var digits = string.Concat(recipe.Where(char.IsAsciiDigit));
        return digits == "" ? 0 : int.Parse(digits);
    }

    private static void AddResearchCosts(PackagePayout cost, CommonEquipable item, ImproveCommonHeldItemRequest request, float rate)
    {
        foreach (var light in Next(HistoryLevelCosts, item.HistoryLevel, request.HistoryLevelsToAdd))
            cost.AddImproveItems(ImproveItemName.BottledHistoryLight, light);
        // An arcane level is paid in two kinds of ticket, so the same levels are looked up in both
        // tables.
        foreach (var light in Next(ArcaneLightLevelCosts, item.ArcaneLevel, request.ArcaneLevelsToAdd))
            cost.AddTickets(Constants.ARCANE_LIGHT, light);
        foreach (var bottles in Next(ArcaneEmptyBottleLevelCosts, item.ArcaneLevel, request.ArcaneLevelsToAdd))
            cost.AddTickets(Constants.EMPTY_BOTTLE, bottles);

        // PeculiarDustForLevel alone sets how many ranks are priced. The rare dust and gold tables
        // are read at the same ranks and must be at least as long.
        for (var i = 0; i < Next(PeculiarDustForLevel, item.PeculiarityRank, request.PeculiarityRanksToAdd).Length; i++)
        {
            var rank = item.PeculiarityRank + i;
            cost.AddImproveItems(ImproveItemName.RarePeculiarDust, AtRate(RarePeculiarDustForLevel[rank], rate));
            cost.AddImproveItems(ImproveItemName.PeculiarDust, AtRate(PeculiarDustForLevel[rank], rate));
            cost.AddCurrency(Constants.GOLD, AtRate(PeculiarityGoldForLevel[rank], rate));
        }
    }

    private static void AddTrackCosts(PackagePayout cost, IEquipableModel model, int from, int steps, IBattleStatPresetProvider provider)
    {
        CheckSteps(steps);
        // Chosen once, as it depends on the model and not on the step. An SSR item of an unknown
        // type throws here, even with 0 steps.
        var hammer = HammerFor(model);
        for (var i = 0; i < steps; i++)
        {
            // A step is priced by the preset it arrives at: from 4 with 2 steps, presets 5 and 6
            // are paid. The preset being left serves only to see whether the evolution changes.
            var reached = model.GetStatPreset(provider, from + i + 1);
            AddEquippableCosts(cost, reached, hammer, maestroBrushOverride: model is PostCard ? model.Name : null);
            AddRecipeCost(cost, model, model.GetStatPreset(provider, from + i), reached);
        }
    }

    private static void AddEquippableCosts(PackagePayout cost, EquipablePreset reached, string? hammerOverride, string? maestroBrushOverride)
    {
        if (!string.IsNullOrEmpty(reached.UpgradeTicket))
        {
            // Just the general SSR hammer is swapped for the item's own; other tickets stay as the
            // preset names them.
            var ticket = reached.UpgradeTicket == Constants.HAMMER_SSR ? hammerOverride ?? reached.UpgradeTicket : reached.UpgradeTicket;
            cost.AddTickets(ticket, reached.UpgradeTicketCount);
        }

        if (reached.MaestroBrush > 0)
        {
            // Postcards pay brushes as tokens bound to their own name, other equipment as the
            // common item.
            if (maestroBrushOverride == null) cost.AddImproveItems(ImproveItemName.MaestroBrush, reached.MaestroBrush);
            else cost.AddMaestroBrushToken(maestroBrushOverride, reached.MaestroBrush);
        }

        if (reached.RarePeculiarDust > 0) cost.AddImproveItems(ImproveItemName.RarePeculiarDust, reached.RarePeculiarDust);
        if (reached.DragonEvoOrb > 0) cost.AddImproveItems(ImproveItemName.DragonEvoOrb, reached.DragonEvoOrb);
        if (reached.DivineEvoOrb > 0) cost.AddImproveItems(ImproveItemName.DivineEvoOrb, reached.DivineEvoOrb);
        if (reached.Gold > 0) cost.AddCurrency(Constants.GOLD, reached.Gold);
    }

    private static void AddRecipeCost(PackagePayout cost, IEquipableModel model, EquipablePreset current, EquipablePreset next)
    {
        // A step that changes the evolution takes no recipe, whatever its level. Within one
        // evolution, 99 to 100 is free of it and 100 to 101 takes the recipe for 101.
        if (next.Level > LastLevelWithoutRecipe && current.Evolution == next.Evolution)
            cost.AddRecipes(CreateRecipeName(model, next.Level), 1);
    }

    /// <summary>The next entries of a table, fewer when it ends before.</summary>
    private static ReadOnlySpan<int> Next(int[] table, int current, int count)
    {
        // An item at or past the table's end has nothing left to price, and the early return keeps
        // the slice below within bounds.
        if (count < 1 || current >= table.Length) return [];
        // With 10 entries, a current level of 8 and a count of 5, this gives the entries at 8 and
        // 9.
        return table.AsSpan(current, Math.Min(count, table.Length - current));
    }

    /// <summary>
    /// Halves go to the even neighbour: at rate 0.5, 5 becomes 2 and 7 becomes 4. Rounding is done
    /// per rank, so the sum may differ from rounding the total.
    /// </summary>
    private static int AtRate(int amount, float rate) => (int)MathF.Round(amount * rate, MidpointRounding.ToEven);

    private static string KindOf(IEquipableModel model) => model switch
    {
        PostCard postCard => postCard.Element.ToString(),
        Accessory accessory => accessory.Type.ToString(),
        SubAccessory accessory => accessory.Type.ToString(),
        _ => throw new ArgumentException($"There are no recipes for \"{model.Name}\"."),
    };

    /// <summary>The best equipment has hammers of its own kind.</summary>
    private static string? HammerFor(IEquipableModel model) => model switch
    {
        Accessory { Rarity: AccessoryRarity.SSR } accessory =>
            HammerOf(accessory.Type) ?? throw new InvalidOperationException("Unexpected accesosry type on SSR"),
        SubAccessory { Rarity: AccessoryRarity.SSR } accessory =>
            HammerOf(accessory.Type) ?? throw new InvalidOperationException("Unexpected subaccesosry type on SSR"),
        _ => null,
    };

    /// <summary>
    /// Null means that the type has no hammer, which HammerFor turns into an exception.
    /// </summary>
    private static string? HammerOf(AccessoryType type) => type switch
    {
        AccessoryType.Ring => Constants.HAMMER_RING_SSR,
        AccessoryType.Neck => Constants.HAMMER_NECK_SSR,
        AccessoryType.Ear => Constants.HAMMER_EAR_SSR,
        _ => null,
    };

    private static string? HammerOf(SubAccessoryType type) => type switch
    {
        SubAccessoryType.Perf => Constants.HAMMER_PERF_SSR,
        SubAccessoryType.Broc => Constants.HAMMER_BROC_SSR,
        _ => null,
    };

    /// <summary>
    /// Turns a record that isn't loaded into an error naming the item, instead of a null reference
    /// later in the pricing.
    /// </summary>
    private static IEquipableModel RecordOf(CommonEquipable item) =>
        item.EquipableModel ?? throw new InvalidOperationException($"The item \"{item.ModelType}\" has no content record.");
}
