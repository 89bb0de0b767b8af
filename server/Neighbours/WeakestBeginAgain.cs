using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// In worlds of older versions, all neighbours have followed the players, and whoever comes later can't beat any of them. So when there is a second
/// player, the weakest begin again. That happens once on each shard.
/// </summary>
internal sealed class WeakestBeginAgain : Job
{
    public static void PlanOnce(int shard, Call call)
    {
        if (call.World.See<Settlement>($"{shard}") is { HasWeak: false } && call.World.Survey(Standings.In(shard, Standing.Players)).Count > 1)
            call.World.Plan<WeakestBeginAgain>($"{shard}", call.Now);
    }

    public override void Run(Call call, string subject, long due)
    {
        if (call.World.Find<Settlement>(subject) is not { HasWeak: false } settlement)
            return;
        settlement.HasWeak = true;
        call.World.Store(subject, settlement);
        var usual = Ladder.UsualStrengthOn(ShardOf(subject), isBetweenShards: false, call);
        foreach (var player in call.FindPlayers(call.World.Survey(Standings.In(ShardOf(subject), Standing.Neighbours)).Select(static x => x.Member)))
        {
            if (call.World.Find<Neighbour>(player.Uid) is { StaysBehind: false } neighbour
                && call.Content.Neighbours.IsBehind(neighbour.Number) && !IsNeeded(player, call))
            {
                Neighbours.BeginAgain(neighbour, player, usual, call);
            }
        }
    }

    /// <summary>Whether players would miss the neighbour's strength.</summary>
    private static bool IsNeeded(Player neighbour, Call call) =>
        neighbour.HouseSeen?.Members?[neighbour.Uid].Role == GuildRole.GrandMaster || Neighbours.LivesWithPlayers(neighbour, call)
            || neighbour.Friendships.Friends.Count > 0;
}
