/*
 * Prices character upgrades as a PackagePayout, without changing the character. Experience, limit
 * breaks and awakening are added to one package, while potential training is priced by a method of
 * its own that takes stones or drinks according to the class. Prices are counted from the
 * character's present values, so they must be worked out before the upgrade is applied. A request
 * over a limit throws, and no package is returned.
 */
using Brindle.Battle;

namespace Duskmere;

public static partial class Tables
{
    /// <summary>Stones for one step of the best training.</summary>
    private const int PotentialStonesCost = 200;

    /// <summary>More than any player can pay for, and few enough to compute at once.</summary>
    private const int MostSteps = 10000;

    public static PackagePayout CostToImproveCharacter(MonsterInstance character, ImproveCharacterRequest request)
    {
        var cost = new PackagePayout();
        // One seed per point of experience. The checked cast throws above 2,147,483,647 instead of
        // wrapping to a wrong price.
        if (request.XpToSpend > 0) cost.AddImproveItems(ImproveItemName.ExpSeed, checked((int)request.XpToSpend));

        if (request.LimitBreaksToAdd > 0)
        {
            var rarity = RecordOf(character).Rarity;
            // Comparing with what is left, rather than adding the request to the present value,
            // keeps a huge request from overflowing past the test.
            if (request.LimitBreaksToAdd > MaxLimitBreaks(rarity) - character.LimitBreak)
                throw new InvalidOperationException("Limit break over max");

            var fruits = LimitBreakPotionsNeeded(rarity);
            // The table is indexed by the limit break a step starts from: adding 2 at limit break
            // 3 takes entries 3 and 4. The test above has to come first, as it bounds the index.
            for (var i = 0; i < request.LimitBreaksToAdd; i++)
                cost.AddImproveItems(ImproveItemName.LimBreakFruit, fruits[character.LimitBreak + i]);
        }

        if (request.AwkToAdd > 0)
        {
            if (request.AwkToAdd > MAX_AWAKENING - character.Awakening)
                throw new InvalidOperationException("Character Awakening over max");
            cost.AddAwkToken(character.ModelType, request.AwkToAdd * AWAKENING_MONSTER_COST);
        }

        return cost;
    }

    public static PackagePayout CostToImproveCharacterPotential(ImproveCharacterPotentialRequest request)
    {
        // Bounds the count before it is multiplied: 10,000 steps at 200 stones make 2,000,000,
        // well within an int.
        CheckSteps(request.PotentialToAdd);
        var cost = new PackagePayout();
        if (request.TrainingClass == PotentialTrainingClass.S)
            cost.AddCurrency(Constants.FSTONES, request.PotentialToAdd * PotentialStonesCost);
        else if (GetPotentialImproveItem(request.TrainingClass) is { } drink)
            cost.AddImproveItems(drink, request.PotentialToAdd * POTENTIAL_POTION_COST);
        return cost;
    }

    /// <summary>The drink that a class of training takes; the best one takes stones instead.</summary>
    public static ImproveItemName? GetPotentialImproveItem(PotentialTrainingClass trainingClass) => trainingClass switch
    {
        PotentialTrainingClass.C => ImproveItemName.PotentialDrinkC,
        PotentialTrainingClass.B => ImproveItemName.PotentialDrinkB,
        PotentialTrainingClass.A => ImproveItemName.PotentialDrinkA,
        _ => null,
    };

    /// <summary>For steps that are counted one by one.</summary>
    internal static void CheckSteps(int steps)
    {
        // Zero is allowed and costs nothing. The upper bound also limits the loop in
        // AddTrackCosts, which looks up presets for each step.
        if (steps is < 0 or > MostSteps) throw new InvalidOperationException($"An improvement takes 0 to {MostSteps} steps at once, not {steps}");
    }

    /// <summary>
    /// Rarities other than R and SR use the SSR table.
    /// </summary>
    private static int[] LimitBreakPotionsNeeded(MonsterRarity rarity) => rarity switch
    {
        MonsterRarity.R => LimitBreakPotionsNeededR,
        MonsterRarity.SR => LimitBreakPotionsNeededSR,
        _ => LimitBreakPotionsNeededSSR,
    };

    private static Monster RecordOf(MonsterInstance character) =>
        character.Monster ?? throw new InvalidOperationException($"The character \"{character.ModelType}\" has no content record.");
}
