using Duskmere;

namespace Nightlore.Server;

/// <summary>The ladder of a shard. Whoever attacks, player or neighbour, does it by the same rules.</summary>
public static class Arena
{
    /// <summary>Strong teams fight long, and the player waits for the list.</summary>
    private const int Trials = 3;
    private const int TrialsOfNewcomers = 10;
    private const int LineupShown = 4;

    public static string ListOf(Player player) => Standings.In(player.Profile.Shard, Standing.Arena);

    public static long ScoreOf(Player player, Call call) => call.World.ValueIn(ListOf(player), player.Uid) ?? call.Content.Arena.FirstScore;

    /// <summary>Some of those nearest to the player's score. Whoever has never fought finds somebody to beat, and nobody with a lower score.</summary>
    public static List<Place> FindOpponents(Player player, Call call)
    {
        var (list, score, count) = (ListOf(player), ScoreOf(player, call), call.Content.Arena.Opponents);
        var near = call.World.AtLeast(list, score, 2 * count).Concat(call.World.Below(list, score, 2 * count)).Where(x => x.Member != player.Uid).ToArray();
        call.Chance.Shuffle(near);
        if (call.World.ValueIn(list, player.Uid) is null)
        {
            var own = SideOf(player, call);
            if (near.OrderBy(static x => x.Value).FirstOrDefault(x => Try(own, SideOf(call.PlayerOf(x.Member), call), call).Take(TrialsOfNewcomers).All(static isWon => isWon)) is { } first)
                near = [first, .. near.Where(x => x != first && x.Value >= first.Value)];
        }
        return [.. near.Take(count)];
    }

    public static List<Place> OfferedBefore(Player player, Call call) =>
        [.. call.World.Get<ArenaState>(player.Uid).Offered.Select(x => new Place(x, call.World.ValueIn(ListOf(player), x) ?? call.Content.Arena.FirstScore, null))];

    /// <summary>By the opponents' user ids.</summary>
    public static Dictionary<string, ArenaOdds> OddsAgainst(List<Place> opponents, Player player, Call call)
    {
        var (own, score) = (SideOf(player, call), ScoreOf(player, call));
        return opponents.ToDictionary(static x => x.Member, x =>
        {
            var theirs = SideOf(call.PlayerOf(x.Member), call);
            return new ArenaOdds
            {
                Lineup = [.. theirs.Mobs.Take(LineupShown).Select(static x => x.ModelType!)],
                Stake = call.Content.Arena.Stake(score, x.Value),
                Chance = Try(own, theirs, call).Take(Trials).Average(static isWon => isWon ? 1f : 0),
            };
        });
    }

    private static FightSide SideOf(Player player, Call call) => FightSide.Of(player, player.Lineup(PlatoonType.Arena), call.World);

    private static IEnumerable<bool> Try(FightSide own, FightSide theirs, Call call) => own.Mobs.Count == 0 || theirs.Mobs.Count == 0 ? [false] : call.Try(own, theirs);

    /// <summary>One fight: it costs an attempt, moves both scores and is kept for both.</summary>
    /// <returns>Nothing if the opponent has nobody to fight with.</returns>
    public static ReplayDesc? Challenge(Player attacker, Player defender, Call call)
    {
        var state = call.World.Get<ArenaState>(attacker.Uid);
        // A last fight in the future was one by a clock that was ahead.
        if (call.Now - state.LastFight is >= 0 and < Constants.ARENA_COOLDOWN_SECONDS)
            throw new Refusal(APIExceptionConstants.ARENA_TOO_SOON);
        var lineup = attacker.Lineup(PlatoonType.Arena);
        if (lineup.Count == 0)
            throw new Refusal(APIExceptionConstants.NO_ARENA_PLATOONS);
        var refills = attacker.Refills;
        if (refills.Progress[RefillableCurrency.Arena].Amount < 1)
            throw new Refusal(APIExceptionConstants.ARENA_CANNOT_AFFORD);

        refills.Progress[RefillableCurrency.Arena].Amount--;
        call.World.Store(attacker.Uid, refills);
        (state.LastFight, state.Offered) = (call.Now, []);
        call.World.Store(attacker.Uid, state);
        // From the first fight on others may attack the player.
        call.World.Enter(ListOf(attacker), attacker.Uid, ScoreOf(attacker, call));
        attacker.Did(Deed.FightArena);

        var against = defender.Lineup(PlatoonType.Arena);
        if (against.Count == 0)
            return null;
        var replay = call.Fight(FightSide.Of(attacker, lineup, call.World), FightSide.Of(defender, against, call.World), ReplayType.Arena, call.Content.Arena.Places[call.Chance.Next(call.Content.Arena.Places.Count)]);
        KeptReplays.Keep(replay, call.World, attacker.Uid, defender.Uid);
        var (winner, loser) = replay.Winner == attacker.Uid ? (attacker, defender) : (defender, attacker);
        var stake = call.Content.Arena.Stake(ScoreOf(winner, call), ScoreOf(loser, call));
        var (won, lost) = (ScoreOf(winner, call) + stake, Math.Max(0, ScoreOf(loser, call) - stake));
        var place = call.World.RankIn(ListOf(winner), winner.Uid);
        call.World.Enter(ListOf(winner), winner.Uid, won);
        call.World.Enter(ListOf(loser), loser.Uid, lost);
        Notice.TellOfPlace(call, winner, loser, place);
        Notice.TellOne(call, defender.Uid, NotificationType.Arena, winner == defender ? "ChallengeWon" : "ChallengeLost", attacker.Profile.CustomName ?? "");
        return replay;
    }
}

public sealed class ArenaState
{
    public long LastFight { get; set; }

    /// <summary>Only they can be challenged, or one would look for the weakest far away.</summary>
    public List<string> Offered { get; set; } = [];
}
