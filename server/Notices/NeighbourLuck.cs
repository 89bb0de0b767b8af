using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// While players are online, a neighbour grows every few minutes, and players are told of successes. If there are none, two of the best neighbours
/// fight in the arena, or one gets a new character.
/// </summary>
internal sealed class NeighbourLuck : Job
{
    private const long SecondsAround = 6 * 3600;

    /// <summary>A job that is later than this was due while no server ran, and is skipped.</summary>
    private const long SecondsStoodStill = 600;
    private const int MostLooked = 10;
    private const int Best = 6;

    /// <summary>Called whenever a player turns out to be there.</summary>
    public static void Begin(int shard, Call call)
    {
        if (!call.World.IsPlanned<NeighbourLuck>($"{shard}"))
            call.World.Plan<NeighbourLuck>($"{shard}", Next(call));
    }

    public override void Run(Call call, string subject, long due)
    {
        if (due < call.Now - SecondsStoodStill)
        {
            call.World.Plan<NeighbourLuck>(subject, Next(call));
            return;
        }
        var shard = ShardOf(subject);
        if (!call.FindPlayers(call.World.Survey(Standings.In(shard, Standing.Players)).Select(static x => x.Member))
            .Any(x => x.Profile.LastLogin > call.Now - SecondsAround))
        {
            return;
        }
        call.World.Plan<NeighbourLuck>(subject, Next(call));
        var all = call.World.Survey(Standings.In(shard, Standing.Neighbours)).Select(static x => x.Member).ToArray();
        call.Chance.Shuffle(all);
        var neighbours = call.FindPlayers(all).Take(MostLooked).ToArray();
        if (neighbours.Length == 0 || neighbours.Any(x => HasLuck(x, call)))
            return;
        // A rare guest would make those strong who should stay behind.
        if (call.Chance.Next(2) == 0 && Array.Find(neighbours, x => call.World.See<Neighbour>(x.Uid)?.StaysBehind == false) is { } lucky)
            Invite(lucky, call);
        else
            LetBestFight(shard, call);
    }

    private static void Invite(Player neighbour, Call call)
    {
        var strangers = call.Content.Catalogues.GetAll<Monster>()
            .Where(x => x is { Visible: true, Rarity: MonsterRarity.SSR } && !neighbour.Owns(x.Name)).ToArray();
        if (strangers.Length == 0)
            return;
        var guest = strangers[call.Chance.Next(strangers.Length)].Name;
        neighbour.Receive(new() { Mobs = [guest] });
        Notice.TellOfGuest(call, neighbour, guest);
    }

    private static bool HasLuck(Player neighbour, Call call)
    {
        var before = call.World.All<MonsterInstance>(neighbour.Uid).ToDictionary(static x => x.Key, static x => x.Value.Awakening);
        var floor = neighbour.Record.TowerFloor;
        Neighbours.GetOn(neighbour, call);
        foreach (var (name, character) in call.World.All<MonsterInstance>(neighbour.Uid))
        {
            if (!before.TryGetValue(name, out var awakening))
            {
                Notice.TellOfGuest(call, neighbour, name);
                return true;
            }
            if (awakening < Tables.MAX_AWAKENING && character.Awakening >= Tables.MAX_AWAKENING)
            {
                Notice.TellIfAwake(call, neighbour, character, awakening);
                return true;
            }
        }
        if (neighbour.Record.TowerFloor == floor)
            return false;
        Notice.Tell(call, neighbour, "Floor", $"{neighbour.Record.TowerFloor}");
        return true;
    }

    private static void LetBestFight(int shard, Call call)
    {
        var best = call.FindPlayers(call.World.Top(Standings.In(shard, Standing.Arena), Best).Select(static x => x.Member))
            .Where(x => call.World.IsNeighbour(x.Uid)).ToArray();
        if (best.Length < 2)
            return;
        call.Chance.Shuffle(best);
        var (attacker, defender) = (best[0], best[1]);
        var ladder = Ladder.OfShard(attacker, call);
        if (Arena.MayFight(ladder, attacker, call))
            Arena.Challenge(ladder, attacker, defender, call);
    }

    private static long Next(Call call) => call.Now + call.Chance.Next(5 * 60, 12 * 60);
}
