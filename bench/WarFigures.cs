using System.Diagnostics;
using System.Globalization;
using System.Text.Json.Nodes;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>Measures how the state of a war of 24 houses with 20 teams each is sent after a fight, and how games apply the change.</summary>
public static class WarFigures
{
    private const int Houses = 24;
    private const int Teams = 20;
    private const int Fights = 2000;

    public static void Run()
    {
        var war = Create();
        var told = TreeOf(war);
        var (telling, following, bytes) = (TimeSpan.Zero, TimeSpan.Zero, 0L);
        for (var fight = -Fights; fight < Fights; fight++)
        {
            Fight(war, fight);
            var started = Stopwatch.GetTimestamp();
            var now = TreeOf(war);
            var difference = TextCompression.CompressText(JsonDelta.Between(told, now)!.ToJsonString());
            var sent = Stopwatch.GetTimestamp();
            var followed = JsonDelta.Apply(told, JsonNode.Parse(TextCompression.UncompressBytes(difference)))!;
            _ = CommonUtils.Deserialize<WarClient>(followed.ToJsonString());
            told = now;
            if (fight >= 0)
                (telling, following, bytes) = (telling + Stopwatch.GetElapsedTime(started, sent),
                    following + Stopwatch.GetElapsedTime(sent), bytes + difference.Length);
        }
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"  one fight told in {telling.TotalMilliseconds / Fights:0.00} ms and {bytes / Fights} bytes, followed in {following.TotalMilliseconds / Fights:0.00} ms; the whole war has {CommonUtils.SerializeBinary(war).Length} bytes"));
    }

    private static JsonNode TreeOf(WarClient war) => JsonNode.Parse(CommonUtils.Serialize(war))!;

    private static WarClient Create()
    {
        var war = new WarClient { State = WarPhase.FightPhase, Castles = [], PlatoonInstances = [], AttacksRemainingByGuild = [] };
        for (var house = 0; house < Houses; house++)
        {
            war.AttacksRemainingByGuild[$"HOUSE{house:00000}"] = 1;
            var castle = new WarCastleInstanceClient
            {
                Name = $"a{house}", Owner = $"HOUSE{house:00000}",
                BeingAttackedBy = $"HOUSE{(house + 1) % Houses:00000}", AttackingPlatoons = [], DefendingPlatoons = [], Log = []
            };
            war.Castles.Add(castle);
            for (var team = 0; team < Teams; team++)
            {
                var key = $"USER{house:00}{team / 4:0000}-{team % 4}";
                war.PlatoonInstances[key] = new() { Platoon = key, InCastle = castle.Name };
                (team % 2 == 0 ? castle.AttackingPlatoons : castle.DefendingPlatoons).Add(key);
            }
        }
        return war;
    }

    private static void Fight(WarClient war, int number)
    {
        var castle = war.Castles![Math.Abs(number) % Houses];
        var (winner, loser) = (castle.AttackingPlatoons![0], castle.DefendingPlatoons![0]);
        war.PlatoonInstances![winner].Kills++;
        castle.DefendingPlatoons.RemoveAt(0);
        castle.DefendingPlatoons.Add(loser);
        castle.LastBattle = new() { Attacker = winner, Defender = loser, AttackerKillsAtTime = war.PlatoonInstances[winner].Kills, AttackerWon = true };
        castle.Log = [.. castle.Log!.TakeLast(10), ["WarWonAgainstFormat", winner, loser, $"{war.PlatoonInstances[winner].Kills}"]];
        war.Version++;
    }
}
