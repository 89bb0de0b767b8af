using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// One character at a time, with all that it wears and what the next steps cost. What is done here or on the screens above shows at once;
/// the training service sends it. The same screen also shows characters that can't be changed, those of other players among them.
/// </summary>
public sealed partial class TrainingViewModel(
    TrainingService trainingService, INLInventoryProvider inventory, PlayerProfile player, PlayerSave save, AccountVariables variables,
    IModelMultiContainerProvider modelsProvider, IPopupFactory popupFactory, PopupNavigation navigation, INetworkService network,
    ILogger logger, ChibiService chibiService, IModelImageProvider<Model> pictures) : VisualViewModelBase, IFollowsOwned
{
    [ObservableProperty] private string? uid;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(Rank))] private UserDataIncidental? user;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasChoice), nameof(HasChooser))] private ListModel<MonsterInstanceDetails> mobs = [];
    [ObservableProperty] private Monster? monster;

    /// <summary>The list of characters is open beside the screen.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasChooser))] private bool isBesidePeople;

    /// <summary>The large picture of the character that is shown; it may still be loading.</summary>
    [ObservableProperty] private Task<Sprite?>? requestLoadPortrait;

    private MonsterInstanceDetails? details;

    /// <summary>The total power, for callers that know it better than the list.</summary>
    public long? TotalPowerOverride { get; set; }

    /// <summary>Overrides the rule that players can train only their own characters.</summary>
    public bool? ReadOnlyOverride { get; set; }
    public int InitialIndex { get; set; }

    public string CharacterSelectTitleKey { get; set; } = "TrainingCharacterSelectTitle";

    public int CurrentIndex { get; private set; } = -1;

    /// <summary>-1, 0 or 1: on which side of the former character the present one is.</summary>
    public int SelectionDirection { get; private set; }

    public bool HasRanking => Details is not null && InfoPopups.HasRanking(Details, variables);

    /// <summary>A wrapper of the screen's own. The list has a copy of it.</summary>
    public MonsterInstanceDetails? Details
    {
        get => details;
        private set
        {
            if (ReferenceEquals(details, value))
                return;
            Monster = value?.Monster;
            details = value;
            Stats = StatLine.Of(value, CanTrain ? value?.Raise() : null);
            OnPropertyChanged();
            foreach (var property in followingDetails)
                OnPropertyChanged(property);
            UnequipAllCommand.NotifyCanExecuteChanged();
            UnequipAllSpiritsCommand.NotifyCanExecuteChanged();
            TellSlots();
        }
    }

    private static readonly string[] followingDetails =
    [
        nameof(CurrentIndex), nameof(HasRanking), nameof(TotalPower), nameof(HasTotalPower), nameof(Stats), nameof(HasPostCard), nameof(PostCardDetails),
        nameof(HasMainAccessory), nameof(MainAccessoryDetails),
        nameof(HasSubAccessoryPerfume), nameof(HasSubAccessoryBroche), nameof(SubAccessoryPerfumeDetails), nameof(SubAccessoryBrocheDetails),
        nameof(HasSpiritA), nameof(SpiritADetails), nameof(HasSpiritB), nameof(SpiritBDetails), nameof(HasSpiritC), nameof(SpiritCDetails),
        nameof(CanUnequipAllSpirits), nameof(CanUnequipAllEquipments), nameof(IsAtMaxPotential), nameof(NextLevel),
        nameof(HasNextLevel), nameof(IsFinished), nameof(RaiseKey),
    ];

    public PostCardInstanceDetails? PostCardDetails => details?.PostCardDetails;
    public MainAccessoryInstanceDetails? MainAccessoryDetails => details?.MainAccessoryDetails;
    public SubAccessoryInstanceDetails? SubAccessoryPerfumeDetails => details?.SubAccessoryPerfumeDetails;
    public SubAccessoryInstanceDetails? SubAccessoryBrocheDetails => details?.SubAccessoryBrocheDetails;
    public SpiritInstanceDetails? SpiritADetails => details?.SpiritADetails;
    public SpiritInstanceDetails? SpiritBDetails => details?.SpiritBDetails;
    public SpiritInstanceDetails? SpiritCDetails => details?.SpiritCDetails;
    public bool HasPostCard => PostCardDetails is not null;
    public bool HasMainAccessory => MainAccessoryDetails is not null;
    public bool HasSubAccessoryPerfume => SubAccessoryPerfumeDetails is not null;
    public bool HasSubAccessoryBroche => SubAccessoryBrocheDetails is not null;
    public bool HasSpiritA => SpiritADetails is not null;
    public bool HasSpiritB => SpiritBDetails is not null;
    public bool HasSpiritC => SpiritCDetails is not null;

    /// <summary>With what the next step adds, if the player can take it.</summary>
    public StatLine[] Stats { get; private set; } = StatLine.Of(null);
    public long TotalPower => TotalPowerOverride ?? Mobs.Sum(static x => x.Power);

    /// <summary>A character shown alone says nothing about the total.</summary>
    public bool HasTotalPower => TotalPowerOverride is not null || CanTrain;
    public bool IsAtMaxPotential => details is { IsAtCurrentMaxPotential: true } && player.IsAtMaxPlayerRank;
    public int Rank => Uid == player.Uid ? player.Rank : Tables.HeroLevel(User?.Exp ?? 0);
    public bool IsViewOnly => ReadOnlyOverride ?? player.Uid != Uid;
    public bool CanTrain => !IsViewOnly;
    public bool HasChoice => Mobs.Count > 1;
    public bool HasChooser => HasChoice && !IsBesidePeople;

    /// <summary>False when there is no such character, or it is shown already.</summary>
    public bool SelectModelType(int index)
    {
        if (index < 0 || index >= Mobs.Count || index == CurrentIndex || ReferenceEquals(Mobs[index], details))
            return false;
        SelectionDirection = Math.Sign(index - CurrentIndex);
        CurrentIndex = index;
        RefreshDetails(Mobs[index]);
        return true;
    }

    /// <summary>Shows a character after any change.</summary>
    public void RefreshDetails(MonsterInstanceDetails? changed)
    {
        if (changed is null)
            return;
        var copy = changed.Copy();
        if (CurrentIndex >= 0 && CurrentIndex < Mobs.Count)
            Mobs[CurrentIndex] = copy;
        Details = copy.Refresh();
        BuildSets();
        UpdateCosts();
        if (IsViewOnly)
            return;
        trainingService.SetCharacterForTraining(details);
        if (!trainingService.BlockNotificationBubbles)
            KickOffNotificationBubbles();
    }

    public void OnOwnedChanged()
    {
        UpdateCosts();
        if (IsViewOnly || trainingService.BlockNotificationBubbles)
            return;
        KickOffNotificationBubbles();
        // What one puts on, no other can.
        for (var i = 0; i < Mobs.Count; i++)
            Mobs.UpdateIndex(i);
    }

    public void OnChangedMonster(MonsterInstanceDetails? changed) => RefreshDetails(changed);

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        RegisterRoutes();
        trainingService.OnSyncData += ReceiveSyncData;
        trainingService.OnError += LeaveAfterError;
    }

    public override void OnReturned()
    {
        if (details is null)
            return;
        var buffs = modelsProvider.Buffs;
        // A fight or a relationship may have strengthened all characters meanwhile.
        if (CanTrain && (details.Rank != Rank || details.RelationshipBuffs != buffs))
        {
            for (var i = 0; i < Mobs.Count; i++)
            {
                Mobs[i].RelationshipBuffs = buffs;
                Mobs[i] = Mobs[i].Refresh(Rank);
            }
            trainingService.TellTotalPower();
        }
        details.RelationshipBuffs = buffs;
        Details = details.Refresh(CanTrain ? Rank : null);
        OnOwnedChanged();
    }

    public override void OnExited()
    {
        base.OnExited();
        if (details is not null && !string.IsNullOrEmpty(Uid) && !IsViewOnly)
            trainingService.ClearTraining();
    }

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        trainingService.OnSyncData -= ReceiveSyncData;
        trainingService.OnError -= LeaveAfterError;
        syncing.Cancel();
    }

    partial void OnMonsterChanged(Monster? value) => RequestLoadPortrait = value is null ? null : pictures.ImageSpriteAsync(value, "", this, isEvolved: false);

    /// <summary>The steps are taken back already, and the service has shown the player the reason.</summary>
    private void LeaveAfterError(string? error)
    {
        if (popupFactory.TryGetPopupSettingByRoute("Characters", out _))
            navigation.Navigate("Characters");
        else
            navigation.GoHomeAsync().Forget();
    }
}
