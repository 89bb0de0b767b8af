/*
 * Gives postcards and accessories their own popup types for untraining, on top of shared generic
 * bases, and defines the list that shows StatLine rows. Each Show passes the piece and a callback
 * that takes a bool and returns a payout or null.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class StatLineCell : ListElementT<StatLine>;

[DefaultListElement(typeof(StatLineCell))]
public sealed class StatLineList : ListModelContentProvider<StatLine>;

public sealed class PostCardUntrainViewModel(IBattleStatPresetProvider presets) : EquipmentUntrainViewModel(presets);

public sealed class AccessoryUntrainViewModel(IBattleStatPresetProvider presets) : EquipmentUntrainViewModel(presets);

public sealed class PostCardUntrainView : EquipmentUntrainView<PostCardUntrainViewModel>
{
    /// <summary>
    /// The card must be user object 0 and the callback user object 1. Show doesn't wait for the
    /// popup.
    /// </summary>
    public static void Show(IPopupFactory popupFactory, PostCardInstanceDetails card, Func<bool, PackagePayout?> untrain) =>
        popupFactory.ShowPopupOnTopAsync<PostCardUntrainView>(card, untrain).Forget();
}

public sealed class AccessoryUntrainView : EquipmentUntrainView<AccessoryUntrainViewModel>
{
    public static void Show(IPopupFactory popupFactory, AccessoryInstanceDetails accessory, Func<bool, PackagePayout?> untrain) =>
        popupFactory.ShowPopupOnTopAsync<AccessoryUntrainView>(accessory, untrain).Forget();
}
