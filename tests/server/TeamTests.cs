using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class TeamTests
{
    private const string Ost = "CharOstAcademy";
    private const string Bry = "CharBryAcademy";

    [Fact]
    public async Task Teams_are_kept_told_and_shown_to_others()
    {
        await using var world = await TestWorld.StartAsync();
        var (player, other) = (await world.CreatePlayerAsync(companion: ""), await world.CreatePlayerAsync());
        await world.Server.DoAsync(x => x.PlayerOf(player.Uid).Receive(new() { Mobs = ["CharEmiAcademy", "CharVerAcademy", "CharDovAcademy"] }));
        await player.SendAsync<UserSettingsResponse>(new UserSettingsRequest { ClaimStarter = "CharWesAcademy" });
        var first = (await player.LoginAsync()).Incidentals.Platoons!.PlatoonPages![0].Platoons!;
        Assert.Equal([6, 3], first.Values.Select(x => x.Count));

        var answer = await player.SendAsync<SetPlatoonsResponse>(new SetPlatoonsRequest
        {
            // Two characters change places between two line-ups.
            SetPlatoons = [new(0, 0, [Ost]), new(0, 1, [Bry]), new(3, 19, [Bry, Ost])],
            LockPlatoons = [new(0, 1, true)],
            SetPageName = new() { [3] = "Rainy Day" },
            PlatoonTypePage = new() { [PlatoonType.Arena] = 3 },
        });
        Assert.Equal("Rainy Day", answer.Incidentals.Platoons!.PlatoonPages![3].Name);

        await world.RestartAsync();
        await player.LoginAsync();
        var teams = await player.SendAsync<GetPlatoonsResponse>(new GetPlatoonsRequest());
        Assert.Equal((3, 0), (teams.PlatoonTypeToPage![PlatoonType.Arena], teams.PlatoonTypeToPage[PlatoonType.Main]));
        Assert.Equal([Bry, Ost], teams.PlatoonPages![3].Platoons![19].Mobs!);
        Assert.True(teams.PlatoonPages[0].Platoons![1].Lock);

        await other.LoginAsync();
        var shown = await other.SendAsync<GetPlatoonsResponse>(new GetPlatoonsRequest { Uid = player.Uid });
        Assert.Equal([0], shown.PlatoonPages!.Keys);
        Assert.Equal([Ost, Bry], shown.Incidentals.Mobs![player.Uid].Keys);
        Assert.True((await other.SendAsync<GetPlatoonsResponse>(new GetPlatoonsRequest { Uid = "nobody" })).IsErrored);
    }

    [Fact]
    public async Task What_makes_no_team_is_refused_whole()
    {
        await using var world = await TestWorld.StartAsync();
        var player = await world.CreatePlayerAsync();
        var before = await player.SendAsync<GetPlatoonsResponse>(new GetPlatoonsRequest());
        SetPlatoonsRequest[] refused =
        [
            new() { SetPlatoons = [new(0, 0, ["CharAshAcademy"])] },
            new() { SetPlatoons = [new(0, 0, [Ost, Ost])] },
            new() { SetPlatoons = [new(1, 0, [Ost]), new(1, 1, [Ost])] },
            // Ost is still in the first line-up of this page.
            new() { SetPlatoons = [new(0, 5, [Ost])] },
            new() { SetPlatoons = [new(0, 0, [.. before.PlatoonPages![0].Platoons![0].Mobs!, "CharDovAcademy"])] },
            new() { SetPlatoons = [new(10, 0, [])] },
            new() { SetPlatoons = [new(0, 20, [])] },
            new() { PlatoonTypePage = new() { [PlatoonType.Arena] = -1 } },
            new() { PlatoonTypePage = new() { [PlatoonType.Last] = 1 } },
            new() { SetPageName = new() { [0] = new('x', 31) } },
            new() { SetPageName = new() { [0] = "two\nlines" } },
        ];
        foreach (var request in refused)
        {
            request.LockPlatoons = [new(0, 0, true)];
            Assert.NotNull((await player.SendAsync<SetPlatoonsResponse>(request)).ExpectedErrorKey);
        }
        var after = await player.SendAsync<GetPlatoonsResponse>(new GetPlatoonsRequest());
        Assert.Equal(CommonUtils.Serialize(before.PlatoonPages!), CommonUtils.Serialize(after.PlatoonPages!));
    }
}
