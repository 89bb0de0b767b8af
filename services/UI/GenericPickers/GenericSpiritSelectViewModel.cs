using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Spirits to choose from: first those that the character can take, then the rarest.</summary>
public partial class GenericSpiritSelectViewModel(
    PlayerProfile player, INLInventoryProvider inventory, IModelMultiContainerProvider catalogue)
    : TwoStepSelectViewModel<SpiritInstanceDetails>
{
    [ObservableProperty] private ListModel<SpiritInstanceDetails> spirits = [];

    public override bool ShowsPowerGain => SelectedDetails is { Mi: not null } chosen && chosen.CanSwap(SlotIndex);

    /// <summary>The character's place for the chosen one; -1 for a free one.</summary>
    public int SlotIndex { get; protected set => SetProperty(ref field, value); } = -1;

    protected override IReadOnlyList<SpiritInstanceDetails> Rows => Spirits;
    protected override MonsterInstanceDetails? HolderNow => SelectedDetails?.Mi is { } holder ? new(player.Rank, holder, catalogue, catalogue.Buffs) : null;
    protected override MonsterInstanceDetails? HolderThen
    {
        get
        {
            if (!ShowsPowerGain)
                return null;
            var holder = SelectedDetails!.Mi!.Copy();
            holder.Spirit ??= new SpiritInstance?[MonsterInstance.MAX_SPIRITS];
            holder.Spirit[SlotIndex < 0 ? Array.IndexOf(holder.Spirit, null) : SlotIndex] = SelectedDetails.Instance;
            return new(player.Rank, holder, catalogue, catalogue.Buffs);
        }
    }

    /// <param name="rows">The spirits, or the ids of owned ones.</param>
    /// <param name="selected">Gets the chosen one.</param>
    public void Initialize(object? rows, Action<SpiritInstanceDetails>? selected)
    {
        var all = rows switch
        {
            IEnumerable<SpiritInstanceDetails> details => details,
            IReadOnlySet<string> ids => FindOwned(ids),
            _ => [],
        };
        Spirits = new([.. Order(all)]);
        OnSelect = selected;
    }

    protected virtual IEnumerable<SpiritInstanceDetails> Order(IEnumerable<SpiritInstanceDetails> rows) =>
        rows.OrderByDescending(static x => x.CanEquip).ThenByDescending(static x => x.Rarity).ThenByDescending(static x => x.Level);

    private IEnumerable<SpiritInstanceDetails> FindOwned(IReadOnlySet<string> ids)
    {
        foreach (var id in ids)
        {
            if (inventory.TryGetSpirit(id, out var spirit))
                yield return new(null, spirit, catalogue.BattleStatsProvider);
        }
    }
}
