using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Input;

namespace Nightlore;

/// <summary>A press on a place for equipment: what is worn opens its own screen, an empty place a choice of what could be worn.</summary>
public sealed partial class TrainingViewModel
{
    [RelayCommand(CanExecute = nameof(HasUseForPostCard))]
    private void PressPostCard()
    {
        if (PostCardDetails is not null && TryOpen(IsViewOnly ? "PostCardReadOnly" : "PostCard", UserObjectsFor(IsViewOnly ? "PostCardReadOnly" : "PostCard")!))
            return;
        if (CanTrain && details is not null)
            GenericPostCardSelectView.Show(popupFactory, details, PostCardsToChoose(), OnSelectPostCard);
    }

    /// <param name="slot">One of those in <see cref="EquipRules"/>.</param>
    [RelayCommand(CanExecute = nameof(HasUseForAccessory))]
    private void PressAccessory(int slot)
    {
        if (AccessoryIn(slot, details) is { } worn
            && TryOpen((worn.IsCommon ? "CommonAccessory" : "Accessory") + (IsViewOnly ? "ViewOnly" : ""), AccessoryUserObjects(worn, slot)))
        {
            return;
        }
        if (!CanTrain || details is null)
            return;
        var (kind, select) = slot switch
        {
            EquipRules.Main => (details.Monster.MainTypeName, (Action<AccessoryInstanceDetails>)OnSelectMainAccessory),
            EquipRules.Perfume => (nameof(SubAccessoryType.Perf), OnSelectSubAccessoryPerfume),
            _ => (nameof(SubAccessoryType.Broc), OnSelectSubAccessoryBroche),
        };
        GenericAccessorySelectView.Show(popupFactory, AccessoriesToChoose(slot), select, kind);
    }

    [RelayCommand(CanExecute = nameof(HasUseForSpirit))]
    private void PressSpirit(int slot)
    {
        if (details?.GetSpiritDetails(slot) is { } carried
            && TryOpen(IsViewOnly ? "SpiritViewOnly" : "Spirit", IsViewOnly ? [carried, slot, null] : SpiritUserObjects(slot)))
        {
            return;
        }
        if (CanTrain && details is not null)
            GenericSpiritSelectView.Show(popupFactory, SpiritsToChoose(), x => OnSelectSpirit(x, slot));
    }

    /// <summary>On another player's character, only filled slots can be pressed.</summary>
    private bool HasUseForPostCard() => CanTrain || HasPostCard;

    private bool HasUseForAccessory(int slot) => CanTrain || AccessoryIn(slot, details) is not null;

    private bool HasUseForSpirit(int slot) => CanTrain || details?.GetSpiritDetails(slot) is not null;

    private void TellSlots()
    {
        PressPostCardCommand.NotifyCanExecuteChanged();
        PressAccessoryCommand.NotifyCanExecuteChanged();
        PressSpiritCommand.NotifyCanExecuteChanged();
    }

    private object?[] AccessoryUserObjects(AccessoryInstanceDetails worn, int slot) => IsViewOnly
        ? [worn, slot, null, null]
        : [worn, slot, (Action<AccessoryInstanceDetails, int, bool>)OnChangedAccessory, (Action<TransferEquipmentMessage, int>)OnSwapAccessory];

    private IEnumerable<PostCardInstanceDetails> PostCardsToChoose() =>
        inventory.GetPostCards(includeEquipped: false).Select(x => new PostCardInstanceDetails(Rank, details, x, modelsProvider));

    private ListModel<AccessoryInstanceDetails> AccessoriesToChoose(int slot)
    {
        var character = details!.Instance;
        return slot == EquipRules.Main
            ? new([.. inventory.GetAccessories().Where(x => x.Accessory!.Type == details.Monster.AccessoryType)
                .Select(x => new MainAccessoryInstanceDetails(Rank, character, x, modelsProvider))])
            : new([.. inventory.GetSubAccessories().Where(x => EquipRules.Suits(slot, x.SubAccessory!))
                .Select(x => new SubAccessoryInstanceDetails(Rank, character, x, modelsProvider))]);
    }

    private ListModel<SpiritInstanceDetails> SpiritsToChoose() =>
        new([.. inventory.GetSpirits().Select(x => new SpiritInstanceDetails(details!.Instance, x, modelsProvider.BattleStatsProvider))]);

    private bool TryOpen(string route, object?[] userObjects)
    {
        if (!popupFactory.TryGetPopupSettingByRoute(route, out _))
            return false;
        navigation.Navigate(route, userObjects);
        return true;
    }
}
