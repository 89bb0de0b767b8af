using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>What the next steps cost, and where there is something to do.</summary>
public sealed partial class TrainingViewModel
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanAwake))] private CurrencyCost? awkTokens;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTrackUp), nameof(StepCost))] private CurrencyCost? expSeed;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanTrackUp), nameof(StepCost))] private CurrencyCost? limBreakFruit;

    private static readonly string[] bubbles =
    [
        nameof(HasNotificationBubble_PostCard), nameof(HasNotificationBubble_MainAccessory), nameof(HasNotificationBubble_SubAccessoryPerfume),
        nameof(HasNotificationBubble_SubAccessoryBroche), nameof(HasNotificationBubble_Potential),
        nameof(HasNotificationBubble_EquipAll), nameof(HasNotificationBubble_Spirit),
    ];

    /// <summary>The level waits until the limit is lifted.</summary>
    private bool IsAtLimit => details is { AtLimitBreak: true, CanLimitBreak: true };
    public bool IsFinished => details is { IsAtMaxLevel: true };
    public bool HasNextLevel => details is not null && !IsAtLimit && !IsFinished;
    public int NextLevel => (details?.Level ?? 0) + 1;
    public string RaiseKey => IsAtLimit ? "UI/TrainingLiftLimit" : "UI/TrainingLessons";

    /// <summary>What the next level takes, or the lifting of its limit.</summary>
    public CurrencyCost? StepCost => IsAtLimit ? LimBreakFruit : ExpSeed;

    public bool CanLevelUp => ExpSeed is { Cost: not 0 } seeds && inventory.CanConsume(seeds);

    public bool CanLimitBreak => details is { CanLimitBreak: true, AtLimitBreak: true } && LimBreakFruit is { } fruit && inventory.CanConsume(fruit);

    public bool CanTrackUp => CanLevelUp || CanLimitBreak;
    public bool CanAwake => details is { CanAwake: true } && AwkTokens is { CanConsume: true };

    public bool HasNotificationBubble_PostCard => HasWork(PostCardDetails);
    public bool HasNotificationBubble_MainAccessory => HasWork(MainAccessoryDetails);
    public bool HasNotificationBubble_SubAccessoryPerfume => HasWork(SubAccessoryPerfumeDetails);
    public bool HasNotificationBubble_SubAccessoryBroche => HasWork(SubAccessoryBrocheDetails);
    public bool HasNotificationBubble_Potential => CanTrain && details is not null && trainingService.HasNotificationBubble_Potential(details);
    public bool HasNotificationBubble_EquipAll => CanTrain && details is not null && trainingService.HasNotificationBubble_EquipAll(details);
    public bool HasNotificationBubble_Spirit => CanTrain && details is not null && trainingService.FindBetterSpiritForNotification(details.Instance);

    public void UpdateCosts()
    {
        if (details is null)
            return;
        var character = details.Instance;
        var awakening = details.CanAwake ? Tables.CostToImproveCharacter(character, new() { AwkToAdd = 1 }) : new();
        AwkTokens = CurrencyCost.AwkToken(awakening.AwkTokens, inventory, details.ModelType);
        var track = Tables.CostToImproveCharacter(character, new() { XpToSpend = details.XpNext, LimitBreaksToAdd = details.CanLimitBreak ? 1 : 0 });
        ExpSeed = CurrencyCost.ImproveItems(track.ImproveItems, inventory, ImproveItemName.ExpSeed);
        LimBreakFruit = CurrencyCost.ImproveItems(track.ImproveItems, inventory, ImproveItemName.LimBreakFruit);
    }

    /// <summary>Lets all red dots look again.</summary>
    public void KickOffNotificationBubbles()
    {
        foreach (var bubble in bubbles)
            OnPropertyChanged(bubble);
    }

    private bool HasWork(EquipmentInstanceDetails? piece) => CanTrain && piece?.HasNotificationBubble_Training(inventory) == true;
}
