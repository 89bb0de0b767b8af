/*
 * Shows a popup for one accessory and passes its sell and find actions to the view model. Show
 * packs the user objects in the order in which OnViewInitialize reads them, so both must change
 * together.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the accessory, and whether it can be sold.</remarks>
public sealed class AccessoryInfoView : UICanvasComponentView<AccessoryInfoViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(AccessoryInstanceDetails details, IPopupFactory popupFactory, bool sellable) =>
        popupFactory.ShowPopupOnTopAsync<AccessoryInfoView>(details, sellable).Forget();

    [Wired]
    public void OnSell() => ViewModel.Sell();

    [Wired]
    public void GoToFindItem() => ViewModel.GoToFindItem();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // Without an accessory the model stays uninitialized: Details is null and IsSellable
        // false, so both actions do nothing.
        if (TryGetUserObject<AccessoryInstanceDetails>(userObjects, 0, out var details))
            ViewModel.Initialize(details, GetUserObjectOrDefault<bool>(userObjects, 1));
    }
}
