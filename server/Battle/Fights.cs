using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Computes fights. The game shows them from the same input.</summary>
public static class Fights
{
    /// <summary>Runs the shared battle engine. A draw counts as the defender's win; a fight without end is refused.</summary>
    public static ReplayDesc Fight(this Call call, FightSide attacker, FightSide defender, ReplayType type, string? background = null) =>
        call.TryFight(attacker, defender, type, background) ?? throw new Refusal(APIExceptionConstants.FIGHT_WITHOUT_END);

    /// <returns>Null if neither side can beat the other.</returns>
    public static ReplayDesc? TryFight(this Call call, FightSide attacker, FightSide defender, ReplayType type, string? background = null)
    {
        if (attacker.Mobs.Count == 0)
            throw new Refusal(APIExceptionConstants.NO_PLATOONS_TO_USE);
        if (defender.Mobs.Count == 0)
            throw new ArgumentException($"{defender.Uid} has nobody to fight with.", nameof(defender));

        var config = Describe(attacker, defender);
        config.Seed = call.Chance.Next(int.MaxValue);
        config.BattleBackground = background ?? config.BattleBackground;
        try
        {
            return new()
            {
                Config = config, Type = type, Utx = call.Now, Catalogues = call.Content.BattleEdition,
                Winner = Decide(config, call.Content) ?? defender.Uid
            };
        }
        catch (StuckBattleException)
        {
            return null;
        }
    }

    /// <returns>The winner's user id, or null for a draw.</returns>
    public static string? Decide(ServerBattleConfig config, WorldContent content)
    {
        using var battle = Battle.Over(content.Catalogues);
        battle.SetBattleView(new BattleViewStub());
        var (one, two) = config.CreateLineups();
        battle.StartBattle(one, two, config.Seed);
        return battle.Winner;
    }

    private static ServerBattleConfig Describe(FightSide one, FightSide two) => new()
    {
        P1 = one.Uid,
        P2 = two.Uid,
        P1Name = one.Name,
        P2Name = two.Name,
        P1GuildName = one.GuildName,
        P2GuildName = two.GuildName,
        P1Favorite = one.Favorite,
        P2Favorite = two.Favorite,
        P1Message = one.Message,
        P2Message = two.Message,
        P1TPower = one.TotalPower,
        P2TPower = two.TotalPower,
        P1Mobs = one.Mobs,
        P2Mobs = two.Mobs,
        Team1StatBuffs = one.StatBuffs,
        Team2StatBuffs = two.StatBuffs,
        Team1PassiveBuffs = one.PassiveBuffs,
        Team2PassiveBuffs = two.PassiveBuffs,
        Team1CampusStatBonus = one.CampusStatBonus,
        Team2CampusStatBonus = two.CampusStatBonus,
        Team1Rank = one.Rank,
        Team2Rank = two.Rank,
        Team1WarWins = one.WarWins,
        Team2WarWins = two.WarWins,
        Team1TimePenalty = one.TimePenalty,
        Team2TimePenalty = two.TimePenalty,
        Team1FinalBaseStatScalar = one.FinalBaseStatScalar,
        Team2FinalBaseStatScalar = two.FinalBaseStatScalar,
        P1Extra = one.Extra,
        P2Extra = two.Extra,
    };
}
