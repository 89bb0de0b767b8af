using Duskmere;

namespace Nightlore.Server;

/// <summary>Fights for a place on a ladder. Whoever attacks, player or neighbour, does it by the same rules.</summary>
public static class Arena
{
    private const int TrialsOfNewcomers = 10;
    private const int LineupShown = 4;
    internal const int MostRefillsAtOnce = 10_000;

    public static string ListOf(Player player) => Standings.In(player.Profile.Shard, Standing.Arena);

    /// <summary>Some of those nearest to the player's score. Whoever has never fought finds somebody to beat, and nobody with a lower score.</summary>
    public static List<Place> FindOpponents(Ladder ladder, Player player, Call call)
    {
        var (list, score, count) = (ladder.List, ladder.ScoreOf(player, call), call.Content.Arena.Opponents);
        var near = call.World.Near(list, score, 4 * count).Where(x => x.Member != player.Uid).ToArray();
        call.Chance.Shuffle(near);
        if (call.World.ValueIn(list, player.Uid) is null)
        {
            if (near.OrderBy(static x => x.Value).FirstOrDefault(x => IsSurelyBeaten(call.PlayerOf(x.Member), player, call)) is { } first)
                near = [first, .. near.Where(x => x != first && x.Value >= first.Value)];
        }
        return [.. near.Take(count)];
    }

    public static List<Place> OfferedBefore(Ladder ladder, Player player, Call call) =>
        [.. ladder.StateOf(player, call).Offered.Select(x => new Place(x, call.World.ValueIn(ladder.List, x) ?? ladder.FirstScore, null))];

    /// <summary>By the opponents' user ids.</summary>
    public static Dictionary<string, ArenaOdds> OddsAgainst(Ladder ladder, List<Place> opponents, Player player, Call call)
    {
        var (own, score) = (player.WorthOf(PlatoonType.Arena), ladder.ScoreOf(player, call));
        // The one who was tried stands first, and whoever has never fought is led there.
        var beaten = call.World.ValueIn(ladder.List, player.Uid) is null && opponents is [var first, ..] && IsSurelyBeaten(call.PlayerOf(first.Member), player, call) ? first.Member : null;
        return opponents.ToDictionary(static x => x.Member, x =>
        {
            var theirs = call.PlayerOf(x.Member).WorthOfDefenders(PlatoonType.Arena);
            return new ArenaOdds
            {
                Lineup = [.. theirs.Take(LineupShown).Select(static x => x.Key)],
                Stake = call.Content.Arena.Stake(score, x.Value),
                Risk = (int)Math.Min(score, call.Content.Arena.Stake(x.Value, score)),
                Chance = x.Member == beaten ? 1 : Odds.Of(own, theirs),
            };
        });
    }

    /// <summary>The first fight is tried before, where it looks good: no curve knows for sure.</summary>
    private static bool IsSurelyBeaten(Player opponent, Player player, Call call) =>
        Odds.Of(player.WorthOf(PlatoonType.Arena), opponent.WorthOfDefenders(PlatoonType.Arena)) > 0.5f
        && player.Lineup(PlatoonType.Arena) is { Count: > 0 } own
        && call.Try(FightSide.Of(player, own, call.World), FightSide.Of(opponent, opponent.Defenders(PlatoonType.Arena), call.World)).Take(TrialsOfNewcomers).All(static isWon => isWon);

    /// <summary>Finds opponents. From now on, they and nobody else can be challenged.</summary>
    /// <param name="rankOf">Takes an opponent and their place in the offer.</param>
    public static (List<UserLeaderboardEntry> Rows, List<GuildLeaderboardEntry> Houses, Dictionary<string, ArenaOdds> Odds) Offer(Ladder ladder, Player player, Func<Place, int, int> rankOf, Call call)
    {
        var opponents = FindOpponents(ladder, player, call);
        List<UserLeaderboardEntry> rows = [.. opponents.Select((x, i) => Rows.Of(x, rankOf(x, i), call)).OfType<UserLeaderboardEntry>()];
        var odds = OddsAgainst(ladder, opponents, player, call);
        var state = ladder.StateOf(player, call);
        state.Offered = [.. rows.Select(static x => x.Uid)];
        ladder.Store(player, state, call);
        return (rows, Rows.HousesOf(rows, call), odds);
    }

    /// <summary>A fight against somebody who was offered, and the reward, which the player has received.</summary>
    public static (ReplayDesc? Replay, PackagePayout Reward) ChallengeOffered(Ladder ladder, Player player, string uid, Call call)
    {
        if (!ladder.StateOf(player, call).Offered.Contains(uid) || call.FindPlayer(uid) is not { } opponent)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        var replay = Challenge(ladder, player, opponent, call);
        var reward = call.Content.Payout(replay?.Winner == player.Uid ? call.Content.Arena.Win : call.Content.Arena.Loss);
        player.Receive(reward);
        return (replay, reward);
    }

    /// <summary>One fight: it costs an attempt, moves both scores and is kept for both.</summary>
    /// <returns>Nothing if the opponent has nobody to fight with.</returns>
    public static ReplayDesc? Challenge(Ladder ladder, Player attacker, Player defender, Call call)
    {
        var state = ladder.StateOf(attacker, call);
        // A last fight in the future was one by a clock that was ahead.
        if (call.Now - state.LastFight is >= 0 and < Constants.ARENA_COOLDOWN_SECONDS)
            throw new Refusal(ladder.TooSoon);
        var lineup = attacker.Lineup(PlatoonType.Arena);
        if (lineup.Count == 0)
            throw new Refusal(APIExceptionConstants.NO_ARENA_PLATOONS);
        var refills = attacker.Refills;
        if (refills.Progress[ladder.Tries].Amount < 1)
            throw new Refusal(ladder.NoTries);

        refills.Progress[ladder.Tries].Amount--;
        call.World.Store(attacker.Uid, refills);
        (state.LastFight, state.Offered) = (call.Now, []);
        ladder.Store(attacker, state, call);
        // From the first fight on others may attack the player.
        call.World.Enter(ladder.List, attacker.Uid, ladder.ScoreOf(attacker, call));
        attacker.Did(ladder.IsBetweenShards ? Deed.FightClusterArena : Deed.FightArena);

        var against = defender.Defenders(PlatoonType.Arena);
        if (against.Count == 0)
            return null;
        var replay = call.Fight(FightSide.Of(attacker, lineup, call.World), FightSide.Of(defender, against, call.World), ladder.Replays, call.Content.Arena.Places[call.Chance.Next(call.Content.Arena.Places.Count)]);
        KeptReplays.Keep(replay, call.World, attacker.Uid, defender.Uid);
        var (winner, loser) = replay.Winner == attacker.Uid ? (attacker, defender) : (defender, attacker);
        var stake = call.Content.Arena.Stake(ladder.ScoreOf(winner, call), ladder.ScoreOf(loser, call));
        var (won, lost) = (ladder.ScoreOf(winner, call) + stake, Math.Max(ladder.IsBetweenShards ? 1 : 0, ladder.ScoreOf(loser, call) - stake));
        var place = call.World.RankIn(ladder.List, winner.Uid);
        call.World.Enter(ladder.List, winner.Uid, won);
        call.World.Enter(ladder.List, loser.Uid, lost);
        if (!ladder.IsBetweenShards)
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
