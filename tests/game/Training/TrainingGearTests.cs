using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class TrainingGearTests : IDisposable
{
    private const string Wes = "CharWesAcademy";

    private readonly PlayerRig rig = new();
    private readonly TrainingService training;
    private readonly List<string> told = [];

    public TrainingGearTests()
    {
        training = new(
            rig.Network.Factory, rig.Network.Network, rig.Network.Logger, rig.Network.Incidentals, rig.Player, rig.Profile, rig.Owned,
            rig.Inventory, rig.Network.Messenger, PlayerRig.Content, []);
        training.OnGameStartAsync();
        rig.Network.Messenger.Register<TrainingGearTests, CharacterDeltaPowerChangedMessage>(this,
            static (x, message) => x.told.Add($"{(message.Delta > 0 ? "+" : "")}{message.Delta}"));
        rig.Network.Messenger.Register<TrainingGearTests, CharacterDeltaStopWatchingMessage>(this, static (x, _) => x.told.Add("end"));
        rig.Give(new MonsterInstance { ModelType = Wes, Xp = Tables.CharXpAtLevel(20) });
    }

    private MonsterInstanceDetails Details =>
        new(rig.Player.Rank, rig.Inventory.TryGetMonster(Wes, out var owned) ? owned : throw new InvalidOperationException(), PlayerRig.Content);

    private (PostCardInstanceDetails? Card, MainAccessoryInstanceDetails? Ring, SubAccessoryInstanceDetails? Perfume,
        SubAccessoryInstanceDetails? Brooch) Find()
    {
        var details = Details;
        return (training.FindBetterPostcard(details), training.FindBetterMainAccessory(details),
            training.FindBetterSubAccessory(details, SubAccessoryType.Perf, 0), training.FindBetterSubAccessory(details, SubAccessoryType.Broc, 1));
    }

    private void Give(params object[] things)
    {
        rig.Give(things);
        Tell(new() { Mobs = [] });
    }

    private void Tell(Incidentals news)
    {
        rig.Tell(news);
        rig.Network.Incidentals.PostDispenseIncidentals(new() { Incidentals = news });
    }

    public void Dispose()
    {
        training.Dispose();
        rig.Dispose();
    }

    [Fact]
    public void Better_gear_is_what_is_rarer_or_linked_and_lies_free()
    {
        Assert.False(training.HasNotificationBubble_EquipAll(Details));
        Give(new PostCardInstance { ModelType = "PCWesLastLamp" }, new PostCardInstance { ModelType = "PCAshmere" },
            new AccessoryInstance { ModelType = "DivineRing", ID = "r1" });
        Give(new SubAccessoryInstance { ModelType = "DragonPerf", ID = "p1", BattleStatTrackIndex = 9 },
            new SubAccessoryInstance { ModelType = "DragonPerf", ID = "p2", BattleStatTrackIndex = 8 });
        Tell(new() { CommonEQ = new() { CommonAccessories = new() { ["MithrilRing"] = 1 } } });
        var details = Details;
        var (card, ring, perfume, brooch) = Find();
        // The other perfume is too far above the player's rank.
        Assert.Equal(("PCWesLastLamp", "r1", "p2", null), (card!.ModelType, ring!.ID, perfume!.ID, brooch));
        // The dots at the character's face and on the home screen agree with that in the training.
        Assert.Equal((true, true, true),
            (training.HasNotificationBubble_EquipAll(details), training.NotificationBubble(details), training.CheckAnyNotificationBubbles()));

        using var transaction = (PlayerInventoryTransaction)rig.Inventory.BeginTransaction("equip");
        Assert.True(transaction.Equip(details.Instance, card.Instance, false) && transaction.Equip(details.Instance, ring.Instance, false)
            && transaction.Equip(details.Instance, perfume, 0, false));
        details = Details;
        Assert.Equal(default, Find());
        Assert.False(training.HasNotificationBubble_EquipAll(details));
    }

    [Fact]
    public void Pieces_are_compared_as_they_are_before_any_training()
    {
        rig.Give(new MonsterInstance
        {
            ModelType = Wes, Xp = Tables.CharXpAtLevel(20), MainAccessory = new() { ModelType = "AdamantiteRing", ID = "r0", BattleStatTrackIndex = 35 },
            PostCard = new() { ModelType = "PCAshmere", BattleStatTrackIndex = 35 },
        });
        Give(new PostCardInstance { ModelType = "PCSilNobodyHome" }, new AccessoryInstance { ModelType = "DivineRing", ID = "r1" });
        Assert.True(training.HasNotificationBubble_EquipAll(Details));
        Assert.Equal(("PCSilNobodyHome", "r1"), (Find().Card?.ModelType, Find().Ring?.ID));
    }

    [Fact]
    public void A_spirit_is_better_than_the_one_whose_place_it_takes()
    {
        Give(new SpiritInstance { ModelType = "SpiritCandleR3", ID = "s1" });
        Assert.True(training.HasNotificationBubble_Spirit(Details));
        Give(new MonsterInstance
        {
            ModelType = Wes,
            Spirit = [new() { ModelType = "SpiritCandleR5", ID = "a" }, new() { ModelType = "SpiritKettleR4", ID = "b" },
                new() { ModelType = "SpiritBroomR1", ID = "c" }],
        });
        // It is rarer than the broom, but a second candle can't be carried.
        Assert.False(training.HasNotificationBubble_Spirit(Details));
        Give(new SpiritInstance { ModelType = "SpiritInkwellR2", ID = "s2" });
        Assert.True(training.HasNotificationBubble_Spirit(Details));
    }

    [Fact]
    public void Changes_in_a_row_are_one_gain_and_a_pause_ends_it()
    {
        var character = Details.Instance;
        training.CheckDelta(character, "level");
        character.Xp = Tables.CharXpAtLevel(25);
        training.CheckDelta(character, "level");
        rig.Network.Run(1);
        character.Xp = Tables.CharXpAtLevel(30);
        training.CheckDelta(character, "level");
        Assert.Equal("0", told[0]);
        Assert.True(int.Parse(told[2]) > int.Parse(told[1]) && int.Parse(told[1]) > 0);
        Assert.Equal(int.Parse(told[2]), training.TrainedPowerDelta);
        rig.Network.Run(1.6);
        Assert.Equal("end", told[3]);
        training.CheckDelta(character, "level");
        Assert.Equal("0", told[4]);
    }

    [Fact]
    public void Many_answers_cost_one_look_for_red_dots()
    {
        var dots = new List<string>();
        rig.Network.Messenger.Register<TrainingGearTests, NotificationBubbleMessage>(this, (_, x) => dots.Add("+" + x.Flag));
        rig.Network.Messenger.Register<TrainingGearTests, NotificationBubbleViewedMessage>(this, (_, x) => dots.Add("-" + x.Flag));
        for (var i = 0; i < 5; i++)
            rig.Network.Incidentals.PostDispenseIncidentals(new() { Incidentals = new() { PostCards = [] } });
        rig.Network.Run(0.4);
        var token = new Incidentals { AwkTokens = new() { [Wes] = 1 } };
        rig.Tell(token);
        rig.Network.Incidentals.PostDispenseIncidentals(new() { Incidentals = token });
        rig.Network.Run(0.4);
        Assert.Equal(["-Training", "+Training"], dots.Where(static x => x.EndsWith("Training", StringComparison.Ordinal)));
    }

    [Fact]
    public void Potential_grows_more_slowly_the_more_there_is()
    {
        var details = Details;
        details.CacheAllSingletonsIfNeeded();
        details.Instance.Potential = (long)(details.Instance.CurrentMaxPotential(rig.Player.Rank) * 0.4);
        Assert.Equal((5, 2, 1), (training.EaseClassC(details), training.EaseClassB(details), training.EaseClassA(details)));
    }
}
