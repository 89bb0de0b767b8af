using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Levels for seeds, one at a time, and at each limit a fruit that lifts it. All levels up to a limit are one request.</summary>
public sealed partial class CharacterLevelUpViewModel(
    PlayerProfile player, PlayerSave save, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue,
    TrainingService training, ChibiService chibis)
    : CharacterTrainingViewModel(player, save, inventory, catalogue, training, chibis)
{
    private const string Tag = "LevelUp";

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanLevelUp), nameof(IsShort), nameof(ShowsRaise), nameof(ShowsLift))]
    private CurrencyCost? expSeed;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanLimitBreak), nameof(IsShort), nameof(ShowsRaise), nameof(ShowsLift))]
    private CurrencyCost? limBreakFruit;
    private ImproveCharacterRequest serverRequest = new();

    public int CurrentLevel => Details?.Level ?? 1;
    public int NextLevel => NextDetails?.Level ?? CurrentLevel;

    /// <summary>At a limit the limits themselves are shown.</summary>
    public int ShownLevel => AtLimitBreak ? MaxLevel : CurrentLevel;
    public int ShownNextLevel => AtLimitBreak ? NextMaxLevel : NextLevel;
    public int MaxLevel => Details?.CurrentMaxLevel ?? Tables.LEVEL_CAP;
    public int NextMaxLevel => Details?.NextMaxLevel ?? Tables.LEVEL_CAP;
    public float BattleDetailsPercent => CurrentLevel * 0.5f;
    public bool ShowLevelUpCosts => Details is not { IsAtMaxLevel: true };
    public bool ShowLimitBreakCosts => Details is not { CanLimitBreak: false };

    /// <summary>There is no limit left to lift.</summary>
    public bool AtMaxLimitBreak => Details is not { CanLimitBreak: true };
    public bool IsFinished => Details is { IsAtMaxLevel: true };

    /// <summary>The level goes no further until the limit is lifted.</summary>
    public bool AtLimitBreak => Details is { AtLimitBreak: true, CanLimitBreak: true };
    public string TitleKey => AtLimitBreak ? "UI/TrainingLiftLimit" : "UI/TrainingRaise";
    public bool IsLevelling => !AtLimitBreak && !IsFinished;
    public bool HasLimitAhead => IsLevelling && !AtMaxLimitBreak;
    public bool CanLevelUp => Transaction is not null && CurrentLevel < MaxLevel && ExpSeed is { Cost: not 0 } seeds && Inventory.CanConsume(seeds);

    /// <summary>What the next step takes isn't there: the buttons make room for the way to it.</summary>
    public bool IsShort => !IsFinished && (AtLimitBreak ? LimBreakFruit : ExpSeed) is { Cost: > 0 } cost && !Inventory.CanConsume(cost);
    public bool ShowsRaise => !AtLimitBreak && !IsShort;
    public bool ShowsLift => AtLimitBreak && !IsShort;

    public bool CanLimitBreak => Transaction is not null && AtLimitBreak && LimBreakFruit is { Cost: not 0 } fruit && Inventory.CanConsume(fruit);

    protected override IEnumerable<string> ShownProperties =>
    [
        nameof(MaxLevel), nameof(NextMaxLevel), nameof(CurrentLevel), nameof(NextLevel), nameof(ShownLevel),
        nameof(ShownNextLevel), nameof(BattleDetailsPercent), nameof(ShowLevelUpCosts), nameof(ShowLimitBreakCosts),
        nameof(CanLevelUp), nameof(CanLimitBreak), nameof(AtMaxLimitBreak), nameof(IsFinished), nameof(AtLimitBreak),
        nameof(IsLevelling), nameof(HasLimitAhead), nameof(IsShort), nameof(ShowsRaise), nameof(ShowsLift),
        nameof(TitleKey),
    ];

    /// <summary>What the next press takes can be paid.</summary>
    public bool CanSpend() => (AtLimitBreak ? LimBreakFruit : ExpSeed) is { } cost && Inventory.CanConsume(cost);

    public void FindMissing(IPopupFactory popupFactory) => FindItemView.Show((AtLimitBreak ? LimBreakFruit : ExpSeed)!.PackageItem, popupFactory);

    public bool LevelUp()
    {
        if (!CanLevelUp || !Transaction!.Consume(ExpSeed!))
            return false;
        Training.CheckDelta(Details!.Instance, Tag);
        serverRequest.XpToSpend += ExpSeed!.Cost;
        Details.Xp += ExpSeed.Cost;
        ShowStep(Tag);
        return true;
    }

    public bool DoLimitBreak()
    {
        if (!CanLimitBreak || !Transaction!.Consume(LimBreakFruit!))
            return false;
        Training.CheckDelta(Details!.Instance, Tag);
        serverRequest.LimitBreaksToAdd++;
        Details.LimitBreak++;
        ShowStep(Tag);
        TellChange();
        PlayLevelUpVoice();
        return true;
    }

    /// <summary>Hands over what was done so far.</summary>
    /// <param name="onExit">Nothing follows.</param>
    public void Commit(bool onExit)
    {
        if (Transaction is null || Details is null)
            return;
        TellChange();
        if (serverRequest is { XpToSpend: > 0 } or { LimitBreaksToAdd: > 0 })
        {
            serverRequest.Character = Details.ModelType;
            Training.AddRequest<ImproveCharacterRequest, ImproveResponse>(serverRequest, HandOver());
            serverRequest = new();
            if (!onExit)
                Begin(Details.ModelType);
        }
        else if (onExit)
        {
            GiveUp();
        }
        OnPropertyChanged(nameof(CanLevelUp));
        OnPropertyChanged(nameof(CanLimitBreak));
    }

    protected override void SendSteps() => Commit(onExit: false);

    public void PlayLevelUpVoice() => PlayVoice(IsFinished ? ChibiVoiceTiming.CharaLvUpMax : ChibiVoiceTiming.CharaLvUp);

    protected override void Prepare()
    {
        if (Details is null)
            return;
        var next = Details.Raise();
        NextDetails = next;

        var cost = Tables.CostToImproveCharacter(Details.Instance,
            new() { XpToSpend = AtLimitBreak ? Details.XpNext : next.Xp - Details.Xp, LimitBreaksToAdd = Details.CanLimitBreak ? 1 : 0 });
        ExpSeed = CurrencyCost.ImproveItems(cost.ImproveItems, Inventory, ImproveItemName.ExpSeed);
        LimBreakFruit = CurrencyCost.ImproveItems(cost.ImproveItems, Inventory, ImproveItemName.LimBreakFruit);
    }
}
