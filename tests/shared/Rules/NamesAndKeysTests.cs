using Duskmere;
using Xunit;

namespace Nightlore.Tests.Rules;

public class NamesAndKeysTests
{
    [Fact]
    public void War_names_come_apart_and_wrong_ones_are_refused()
    {
        Assert.Equal(("X-Y", "Legend", 3), (
            WarConstants.ClusterFromInstance("X-Y-Legend-3"),
            WarConstants.LeagueFromInstance("X-Y-Legend-3"),
            WarConstants.LeagueNumberFromInstance("X-Y-Legend-3")));
        Assert.Equal(["A", "C", "Z"], new[] { 0, 3, 27 }.Select(number => WarConstants.LeagueGroupIDFromInstance("X-Hero-" + number)));
        Assert.Equal(["Legend-1", "Legend-2", "Hero-1"], WarConstants.GetClusterWarLeagueGroupIDs(2, 1, 0));
        Assert.Equal(["C-Veteran-1"], WarConstants.GetClusterWarLeagueGroupIDs(0, 0, 1, "C"));
        Assert.Equal("War/ClusterMap2_Keep_Short", WarConstants.CastleShortNameKey(2, "Keep", isCluster: true));

        foreach (var read in new Func<string, object>[] { WarConstants.ClusterFromInstance, WarConstants.LeagueFromInstance,
            name => WarConstants.LeagueNumberFromInstance(name) })
        {
            Assert.Equal("Bad cluster war name:12", Assert.Throws<ArgumentException>(() => read("12")).Message);
        }

        Assert.Throws<ArgumentException>(() => WarConstants.LeagueIndexFromInstance("X-Bronze-1"));
    }

    [Theory]
    [InlineData("War/WarMap3", "UI", "War", "WarMap3")]
    [InlineData("a/b/c", null, "a", "b/c")]
    [InlineData("Close", null, "UI", "Close")]
    [InlineData("Close", "Shop", "Shop", "Close")]
    [InlineData("", null, null, "")]
    public void Text_keys_name_their_table(string key, string? defaultTable, string? table, string entry) =>
        Assert.Equal((table, entry), WarConstants.SplitTableAndEntryFromKey(key, defaultTable));

    [Fact]
    public void Every_character_belongs_to_a_house()
    {
        Assert.Equal(Constants.MobShortNameToTeam.Keys, Constants.TeamToShortName.Values.SelectMany(static x => x));
        Assert.Equal(["Lau", "Odo", "Jsn", "Ian"], Constants.TeamToShortName["Grimfen"]);
        Assert.Equal(("Grimfen", "Jason", "Grimfen"),
            (Constants.MobShortNameToTeam["Jsn"], Constants.MobNameShortToFull["Jsn"], Constants.MobNameToTeam["Jason"]));
    }

    [Fact]
    public void Topics_and_cache_entries_have_the_names_that_the_server_gives_them()
    {
        Assert.Equal("UserPrv--DirectTo", CacheAndStreamConstants.DirectToUserStreamKey(""));
        Assert.Equal("Public-GWarReplay-7-C3", CacheAndStreamConstants.GuildWarReplayStreamKey("7", "C3"));
        Assert.Equal("Public-WClient-A-Hero-1", CacheAndStreamConstants.GuildWarStateKey("A-Hero-1"));
        Assert.Equal("Public-ShardNoti-12", CacheAndStreamConstants.ShardNotificationsKey(12));
        Assert.Equal("Public-Shard-0", ChatConstants.ShardRoomKey(0));
        Assert.Equal("GuildPrv-g", ChatConstants.GuildPrivateRoomKey("g"));
        Assert.Equal("UserPrv-me-GroupChat", ChatConstants.GroupChatMessagesKey("me"));
    }

    [Fact]
    public void Inventory_keys_are_equal_by_what_they_address()
    {
        var gold = new InventoryKey("Currencies", "Gold");

        Assert.Equal(gold, new InventoryKey("Currencies", "Gold", extra: 5));
        Assert.Equal(gold.GetHashCode(), new InventoryKey("Currencies", "Gold", extra: 5).GetHashCode());
        Assert.NotEqual(gold, new InventoryKey("Currencies", "gold"));
        Assert.NotEqual(gold, new InventoryKey("Tickets", "Gold"));
        Assert.Equal(("Currencies:Gold", ":Gold"), (gold.ToString(), new InventoryKey(null, "Gold").ToString()));
        Assert.False(new InventoryKey("Currencies", "").IsValid());

        var trade = new InventoryExchangeShopKey("Moon", "Seed");
        Assert.True(trade == new InventoryExchangeShopKey("Moon", "Seed") && trade != new InventoryExchangeShopKey("Moon", "Dust"));
        Assert.False(new InventoryKey("Shop", "Moon").Equals(trade));
        Assert.False(new InventoryExchangeShopKey("Moon", "").IsValid());
    }

    [Fact]
    public void Guild_settings_are_split_between_the_officers()
    {
        static bool May(GuildRole role, bool power = false, bool intro = false, bool message = false) =>
            role.CanUpdateSettings(power, autoAccept: false, intro, message);

        Assert.True(May(GuildRole.Master) && May(GuildRole.Strategist, message: true) && May(GuildRole.Minister, intro: true));
        Assert.False(May(GuildRole.Strategist, power: true) || May(GuildRole.Minister, message: true)
            || May(GuildRole.Knight, power: true, intro: true, message: true));
        Assert.Equal([1, 2, 1, 1, -1, -1], Enum.GetValues<GuildRole>()[..6].Select(role => role.MaxOfRole()));
    }
}
