using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A spirit that a character carries. Others are merged into it, one by one.</summary>
public sealed partial class SpiritViewModel(
    PlayerDataService playerData, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, TrainingService training, ChibiService chibis, IPopupFactory popupFactory)
    : CharacterTrainingViewModel(playerData, inventory, catalogue, training, chibis)
{
    private const string Tag = "Spirit";

    private readonly IModelMultiContainerProvider models = catalogue;
    private Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>? swap;
    private int slot;

    public SpiritInstanceDetails? Spirit => Details?.GetSpiritDetails(slot);
    public int Level => Spirit?.Level ?? 0;
    public float Progress => Spirit is { IsAtMaxLevel: false } spirit ? (float)(spirit.Xp - spirit.CurrentMinXp) / Math.Max(spirit.CurrentMaxXp - spirit.CurrentMinXp, 1) : 1;
    public bool CanChange => Transaction is not null && Spirit is not null;

    /// <summary>At the last level others would be eaten for nothing.</summary>
    public bool CanMerge => CanChange && Spirit is { IsAtMaxLevel: false };

    /// <summary>The player lets it go: done once the screen closes.</summary>
    public bool Unequip { get; set; }

    protected override IEnumerable<string> ShownProperties => [nameof(Spirit), nameof(Level), nameof(Progress), nameof(CanChange), nameof(CanMerge)];

    public void Initialize(SpiritInstanceDetails spirit, int place, Action<SpiritInstanceDetails, int, bool>? changed, Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>? swapped, float seconds)
    {
        (slot, swap) = (place, swapped);
        if (spirit.Mi is not { } holder)
            return;
        if (changed is null)
            Initialize(new MonsterInstanceDetails(PlayerData.Rank, holder, models));
        else
            Initialize(holder.ModelType, _ => changed(Spirit!, slot, Unequip), seconds);
    }

    public void Commit()
    {
        if (!CanChange)
            return;
        GiveUp();
        TellChange();
    }

    protected override void Prepare() => NextDetails = Details;

    [RelayCommand]
    private void Merge()
    {
        if (CanMerge)
            GenericSpiritSelectView.Show(popupFactory, FreeSpirits(), MergeIn);
    }

    [RelayCommand]
    private void Swap()
    {
        if (!CanChange || swap is null)
            return;
        GenericSpiritSelectView.Show(popupFactory, FreeSpirits(), chosen =>
        {
            GiveUp();
            swap(Spirit, chosen, slot);
            Reload();
        });
    }

    private void MergeIn(SpiritInstanceDetails other)
    {
        if (!CanMerge || !((INLInventoryTransactionEquip)Transaction!).MergeSpirit(Details!.Instance, Spirit!.Instance, [other.Instance], false))
            return;
        var request = new ImproveSpiritRequest { HeldBy = Details.ModelType, Spirit = Spirit.Instance.ID, SpiritsToFuseIn = [other.Instance.ID] };
        Training.AddRequest<ImproveSpiritRequest, ImproveResponse>(request, HandOver());
        Reload();
        ShowStep(Tag);
        TellChange();
    }

    private ListModel<SpiritInstanceDetails> FreeSpirits() =>
        new([.. Inventory.GetSpirits().Select(x => new SpiritInstanceDetails(Details!.Instance, x, models.BattleStatsProvider))]);

    private void Reload()
    {
        if (!Inventory.TryGetMonster(Details!.ModelType, out var owned))
            return;
        Begin(Details.ModelType);
        Details = new(PlayerData.Rank, owned, models, models.Buffs);
        Prepare();
    }
}

/// <remarks>User objects: the spirit, its place, who hears of changes, and who swaps it; without the third it is only looked at.</remarks>
public sealed class SpiritView : UICanvasComponentView<SpiritViewModel>
{
    [Authored] private float secondsOfTraining = 1.1f;
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void Unequip()
    {
        ViewModel.Unequip = true;
        popupFactory.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (GetUserObjectOrDefault<SpiritInstanceDetails>(userObjects, 0) is { } spirit && userObjects!.ElementAtOrDefault(1) is int place)
            ViewModel.Initialize(spirit, place, userObjects!.ElementAtOrDefault(2) as Action<SpiritInstanceDetails, int, bool>, userObjects!.ElementAtOrDefault(3) as Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>, secondsOfTraining);
    }

    protected override void OnViewExit() => ViewModel.Commit();
}
