using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Spirits to choose from: first those that the character can take, then the rarest.</summary>
public partial class GenericSpiritSelectViewModel(INLInventoryProvider inventory, IBattleStatPresetProvider battleStatPresetProvider) : TwoStepSelectViewModel<SpiritInstanceDetails>
{
    [ObservableProperty] private ListModel<SpiritInstanceDetails> spirits = [];

    protected override IReadOnlyList<SpiritInstanceDetails> Rows => Spirits;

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
                yield return new(null, spirit, battleStatPresetProvider);
        }
    }
}

/// <remarks>User objects: the spirits or the ids of owned ones, and what to do with the chosen one.</remarks>
public class GenericSpiritSelectView : TwoStepSelectView<GenericSpiritSelectViewModel, SpiritInstanceDetails>
{
    public static void Show(IPopupFactory popupFactory, ListModel<SpiritInstanceDetails> spirits, Action<SpiritInstanceDetails> selected) =>
        popupFactory.ShowPopupOnTopAsync<GenericSpiritSelectView>(spirits, selected).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects![0], (Action<SpiritInstanceDetails>?)userObjects[1]);
}

public sealed class TrainingSpiritSelectView : GenericSpiritSelectView;
