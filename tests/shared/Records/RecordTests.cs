using Brindle;
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Records;

public class RecordTests
{
    [Fact]
    public void Platoons_have_twenty_places_and_copies_of_their_own()
    {
        var page = new PlatoonPage();
        Assert.Null(page.GetPlatoon(20));
        Assert.Null(page.GetOrCreatePlatoon(-1));
        Assert.Null(page.Platoons);

        page.SetLock(19, true);
        Assert.Equal((true, 0), (page.GetPlatoon(19)!.Lock, page.GetPlatoon(19)!.Count));

        var platoon = page.GetOrCreatePlatoon(0)!;
        platoon.ClearAndAddMobs(["CharDovAcademy", "CharWesAcademy"]);
        platoon.ClearAndAddMobs(platoon.Mobs);
        new PlatoonPage(page).GetPlatoon(0)!.ClearMobs();
        Assert.Equal(2, platoon.Count);
    }

    [Fact]
    public void A_defeated_platoon_starts_over_with_one_life_less()
    {
        var platoon = new WarPlatoonInstance { Platoon = "u-1", InCastle = "Keep", Battles = 5, Kills = 4 };
        var before = platoon.Copy();
        Assert.Equal(before, platoon);

        platoon.TakeDeath();

        Assert.Equal(new WarPlatoonInstance { Platoon = "u-1", Deaths = 1 }, platoon);
        Assert.NotEqual(before, platoon);
        Assert.Equal((1, 0), (platoon.Remaining, new WarPlatoonInstance { Deaths = 3 }.Remaining));
    }

    [Theory]
    [InlineData("2", null)]
    [InlineData("Moon-Hero-1", null)]
    [InlineData("3", "Invalid shard instance:3")]
    [InlineData("Moon-Hero", "Invalid server instance:Moon-Hero")]
    [InlineData("Sun-Hero-1", "Invalid cluster instance:Sun-Hero-1")]
    [InlineData("Moon-Gold-1", "Invalid cluster league:Moon-Gold-1")]
    [InlineData("Moon-Hero-0", "Bad league index:Moon-Hero-0")]
    [InlineData("Moon-Hero-2", "Invalid league index:Moon-Hero-2")]
    public void A_war_s_name_must_be_one_that_is_fought(string instance, string? error)
    {
        var shards = new Dictionary<int, ShardConfig> { [2] = new() };
        var clusters = new Dictionary<string, ClusterConfig> { ["Moon"] = new() { NumCGW2 = 1 } };

        var refusal = Record.Exception(() => WarConstants.ValidateWarInstance(instance, shards, clusters));

        Assert.Equal(error, refusal?.Message);
    }

    [Fact]
    public void Season_bonuses_become_buffs_also_when_they_are_read()
    {
        var read = CommonUtils.Deserialize<StoryEventStatContribution>("""{"Start":5,"Stat":"Atk","BonusValues":[2.9,-1.5],"IsBonusFixed":true}""")!;
        Assert.Equal([2, -1], read.Buffs.Select(buff => buff.FixedBonuses![BattleStats.Atk]));
        Assert.Equal(5, read.Start);

        var share = new StoryEventStatContribution(BattleStats.HP, [0.1f], false);
        Assert.Equal(0.1f, share.Buffs[0].PercentBonuses![BattleStats.HP]);
        Assert.Empty(share.Buffs[0].FixedBonuses!);
    }

    [Fact]
    public void Names_lead_to_texts_and_pictures()
    {
        var card = new Monster { Name = "CharWesAcademy", CharacterName = "Wes", Rarity = MonsterRarity.SSR, AccessoryType = AccessoryType.Neck };
        Assert.Equal(("CharWesName", "HSSCharWesAcademy", "Frame_SR", "no-neck"),
            (card.NameKey, card.ChibiThumbnail, card.FrameAddress, card.EmptyMainAccessoryThumbnailAddress));
        Assert.Equal("Thumbnails/CharWesAcademy.png", card.SpriteThumbnailAddress(isEvolved: true));
        Assert.Equal("monOwlName", new Monster { Name = "monOwl" }.NameKey);

        var ring = new Accessory { Name = "RingA", Image = "RingShared" };
        Assert.Equal(("Thumbnails/RingSharedE.png", "FSRingShared"), (ring.SpriteThumbnailAddress(isEvolved: true), ring.SpriteFullSizeAddress()));

        Assert.Equal(("Opal", 12), Gem.ParseGemFamilyLevel(Gem.GenerateName("Opal", 12)));
        Assert.Equal("Gem name 12 is not valid", Assert.Throws<ArgumentException>(() => Gem.GetGemLevel("12")).Message);
        Assert.Throws<FormatException>(() => Gem.GetGemLevel("Opal"));
    }

    [Fact]
    public void A_story_chat_follows_jumps_and_choices_into_the_next_chapter()
    {
        var chat = new StoryChatData
        {
            Chapters =
            [
                new()
                {
                    RequiredAffinity = 2,
                    RequiredChat = "Prologue",
                    RequiredChapterComplete = 1,
                    Entries =
                    [
                        new() { JumpToEntry = 2 },
                        new(),
                        new() { Type = StoryChatEntryType.Choice, Choices = ["Yes", "No"], ChoicesJumpToEntry = [1, 3] },
                        new(),
                    ],
                },
                new() { Entries = [new() { Type = StoryChatEntryType.Choice, Choices = ["Hm"], ChoicesJumpToEntry = [7] }] },
            ],
        };
        var progress = new StoryChatProgress();
        progress.Advance(chat);
        Assert.Throws<InvalidOperationException>(() => progress.Advance(chat));

        progress.ChoicesMade = new() { [0] = new() { [2] = 1 } };
        List<(int, int)> places = [];
        for (var i = 0; i < 4; i++)
        {
            progress.Advance(chat);
            places.Add((progress.Chapter, progress.ChapterProgress));
        }

        Assert.Equal([(0, 3), (1, 0), (2, 0), (2, 0)], places);

        var others = new Dictionary<string, StoryChatProgress> { ["Prologue"] = new() { Chapter = 1 } };
        Assert.False(chat.IsUnlocked(2, others, _ => true));
        others["Prologue"].Chapter = 2;
        Assert.True(chat.IsUnlocked(2, others, _ => false));
        Assert.False(chat.IsUnlocked(1, others, _ => true));
    }
}
