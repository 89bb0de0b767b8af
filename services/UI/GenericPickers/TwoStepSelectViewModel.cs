using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Rows of which the player marks one and then confirms it.</summary>
public abstract partial class TwoStepSelectViewModel<T> : VisualViewModelBase where T : class
{
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(Details), nameof(CanChoose), nameof(PowerGain), nameof(ShowsPowerGain), nameof(ShowsOwnStats), nameof(Gains), nameof(ShowsSet))]
    private T? selectedDetails;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(HasSelection), nameof(CanChoose), nameof(ShowsOwnStats))] private int selectedIndex = -1;

    public T? Details => SelectedDetails;
    public bool HasSelection => SelectedIndex >= 0;

    /// <summary>A piece that the character can't wear can be looked at, but not chosen.</summary>
    public bool CanChoose => HasSelection && SelectedDetails is not EquipmentInstanceDetails { IsUnfit: true };

    /// <summary>What the character would gain by the chosen piece.</summary>
    public long PowerGain => HolderThen is { } then ? then.Power - HolderNow!.Power : 0;
    public StatLine[] Gains => StatLine.Of(HolderNow, HolderThen);
    public virtual bool ShowsPowerGain => SelectedDetails is EquipmentInstanceDetails { IsUnfit: false, Mi: not null };

    /// <summary>The piece would count with others that the character wears.</summary>
    public bool ShowsSet => ShowsPowerGain && SelectedDetails is EquipmentInstanceDetails { IsOfSet: true };

    /// <summary>The piece's own stats are shown only where there is no character whose gains could be shown.</summary>
    public bool ShowsOwnStats => !ShowsPowerGain && CanChoose;

    /// <summary>The character for whom the piece is chosen, as now and with the piece.</summary>
    protected virtual MonsterInstanceDetails? HolderNow => (SelectedDetails as EquipmentInstanceDetails)?.Holder;
    protected virtual MonsterInstanceDetails? HolderThen => (SelectedDetails as EquipmentInstanceDetails)?.HolderWhenWorn;

    protected Action<T>? OnSelect { get; set; }
    protected abstract IReadOnlyList<T> Rows { get; }

    public virtual void DoSelect(int index)
    {
        if (index < 0 || index >= Rows.Count)
            return;
        SelectedIndex = index;
        SelectedDetails = Rows[index];
    }

    public void Save()
    {
        if (SelectedDetails is { } chosen)
            OnSelect?.Invoke(chosen);
    }
}
