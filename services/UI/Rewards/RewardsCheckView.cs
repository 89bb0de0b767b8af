/*
 * Opens a popup with a payout and a localized message. Show packs its three arguments as user
 * objects, and OnViewInitialize reads them back by position, so the order in both has to match.
 */
using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows rewards that can be earned, and how.</summary>
/// <remarks>User objects: the payout, the key of the message, and the message's arguments.</remarks>
public sealed class RewardsCheckView : UICanvasComponentView<RewardsLootViewModel>
{
    [Authored] private LocalizeTextEvent m_Message = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, PackagePayout? payout, string messageKey, List<object?> messageArguments) =>
        popupFactory.ShowPopupOnTopAsync<RewardsCheckView>(payout, messageKey, messageArguments).Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.RewardPackage = GetUserObjectOrDefault<PackagePayout>(userObjects, 0);
        var arguments = GetUserObjectOrDefault<List<object?>>(userObjects, 2) ?? [];
        // Arguments are named by their index, "0", "1" and so on. Refreshing is put off until the
        // key is set too, so the text is built once from both.
        for (var i = 0; i < arguments.Count; i++)
            m_Message.SetArg(i.ToString(CultureInfo.InvariantCulture), arguments[i], dontRefresh: true);
        // Without a key the text keeps the entry it already has.
        if (GetUserStringOrDefault(userObjects, 1) is { } key)
            m_Message.SetTableAndEntryFromPath(key);
        m_Message.RefreshString();
    }
}
