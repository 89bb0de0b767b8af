using Brindle.Battle;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class CompanionTests
{
    /// <summary>The first evenings are equally hard with each of the companions.</summary>
    [Fact]
    public async Task One_of_four_joins_and_all_are_equally_strong()
    {
        await using var world = await TestWorld.StartAsync();
        var powers = new List<long>();
        foreach (var name in new[] { "CharLinAcademy", "CharWesAcademy", "CharQuiAcademy", "CharCasAcademy" })
        {
            var player = await world.CreatePlayerAsync(companion: "");
            Assert.Equal(APIExceptionConstants.NOT_FOUND, (await ChooseAsync("CharPerAcademy")).ExpectedErrorKey);
            var joined = await ChooseAsync(name);
            Assert.Null(joined.ExpectedErrorKey);
            powers.Add(joined.Incidentals.TotalPower!.Value);
            Assert.Equal(APIExceptionConstants.STARTER_ALREADY_CLAIMED, (await ChooseAsync(name)).ExpectedErrorKey);
            // The first lesson is about a postcard in the companion's pocket.
            await world.Server.DoAsync(x => Assert.Contains(
                x.World.All<PostCardInstance>(player.Uid).Keys,
                card => EquipRules.Suits(x.Content.Catalogues.Get<Monster>(name)!, x.Content.Catalogues.Get<PostCard>(card)!)));

            Task<UserSettingsResponse> ChooseAsync(string who) => player.SendAsync<UserSettingsResponse>(new UserSettingsRequest { ClaimStarter = who });
        }
        Assert.True(powers.Max() < powers.Min() * 1.05, string.Join(", ", powers));
    }

    /// <summary>A player may choose a companion who already came with the first invitations. The other guests are then drawn anew.</summary>
    [Fact]
    public async Task A_companion_stays_when_the_first_guests_are_drawn_again()
    {
        await using var world = await TestWorld.StartAsync();
        var player = await world.CreatePlayerAsync(companion: "");
        string? companion = null;
        for (var roll = 0; companion is null && roll < 500; roll++)
            companion = (await RollAsync()).Find(static x => x is "CharLinAcademy" or "CharWesAcademy" or "CharQuiAcademy" or "CharCasAcademy");
        Assert.Null((await player.SendAsync<UserSettingsResponse>(new UserSettingsRequest { ClaimStarter = companion })).ExpectedErrorKey);
        for (var roll = 0; roll < 3; roll++)
            Assert.DoesNotContain(companion, await RollAsync());
        await world.Server.DoAsync(x => Assert.NotNull(x.World.Find<MonsterInstance>(player.Uid, companion!)));

        async Task<List<string>> RollAsync() =>
            [.. (await player.SendAsync<RerollableSummonResponse>(new RerollableSummonRequest())).Roll!.SelectMany(static x => x.Mobs ?? [])];
    }

    /// <summary>Only neighbours from the companion's house write, and only after the first change of the name.</summary>
    [Fact]
    public async Task Neighbours_of_the_companions_house_say_good_evening_to_a_new_name()
    {
        var time = new ManualTime();
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var player = await world.CreatePlayerAsync(companion: "CharLinAcademy");
        await NameAsync("Robin");
        Assert.Equal(2, await WrittenAsync());
        await NameAsync("Rowan");
        Assert.Equal(2, await WrittenAsync());

        async Task NameAsync(string name)
        {
            Assert.False((await player.SendAsync<UserSettingsResponse>(new UserSettingsRequest { NewName = name })).IsErroredOrMaintenance);
            time.Pass(hours: 0.1);
            await player.LoginAsync();
        }

        async Task<int> WrittenAsync()
        {
            var signs = new List<string?>();
            await world.Server
                .DoAsync(x => signs.AddRange(x.World.Get<Talks>(player.Uid).Direct.Select(y => House.Of(x.PlayerOf(y).Profile.Gid, x.World)?.Icon)));
            Assert.All(signs, static x => Assert.Equal("Mossgrove", x));
            return signs.Count;
        }
    }
}
