using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class CompanionTests
{
    /// <summary>Whoever is chosen, the first evenings are equally hard.</summary>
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

            Task<UserSettingsResponse> ChooseAsync(string who) => player.SendAsync<UserSettingsResponse>(new UserSettingsRequest { ClaimStarter = who });
        }
        Assert.True(powers.Max() < powers.Min() * 1.05, string.Join(", ", powers));
    }
}
