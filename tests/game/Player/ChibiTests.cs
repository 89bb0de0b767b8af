using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class ChibiTests : IDisposable
{
    private readonly PlayerRig rig = new();
    private readonly CharacterService characters;
    private readonly ChibiService chibis;

    public ChibiTests()
    {
        characters = new((IModelContainerProviderEnumerable<Monster>)PlayerRig.Content.GetProvider<Monster>(), rig.Network.Incidentals, rig.Inventory);
        var trainee = new Trainee(MonsterInstanceDetails.Get("CharWesAcademy", PlayerRig.Content, 30));
        chibis = new(characters, rig.Inventory, rig.Profile, rig.Parts.Variables, PlayerRig.Content, rig.Network.Messenger, null!, trainee);
    }

    public void Dispose()
    {
        characters.Dispose();
        rig.Dispose();
    }

    [Fact]
    public void Small_figures_stand_on_one_screen_each_for_ten_minutes()
    {
        var cast = Enum.GetValues<ChibiAssignedScreen>().SelectMany(chibis.GetChibisForScreen).OfType<string>().ToArray();
        Assert.InRange(cast.Length, 9, 14);
        Assert.Equal(cast.Distinct(), cast);
        var first = chibis.GetChibisForScreen(ChibiAssignedScreen.Character);
        rig.Clock.Advance(600);
        Assert.Same(first, chibis.GetChibisForScreen(ChibiAssignedScreen.Character));
        rig.Clock.Advance(1);
        Assert.NotSame(first, chibis.GetChibisForScreen(ChibiAssignedScreen.Character));
        Assert.Equal(characters.AllCharacters().Count, chibis.GetRandomChibis(1000).Count);
    }

    [Fact]
    public void The_strongest_characters_are_chosen_each_once()
    {
        rig.Give(new MonsterInstance { ModelType = "CharWesAcademy" }, new MonsterInstance { ModelType = "CharMaxAcademy", Xp = Tables.CharXpAtLevel(20) });
        Assert.Equal(["Max", "Wes"], chibis.GetChibiAssignmentByPower());
        rig.Give([.. PlayerRig.Content.GetAll<Monster>().Where(static x => x.Visible).Take(12).Select(static x => new MonsterInstance { ModelType = x.Name })]);
        Assert.Equal(3, chibis.GetChibiAssignmentByPower().Distinct().Count());
    }

    [Fact]
    public void A_card_without_a_name_is_nobody_to_meet()
    {
        rig.Give(new MonsterInstance { ModelType = "Hero01" });
        Assert.Contains(characters.RandomOwnedCharacter(), characters.AllCharacters());
        rig.Give(new MonsterInstance { ModelType = "CharWesAcademy" });
        Assert.Equal(["Wes"], characters.AllOwnedCharacters());
    }

    [Fact]
    public void The_figure_in_training_belongs_to_one_screen()
    {
        var told = new List<string>();
        rig.Network.Messenger.Register<List<string>, TrainingChibiChangedMessage>(told, static (list, message) => list.Add($"{message.Ui}: {message.Chibi}"));
        Assert.Equal("CharWesAcademy", chibis.GetTrainingChibi("level"));
        chibis.GetTrainingChibi("level");
        chibis.ClearTrainingChibi("potential");
        Assert.Equal((true, "level"), chibis.IsTrainingChibiAssigned);
        chibis.ClearTrainingChibi("level");
        Assert.Equal(["level: CharWesAcademy", "level: "], told);
    }

    [Fact]
    public void Each_occasion_has_its_recordings_and_lines()
    {
        Assert.Equal("BattleStart_Wes", chibis.GetRandomVoiceForTiming("Wes", ChibiVoiceTiming.BattleStart));
        Assert.Matches("^CharaLvUp[123]_Wes$", chibis.GetRandomVoiceForTiming("Wes", ChibiVoiceTiming.CharaLvUp)!);
        Assert.Null(chibis.GetRandomVoiceForTiming("Wes", ChibiVoiceTiming.CampusWalk));
        Assert.Equal("WesOutingLine13", chibis.GetTextKeyForTiming("Wes", ChibiVoiceTiming.CampusMilestone));
    }

    [Fact]
    public void Fondness_earns_rewards_until_they_are_claimed()
    {
        rig.Tell(new()
        {
            Ownership = new() { CharacterAffinity = new() { ["Wes"] = 50 } },
            CharacterStory = new() { AffinityRewardClaims = new() { ["Wes"] = [1] } }
        });
        Assert.Equal((2, true), (characters.AffinityLevelForCharacter("Wes"), characters.IsAnyAffinityRewardClaimable("Wes")));
        rig.Tell(new() { CharacterStory = new() { AffinityRewardClaims = new() { ["Wes"] = [1, 2] } } });
        Assert.False(characters.IsAnyAffinityRewardClaimable("Wes"));
    }

    private sealed record Trainee(MonsterInstanceDetails? TrainingMi) : ITrainingSubject;
}
