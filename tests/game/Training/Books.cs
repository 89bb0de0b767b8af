using Brindle.Battle;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Checks that the game has the same data about a player as the world has stored.</summary>
internal static class Books
{
    /// <param name="story">What was done before, to be printed with a failure.</param>
    public static void AssertSame(World stored, Server.Player player, PlayerDataService game, List<string> story)
    {
        Same(player.Table(Stock.Currencies), game.Currencies);
        Same(player.Table(Stock.Tickets), game.Tickets);
        Same(player.Table(Stock.ImproveItems), game.ImproveItems);
        Same(player.Table(Stock.Recipes), game.Recipes);
        Same(player.Table(Stock.Chests), game.Chests.ToDictionary(static x => x.Key, static x => (long)x.Value.Quantity));
        Same(player.Table(Stock.AwkTokens), game.AwkTokens);
        Same(player.Table(Stock.MaestroBrushTokens), game.MaestroBrushTokens);
        Same(player.Table(Stock.Awks), game.Awks);
        Same(player.Table(Stock.FreeGems), game.FreeGems);
        Same(player.Table(Stock.TotalGems), game.TotalGems);
        Same(player.Table(Stock.CommonAccessories), game.CommonAccessoryData);
        Same(player.Table(Stock.CommonSubAccessories), game.CommonSubAccessoryData);
        Same(player.Table(Stock.CommonSubAccessoriesMax), game.CommonSubAccessoryMaxData);
        Same(stored.All<MonsterInstance>(player.Uid), game.MonsterData);
        Same(stored.All<PostCardInstance>(player.Uid), game.PostCardData);
        Same(stored.All<AccessoryInstance>(player.Uid), game.AccessoryData);
        Same(stored.All<SubAccessoryInstance>(player.Uid), game.SubAccessoryData);
        Same(stored.All<SpiritInstance>(player.Uid), game.SpiritData);
        Assert.Equal(player.TotalPower(), game.TotalPower);

        void Same<T>(IReadOnlyDictionary<string, T> expected, IReadOnlyDictionary<string, T> actual) => AssertSame(expected, actual, story);
    }

    /// <summary>An amount of zero counts the same as a missing entry.</summary>
    public static void AssertSame<T>(IReadOnlyDictionary<string, T> expected, IReadOnlyDictionary<string, T> actual, List<string> story)
    {
        var different = expected.Keys.Union(actual.Keys).Where(x => Write(expected, x) != Write(actual, x));
        Assert.True(!different.Any(),
            string.Join('\n', different.Select(x => $"{x}: {Write(expected, x)} is now {Write(actual, x)}").Append("after").Concat(story.TakeLast(60))));
    }

    private static string Write<T>(IReadOnlyDictionary<string, T> table, string key) =>
        table.TryGetValue(key, out var value) && value is not (null or 0L) ? CommonUtils.Serialize(value) : "nothing";
}
