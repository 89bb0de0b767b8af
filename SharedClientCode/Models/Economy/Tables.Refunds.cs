/*
 * Works out what a player gets back when equipment is reset or sold, and adds it to a
 * PackagePayout. Refund picks the method by the kind of item and returns a new package without
 * gems, while the BuildRefundPackage overloads add to the caller's package and include them. The
 * Sell methods build on those, then add the recipes of the steps taken and the sale value of the
 * preset. Nothing here lowers the item's own levels or takes out its gems.
 */
using Brindle.Battle;

namespace Duskmere;

public static partial class Tables
{
    /// <param name="resetLevel">A postcard gives its levels back, too.</param>
    public static PackagePayout Refund(CommonEquipable piece, IBattleStatPresetProvider provider, bool resetLevel) => piece switch
    {
        PostCardInstance x => RefundPostCard(x, provider, resetLevel),
        AccessoryInstance x => RefundAccessory(x),
        SubAccessoryInstance x => RefundSubAccessory(x),
        _ => throw new ArgumentException($"Nobody resets a {piece.GetType().Name}."),
    };

    /// <summary>What comes back when a postcard's research is reset, without its gems.</summary>
    public static PackagePayout RefundPostCard(PostCardInstance postCard, IBattleStatPresetProvider provider, bool resetLevel)
    {
        var refund = new PackagePayout();
        AddRefund(refund, postCard, provider, resetLevel);
        return refund;
    }

    /// <summary>
    /// Accessories get their research back only; the levels on the upgrade track are left out, so
    /// there is no resetLevel to pass.
    /// </summary>
    public static PackagePayout RefundAccessory(AccessoryInstance accessory)
    {
        var refund = new PackagePayout();
        AddResearchRefund(refund, accessory, FullRate);
        return refund;
    }

    public static PackagePayout RefundSubAccessory(SubAccessoryInstance accessory)
    {
        var refund = new PackagePayout();
        // The rate touches only the peculiarity materials; history and arcane costs come back in
        // full here, too.
        AddResearchRefund(refund, accessory, SubAccessoryRate);
        return refund;
    }

    /// <summary>The refund with the gems.</summary>
    public static void BuildRefundPackage(
        PostCardInstance postCard,
        PackagePayout refund,
        IBattleStatPresetProvider provider,
        bool resetLevel)
    {
        // Gems are added here and not in AddRefund, because RefundPostCard shares that method and
        // must leave them out.
        AddGems(refund, postCard);
        AddRefund(refund, postCard, provider, resetLevel);
    }

    public static void BuildRefundPackage(AccessoryInstance accessory, PackagePayout refund)
    {
        AddGems(refund, accessory);
        AddResearchRefund(refund, accessory, FullRate);
    }

    public static void BuildRefundPackage(SubAccessoryInstance accessory, PackagePayout refund)
    {
        AddGems(refund, accessory);
        AddResearchRefund(refund, accessory, SubAccessoryRate);
    }

    /// <summary>The recipes of every step taken so far.</summary>
    public static void BuildRefundRecipesPackage(CommonEquipable accessory, PackagePayout refund, IBattleStatPresetProvider provider)
    {
        // The track belongs to the shared record, while the item only knows how far it has
        // climbed. An index of 3 adds the recipes from 0 to 1, 1 to 2 and 2 to 3; an index of 0
        // adds nothing.
        var model = RecordOf(accessory);
        for (var step = 0; step < accessory.BattleStatTrackIndex; step++)
            AddRecipeCost(refund, model, model.GetStatPreset(provider, step), model.GetStatPreset(provider, step + 1));
    }

    /// <summary>
    /// Adds up gems, research, recipes and the sale value, in that order, all in the caller's
    /// package.
    /// </summary>
    public static void SellAccessory(AccessoryInstance accessory, PackagePayout payout, IBattleStatPresetProvider provider)
    {
        BuildRefundPackage(accessory, payout);
        BuildRefundRecipesPackage(accessory, payout, provider);
        // Without a record the hammer stays null, which matters only if the preset pays a variable
        // amount.
        var hammer = accessory.Accessory is { } record ? HammerOf(record.Type) : null;
        AddSale(payout, accessory.GetStatPreset(provider), hammer, "Unknown accessory type for SellVariable in preset");
    }

    /// <summary>
    /// Runs the same steps as SellAccessory, but its peculiarity materials come back at
    /// SubAccessoryRate.
    /// </summary>
    public static void SellSubAccessory(SubAccessoryInstance accessory, PackagePayout payout, IBattleStatPresetProvider provider)
    {
        BuildRefundPackage(accessory, payout);
        BuildRefundRecipesPackage(accessory, payout, provider);
        var hammer = accessory.SubAccessory is { } record ? HammerOf(record.Type) : null;
        AddSale(payout, accessory.GetStatPreset(provider), hammer, "Unknown subaccessory type for SellVariable in preset");
    }

    private static void AddRefund(PackagePayout refund, PostCardInstance postCard, IBattleStatPresetProvider provider, bool resetLevel)
    {
        AddResearchRefund(refund, postCard, FullRate);
        // The track costs count from step 0 up to the current one, so the whole climb is paid
        // back, not just the last step.
        if (resetLevel) AddTrackCosts(refund, RecordOf(postCard), 0, postCard.BattleStatTrackIndex, provider);
    }

    /// <summary>
    /// Each amount is added only when above 0. The unknownType text becomes the exception's message
    /// when a variable amount has no hammer to be paid in.
    /// </summary>
    private static void AddSale(PackagePayout payout, EquipablePreset preset, string? hammer, string unknownType)
    {
        if (preset.SellGold > 0) payout.AddCurrency(Constants.GOLD, preset.SellGold);
        if (preset.SellArcaneLight > 0) payout.AddTickets(Constants.ARCANE_LIGHT, preset.SellArcaneLight);
        if (preset.SellDivineEvoOrb > 0) payout.AddImproveItems(ImproveItemName.DivineEvoOrb, preset.SellDivineEvoOrb);
        if (preset.SellVariable > 0) payout.AddTickets(hammer ?? throw new InvalidOperationException(unknownType), preset.SellVariable);
    }

    private static void AddGems(PackagePayout refund, CommonEquipable item)
    {
        // An item without a gem list counts as one without gems.
        foreach (var gem in item.Gems ?? [])
        {
            // Empty slots are skipped; each filled one gives back one gem, so two of the same name
            // add 1 twice.
            if (!string.IsNullOrEmpty(gem)) refund.AddGems(gem, 1);
        }
    }

    /// <summary>Unlike prices, refunds leave out what is zero.</summary>
    private static void AddResearchRefund(PackagePayout refund, CommonEquipable item, float rate)
    {
        // Entry n holds the cost of going from level n to n + 1, so level 3 pays back entries 2, 1
        // and 0, and level 0 none.
        for (var level = item.HistoryLevel - 1; level >= 0; level--)
            refund.AddImproveItems(ImproveItemName.BottledHistoryLight, HistoryLevelCosts[level]);
        for (var level = item.ArcaneLevel - 1; level >= 0; level--)
            refund.AddTickets(Constants.ARCANE_LIGHT, ArcaneLightLevelCosts[level]);
        for (var level = item.ArcaneLevel - 1; level >= 0; level--)
            refund.AddTickets(Constants.EMPTY_BOTTLE, ArcaneEmptyBottleLevelCosts[level]);

        for (var rank = item.PeculiarityRank - 1; rank >= 0; rank--)
        {
            // The three tables are read at the same rank, so each must have an entry for every
            // rank an item can reach.
            var (rareDust, dust, gold) = (RarePeculiarDustForLevel[rank], PeculiarDustForLevel[rank], PeculiarityGoldForLevel[rank]);
            // The zero check looks at the table's amount, before the rate is applied.
            if (rareDust > 0) refund.AddImproveItems(ImproveItemName.RarePeculiarDust, AtRate(rareDust, rate));
            if (dust > 0) refund.AddImproveItems(ImproveItemName.PeculiarDust, AtRate(dust, rate));
            if (gold > 0) refund.AddCurrency(Constants.GOLD, AtRate(gold, rate));
        }
    }
}
