/*
 * Keeps the state behind the popup for one carried spirit and decides whether the player may train
 * it, swap it or take it off. InitializeFromPlayerData comes first and stores the spirit with its
 * two callbacks; the change callback also serves as the permission, since CanChange tests it for
 * null. Training results return through OnLevelUp and go on to that callback, a swap goes to the
 * other one, and unequipping waits in a flag until Commit. A training error drops the change
 * callback, after which the spirit can only be looked at.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A spirit that a character carries.</summary>
public sealed partial class SpiritViewModel(
    PlayerProfile player, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, IPopupFactory popupFactory,
    TrainingService training) : VisualViewModelBase
{
    /// <summary>
    /// The last argument is true when the spirit is taken off and false when it has been trained.
    /// </summary>
    private Action<SpiritInstanceDetails, int, bool>? onChange;
    private Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>? onSwap;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanChange), nameof(CanMerge), nameof(Progress), nameof(Gain))] private SpiritInstanceDetails? details;
    [ObservableProperty] private int spiritIndex;

    public float Progress => SpiritTrainingViewModel.ProgressOf(Details, 0);

    /// <summary>The player's own, and the server has refused nothing.</summary>
    public bool CanChange => onChange is not null && Details is not null;

    /// <summary>At the last level others would be eaten for nothing.</summary>
    public bool CanMerge => CanChange && Details is { IsAtMaxLevel: false };

    /// <summary>What the player's character would lose without the spirit. For other players' spirits it is only what the spirit adds by itself.</summary>
    public long Gain
    {
        get
        {
            // Without the callback, or when no character carries the spirit, there is nothing to
            // compare, so its own power is given, or 0 without a spirit.
            if (onChange is null || Details is not { Mi: { Spirit: { } carried } holder } spirit)
                return (long)(Details?.StatPowerFinal ?? 0);
            var without = holder.Copy();
            // Only the slot with this spirit's ID is emptied, so the others keep their places: IDs
            // [4, 7, 9] without 7 become [4, null, 9]. The new array goes to the copy, and the
            // holder keeps its own.
            without.Spirit = [.. carried.Select(x => x?.ID == spirit.Instance.ID ? null : x)];
            // First throws unless the comparison has a line with the spirit's StatNameKey.
            return StatLine.Of(Show(without), Show(holder)).First(x => x.NameKey == spirit.StatNameKey).Gain;

            MonsterInstanceDetails Show(MonsterInstance character) => new(player.Rank, character, catalogue, catalogue.Buffs);
        }
    }

    /// <summary>The player lets it go: done once the screen closes.</summary>
    public bool Unequip { get; set; }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.ProvideUserObjects(this,
            static (x, route) => route == "SpiritTraining" && x.CanChange ? [x.Details, (Action<SpiritInstanceDetails>)x.OnLevelUp] : null);
    }

    public void InitializeFromPlayerData(
        SpiritInstanceDetails spirit, int slot,
        Action<SpiritInstanceDetails, int, bool>? changed, Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>? swapped)
    {
        (onChange, onSwap, SpiritIndex, Details) = (changed, swapped, slot, spirit);
        // OnExited removes this handler once, so initialize only once for each time the screen is
        // open.
        training.OnError += Abandon;
    }

    public void Commit()
    {
        // CanChange is asked again here because a training error may have cleared the callback
        // after Unequip was set.
        if (CanChange && Unequip)
            onChange!(Details!, SpiritIndex, true);
    }

    public override void OnExited()
    {
        base.OnExited();
        training.OnError -= Abandon;
    }

    [RelayCommand]
    private void Merge()
    {
        if (CanMerge)
            popupFactory.ShowPopupOnTopAsync<SpiritTrainingView>(Details, (Action<SpiritInstanceDetails>)OnLevelUp).Forget();
    }

    /// <summary>The player has chosen another one.</summary>
    public event Action? Swapped;

    [RelayCommand]
    private void Swap()
    {
        if (!CanChange || onSwap is null)
            return;
        ListModel<SpiritInstanceDetails> spirits =
            [.. inventory.GetSpirits().Select(x => new SpiritInstanceDetails(Details!.Mi, x, catalogue.BattleStatsProvider))];
        SpiritSwapSelectionView.Show(popupFactory, Details!, spirits, chosen =>
        {
            // The callback gets the old spirit, the chosen one and the slot before Swapped is
            // raised, because SpiritView closes the popup on that event.
            onSwap(Details, chosen, SpiritIndex);
            Swapped?.Invoke();
        });
    }

    private void OnLevelUp(SpiritInstanceDetails trained)
    {
        Details = trained;
        onChange?.Invoke(trained, SpiritIndex, false);
    }

    /// <summary>What is shown was built upon what the server has refused.</summary>
    private void Abandon(string? error)
    {
        // The callback is a plain field, so the properties that test it must be announced by hand.
        onChange = null;
        OnPropertyChanged(nameof(CanChange));
        OnPropertyChanged(nameof(CanMerge));
    }
}
