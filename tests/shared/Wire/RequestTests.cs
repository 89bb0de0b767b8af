using Brindle;
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Wire;

public class RequestTests
{
    [Fact]
    public void Answers_are_kept_by_what_was_asked_not_by_who_asked()
    {
        var mine = new MissionsRequest { Session = "a", Id = 1, ListMissions = true };
        var theirs = new MissionsRequest { Session = "b", Id = 2, ListMissions = true };

        Assert.Equal("""Duskmere.MissionsRequest{"ListMissions":true}""", mine.GetCacheIdentifier());
        Assert.Equal(mine.GetCacheIdentifier(), theirs.GetCacheIdentifier());
        Assert.Equal(("a", 1), (mine.Session, mine.Id));
        Assert.NotEqual(mine.GetCacheIdentifier(), new MissionsRequest { MissionsProgress = true }.GetCacheIdentifier());
        Assert.Equal("Duskmere.WarCommandRequest{}", new WarCommandRequest { Session = "a", Id = 5 }.GetCacheIdentifier());
        Assert.Equal("Duskmere.SpecialsRequest", new SpecialsRequest { Session = "a", Id = 5 }.GetCacheIdentifier());
    }

    [Fact]
    public void A_merged_request_asks_for_everything_that_either_wanted()
    {
        var first = new CollectionItemsRequest { Mobs = new() { ["A"] = ["a", "b"] } };
        var second = new CollectionItemsRequest
        {
            Mobs = new() { ["A"] = ["b", "c"], ["B"] = ["d"] },
            Spirits = new() { ["A"] = ["s"] },
            FetchAllOwn = true,
        };

        first.MergeRequest(second);
        first.MergeRequest(null);

        Assert.Equal(["a", "b", "c"], first.Mobs!["A"]);
        Assert.Equal(["d"], first.Mobs["B"]);
        Assert.Equal(["s"], first.Spirits!["A"]);
        Assert.True(first.FetchAllOwn);
    }

    [Fact]
    public void An_answer_fails_by_the_presence_of_an_error()
    {
        Assert.False(new LoginResponse().IsErroredOrMaintenance);
        Assert.True(new LoginResponse { ExpectedErrorKey = "" }.IsErrored);
        Assert.Equal((true, true), Errors(new() { UnhandeledError = "Request timeout" }));
        Assert.Equal((true, false), Errors(new() { UnhandeledError = "request timeout" }));
        var maintenance = new GameResponse { Maintenance = new() };
        Assert.Equal((false, true), (maintenance.IsErrored, maintenance.IsErroredOrMaintenance));
        Assert.NotNull(CommonUtils.Deserialize<LoginResponse>("{}")!.Incidentals);

        static (bool, bool) Errors(GameResponse response) => (response.IsErrored, response.IsTimeout);
    }

    [Fact]
    public void Side_effects_gather_items_by_owner()
    {
        var effects = new Incidentals();
        var latest = new MonsterInstance();

        effects.AddMob("me", "CharDovAcademy", new MonsterInstance());
        effects.AddMob("me", "CharWesAcademy", new MonsterInstance());
        effects.AddMob("me", "CharWesAcademy", latest);
        effects.AddMob("you", "CharWesAcademy", new MonsterInstance());
        effects.AddDeletedThing("SpiritItem", "Player#me", "spirit7");

        Assert.Same(latest, effects.Mobs!["me"]["CharWesAcademy"]);
        Assert.Equal((2, 2), (effects.Mobs.Count, effects.Mobs["me"].Count));
        var deleted = Assert.Single(effects.DeletedThings!);
        Assert.Equal(("me", "Player#", true), (deleted.Uid, deleted.Kind, deleted.IsValid()));

        var ownerless = new DeletedThingsIncidental { Name = "SpiritItem", PK = "Player", SK = "spirit7" };
        Assert.Equal((null, null, false), (ownerless.Uid, ownerless.Kind, ownerless.IsValid()));
    }

    [Fact]
    public void Profiles_and_guilds_without_a_picture_have_a_default_one()
    {
        Assert.Equal("Thumbnails/Hero01.png[Square]", new UserDataIncidental().IconAddress);
        Assert.Equal("Thumbnails/CharWesAcademy.png[Square]", new UserDataIncidental { Favorite = "CharWesAcademy" }.IconAddress);
        Assert.Equal("GuildIcon_DarkLamp", new GuildIncidental().IconAddress);
        Assert.True(new GuildIncidental { GuildType = GuildType.Closed }.ApprovalNeeded);
    }

    [Fact]
    public void Posts_can_be_edited_for_half_an_hour()
    {
        Clock.Current = new StoppedClock(5000);

        Assert.True(new StoryReply { Utx = 5000 - 1800 }.CanEdit());
        Assert.False(new StoryComment { Utx = 5000 - 1801 }.CanEdit());
        Assert.False(default(StoryReply).CanEdit());
        Assert.Equal((true, false, true), (new StoryComment().IsComment(), new StoryComment().IsReply(), default(StoryReply).IsReply()));
    }

    [Fact]
    public void Improvements_that_add_nothing_are_told_apart()
    {
        Assert.True(new ImproveAccessoryRequest { BattleStatIndexToAdd = 1 }.CanImprove());
        Assert.True(new ImprovePostCardRequest { AwkToAdd = 1 }.CanImprove());
        Assert.False(new ImproveSubAccessoryRequest { SubAccessory = "a", HistoryLevelsToAdd = -1 }.CanImprove());
        Assert.Equal((1, PotentialTrainingClass.C),
            (new ImproveCharacterPotentialRequest().PotentialToAdd, new ImproveCharacterPotentialRequest().TrainingClass));
    }
}
