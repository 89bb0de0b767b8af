/*
 * Checks two kinds of one-time reward: relationships, which also add a lasting bonus to the
 * player's buffs, and the affinity steps of a character. Each test starts a world of its own with
 * a player made from SamplePlayer, then sends claims through ClaimAsync or StepAsync. A refused
 * claim still returns a normal response, with the reason in ExpectedErrorKey, so refusals and
 * payouts are read in the same way.
 */
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class RelationshipTests
{
    [Fact]
    public async Task A_relationship_pays_once_and_strengthens_everybody()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { PlayerStart = "SamplePlayer" });
        var player = await world.CreatePlayerAsync();
        var before = await player.SendAsync<RelationshipsResponse>(new RelationshipsRequest());
        Assert.Equal(40, before.Relationships!.Count);
        // A missing bonus table counts as zero, so each relationship must have exactly one bonus,
        // whichever of the three kinds it is.
        Assert.All(before.Relationships,
            x => Assert.Equal(1, (x.Buffs!.FixedBonuses?.Count ?? 0) + (x.Buffs.PercentBonuses?.Count ?? 0) + (x.Buffs.RankScaleBonuses?.Count ?? 0)));
        // The power has to be read before the claim, as the later comparison needs the value
        // without the new bonus.
        var power = (await player.SendAsync<SyncResponse>(new SyncRequest())).Incidentals.TotalPower!.Value;

        Assert.Equal(APIExceptionConstants.MISSION_NOT_FINISHED, (await ClaimAsync(player, "Relationship001")).ExpectedErrorKey);
        Assert.Equal(APIExceptionConstants.NOT_A_KNOWN_RELATIONSHIP, (await ClaimAsync(player, "Strangers")).ExpectedErrorKey);
        var claimed = await ClaimAsync(player, "Relationship002");
        Assert.Equal((null, 60), (claimed.ExpectedErrorKey, claimed.Payout!.Currency!["FStones"]));
        // The stat may be absent before the claim, and then the default of 0 makes the expected
        // value 120.
        Assert.Equal(before.Buffs!.FixedBonuses!.GetValueOrDefault(BattleStats.PDef) + 120, claimed.Buffs!.FixedBonuses![BattleStats.PDef]);
        Assert.Contains("Relationship002", claimed.Incidentals.Ownership!.Relationships!);
        Assert.True(claimed.Incidentals.TotalPower > power, $"{claimed.Incidentals.TotalPower} is no more than {power}.");
        Assert.Equal(APIExceptionConstants.ALREADY_CLAIMED, (await ClaimAsync(player, "Relationship002")).ExpectedErrorKey);
    }

    [Fact]
    public async Task Each_step_of_affinity_pays_once_and_none_ahead_of_time()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { PlayerStart = "SamplePlayer" });
        var player = await world.CreatePlayerAsync();
        // The expected steps follow from 900, so this number has to agree with the affinity that
        // SamplePlayer has for Wes. With a higher one, the claim for the next step would no longer
        // be too early.
        var reached = Tables.AffinityLevel(900);
        Assert.Equal(APIExceptionConstants.MISSION_NOT_FINISHED, (await StepAsync(player, reached + 1)).ExpectedErrorKey);
        Assert.Equal(APIExceptionConstants.MISSION_NOT_FINISHED, (await StepAsync(player, 0)).ExpectedErrorKey);
        var paid = await StepAsync(player, reached);
        Assert.Equal(1, paid.Payout!.Tickets!["EggPurchaseTicket"]);
        // Only the claimed step is recorded; the steps below it are not taken along.
        Assert.Equal([reached], paid.Incidentals.CharacterStory!.AffinityRewardClaims!["Wes"]);
        Assert.Equal(APIExceptionConstants.ALREADY_CLAIMED, (await StepAsync(player, reached)).ExpectedErrorKey);
    }

    private static Task<RelationshipsResponse> ClaimAsync(TestPlayer player, string name) =>
        player.SendAsync<RelationshipsResponse>(new RelationshipsRequest { Claim = name });

    private static Task<StoryChatResponse> StepAsync(TestPlayer player, int level) =>
        player.SendAsync<StoryChatResponse>(new StoryChatRequest { Character = "Wes", Reward = level });
}
