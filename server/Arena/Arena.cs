using Duskmere;

namespace Nightlore.Server;

/// <summary>Fights for a place on a ladder. Whoever attacks, player or neighbour, does it by the same rules.</summary>
public static class Arena
{
    private const double BestChance = 0.9;
    private const double BestChanceOfNewcomers = 0.99;

    /// <summary>Of so many of about the same strength, one of those with the fewest points comes: that leaves enough above for the stronger ones.</summary>
    private const int Nearest = 4;
    private const int Choice = 2;
    private const int MostMet = 5;
    internal const int MostRefillsAtOnce = 10_000;

    public static string ListOf(Player player) => Standings.In(player.ProfileSeen.Shard, Standing.Arena);

    /// <summary>
    /// From somebody whom the player's own team mostly beats to somebody who mostly beats it. Each is stronger than the one before and has more points.
    /// Whoever has never fought finds somebody to beat first.
    /// </summary>
    /// <param name="known">They come again only where there are few others.</param>
    public static List<Place> FindOpponents(Ladder ladder, Player player, List<string> known, Call call)
    {
        var (own, count) = (Odds.StrengthOf(player.WorthOfDefenders(PlatoonType.Arena)), call.Content.Arena.Opponents);
        var isNew = call.World.ValueIn(ladder.List, player.Uid) is null;
        var found = new List<Rival>();
        for (var i = 0; i < count; i++)
        {
            var isFirst = isNew && i == 0;
            var chance = isFirst ? BestChanceOfNewcomers : BestChance + (1 - 2 * BestChance) * i / (count - 1);
            var fitting = ladder.FindAsStrongAs(Odds.StrengthFor(chance, own), call).Where(x => x.Uid != player.Uid && (found is not [.., var last] || x.Strength > last.Strength && x.Score > last.Score));
            var near = (isFirst
                ? fitting.Take(Nearest).OrderBy(x => known.Contains(x.Uid)).ThenBy(static x => x.Strength).Take(1)
                : fitting.Take(Nearest).OrderBy(x => known.Contains(x.Uid)).ThenBy(static x => x.Score).Take(Choice)).ToArray();
            if (near.Length > 0)
                found.Add(near[call.Chance.Next(near.Length)]);
        }
        // Of people who haven't trained since the world learnt to compare teams, only the points are known.
        return found.Count > 0 ? found.ConvertAll(static x => new Place(x.Uid, x.Score, null)) : [.. call.World.Near(ladder.List, ladder.ScoreOf(player, call), count).Where(x => x.Member != player.Uid)];
    }

    /// <summary>Neighbours who drop in on a player in the course of a day.</summary>
    public static List<Player> FindAttackers(Ladder ladder, Player player, Call call)
    {
        var near = FindOpponents(ladder, player, [], call).Where(x => call.World.Find<Neighbour>(x.Member) is not null).ToArray();
        call.Chance.Shuffle(near);
        return [.. call.FindPlayers(near.Select(static x => x.Member)).Where(x => !HasJustFought(ladder.StateOf(x, call), call) && x.Refills.Progress[ladder.Tries].Amount > 0)
            .Take(call.Chance.Next(call.Content.Arena.MostAttacksPerDay + 1))];
    }

    /// <summary>Finds opponents. From now on, they and nobody else can be challenged.</summary>
    /// <param name="rankOf">Takes an opponent and their place in the offer.</param>
    public static (List<UserLeaderboardEntry> Rows, List<GuildLeaderboardEntry> Houses) Offer(Ladder ladder, Player player, Func<Place, int, int> rankOf, Call call)
    {
        var state = ladder.StateOf(player, call);
        // Some of many rivals are always training. Who they are now is good enough.
        var (rows, houses) = call.World.Glance(() =>
        {
            var opponents = FindOpponents(ladder, player, [.. state.Offered, .. state.Met], call);
            List<UserLeaderboardEntry> rows = [.. opponents.Select((x, i) => Rows.Of(x, rankOf(x, i), call)).OfType<UserLeaderboardEntry>()];
            return (rows, Rows.HousesOf(rows, call));
        });
        state.Offered = [.. rows.Select(static x => x.Uid)];
        ladder.Store(player, state, call);
        return (rows, houses);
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

    /// <summary>A last fight in the future was one by a clock that was ahead.</summary>
    private static bool HasJustFought(ArenaState state, Call call) => call.Now - state.LastFight is >= 0 and < Constants.ARENA_COOLDOWN_SECONDS;

    /// <summary>One fight: it costs an attempt, moves both scores and is kept for both.</summary>
    /// <returns>Nothing if the opponent has nobody to fight with.</returns>
    public static ReplayDesc? Challenge(Ladder ladder, Player attacker, Player defender, Call call)
    {
        var state = ladder.StateOf(attacker, call);
        if (HasJustFought(state, call))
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
        state.Met = [defender.Uid, .. state.Met.Where(x => x != defender.Uid).Take(MostMet - 1)];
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
        var own = ladder.ScoreOf(attacker, call);
        // Whoever is just being attacked by others, too, keeps nobody waiting.
        var (theirs, place) = call.World.Glance(() => (ladder.ScoreOf(defender, call), call.World.RankIn(ladder.List, winner.Uid)));
        var stake = winner == attacker ? call.Content.Arena.Stake(own, theirs) : -call.Content.Arena.Stake(theirs, own);
        var least = ladder.IsBetweenShards ? 1 : 0;
        call.World.Enter(ladder.List, attacker.Uid, Math.Max(least, own + stake));
        if (!call.World.Shift(ladder.List, defender.Uid, -stake, least))
            call.World.Enter(ladder.List, defender.Uid, Math.Max(least, theirs - stake));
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

    /// <summary>Whom the player has challenged last, the latest first: others are more fun.</summary>
    public List<string> Met { get; set; } = [];
}
