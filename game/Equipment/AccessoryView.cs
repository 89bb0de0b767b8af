using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the piece, its slot as in EquipRules, the callback for changes, and the one for swaps;
/// without the third the piece is only looked at.</remarks>
public class AccessoryView : PieceView<AccessoryViewModel>
{
    [Authored] private string accessoryRankTooltip = "UI/AccessoryRankTooltip";

    protected override string RankTooltip => accessoryRankTooltip;

    public override void ShowStats()
    {
        if (ViewModel.Accessory is { } accessory)
            Popups.ShowPopupOnTopAsync<AccessoryStatsDetailsView>(accessory).Forget();
    }

    protected override void Initialize(object?[] userObjects)
    {
        if (GetUserObjectOrDefault<AccessoryInstanceDetails>(userObjects, 0) is { } accessory && userObjects.ElementAtOrDefault(1) is int place)
            ViewModel.Initialize(accessory, place, userObjects.ElementAtOrDefault(2) as Action<AccessoryInstanceDetails, int, bool>,
                userObjects.ElementAtOrDefault(3) as Action<TransferEquipmentMessage, int>, SecondsOfTraining);
    }
}
