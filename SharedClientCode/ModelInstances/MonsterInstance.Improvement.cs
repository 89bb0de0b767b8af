/*
 * Raises a character's progress on request. The first overload checks everything before it writes,
 * so an exception leaves the character as it was; the second trains potential step by step,
 * measured against the maximum for the player's rank.
 */
using Duskmere;

namespace Brindle.Battle;

public sealed partial class MonsterInstance
{
    /// <summary>Applies the whole request, or throws and changes nothing.</summary>
    public void ApplyChange(ImproveCharacterRequest request)
    {
        if (request.XpToSpend < 0 || request.LimitBreaksToAdd < 0 || request.AwkToAdd < 0)
            throw new InvalidOperationException("An improvement can't take progress away");

        // The cap follows the limit breaks reached so far, not those asked for. XP can be spent
        // only below it and a limit break needs it reached, so one request can't do both.
        var xpCap = Tables.CharXpAtLevel(Tables.MaxCharacterLevel(LimitBreak));
        // Comparing with what is left avoids an overflow of the sum.
        if (request.XpToSpend > 0 && request.XpToSpend > xpCap - Xp)
            throw new InvalidOperationException("Tried to go over max level for limit breaks");

        if (request.LimitBreaksToAdd > 0)
        {
            if (request.LimitBreaksToAdd > Tables.MaxLimitBreaks(Record.Rarity) - LimitBreak)
                throw new InvalidOperationException("Tried to go over max limit breaks for rarity");
            if (Xp < xpCap)
                throw new InvalidOperationException("Tried to limit break without max xp for the threshold");
        }

        if (request.AwkToAdd > 0 && request.AwkToAdd > Tables.MAX_AWAKENING - Awakening)
            throw new InvalidOperationException("Tried to go over max awk");

        Xp += request.XpToSpend;
        LimitBreak += request.LimitBreaksToAdd;
        Awakening += request.AwkToAdd;
    }

    /// <summary>Each step gives less than the one before.</summary>
    public bool ApplyChange(ImproveCharacterPotentialRequest request, int playerRank)
    {
        Tables.CheckSteps(request.PotentialToAdd);
        var maximum = CurrentMaxPotential(playerRank);
        // Each gain depends on the potential just reached, so the steps can't be taken at once.
        for (var step = 0; step < request.PotentialToAdd; step++)
            Potential += Tables.PotentialToGain(Potential, maximum, request.TrainingClass);
        return true;
    }
}
