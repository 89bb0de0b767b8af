using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the item, or its name and quantity.</remarks>
public abstract class ItemInfoView<T> : UICanvasComponentView<T> where T : ItemInfoViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserObjectOrDefault<PackageItemData>(userObjects, 0)
        ?? new() { ItemName = GetUserStringOrDefault(userObjects, 0), Quantity = GetUserObjectOrDefault<int>(userObjects, 1) });
}

/// <summary>Explains an item.</summary>
public sealed class ItemInfoSimpleView : ItemInfoView<ItemInfoSimpleViewModel>
{
    /// <summary>A postcard's brushes have a popup of their own.</summary>
    public static void Show(PackageItemData item, IPopupFactory popupFactory)
    {
        if (item.CollectionName == InventoryCategory.MaestroBrushTokens)
            MaestroBrushTokenInfoView.Show(item, popupFactory);
        else
            popupFactory.ShowPopupOnTopAsync<ItemInfoSimpleView>(item).Forget();
    }

    public static void Show(string itemName, int quantity, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<ItemInfoSimpleView>(itemName, quantity).Forget();

    [Wired]
    public void GoToFindItem() => ViewModel.GoToFindItem();
}

/// <summary>Explains something that was just won.</summary>
public sealed class ItemInfoRewardView : ItemInfoView<ItemInfoRewardViewModel>
{
    public static void Show(PackageItemData item, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ItemInfoRewardView>(item).Forget();
}

/// <summary>Tells where a thing can be had, and leads there.</summary>
/// <remarks>User objects: the item, or its name and quantity.</remarks>
public sealed class FindItemView : UICanvasComponentView<FindItemViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(PackageItemData item, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<FindItemView>(item).Forget();

    public static void Show(string itemName, int quantity, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<FindItemView>(itemName, quantity).Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(
        GetUserObjectOrDefault<PackageItemData>(userObjects, 0)
        ?? new() { ItemName = GetUserStringOrDefault(userObjects, 0), Quantity = GetUserObjectOrDefault<int>(userObjects, 1) });

    protected override void OnBackgroundView() => CloseBelowPlaceAsync().Forget();

    /// <summary>Closes this list when one of its places is open: players who come back from there don't need it any more.</summary>
    private async Task CloseBelowPlaceAsync()
    {
        await Wait.Frames(1);
        var above = popups.GetCurrentPopup()?.PopupCreationSettings?.Name;
        if (ViewModel.Locations.Exists(x => x.Popup.Split('?')[0] == above))
            popups.CloseThisPopup(this);
    }
}

/// <summary>Explains the brushes that improve one postcard.</summary>
public sealed class MaestroBrushTokenInfoView : ItemInfoView<MaestroBrushTokenInfoViewModel>
{
    public static void Show(PackageItemData item, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<MaestroBrushTokenInfoView>(item).Forget();

    public static void Show(string itemName, int quantity, IPopupFactory popupFactory) =>
        popupFactory.ShowPopupOnTopAsync<MaestroBrushTokenInfoView>(itemName, quantity).Forget();

    [Wired]
    public void GoToFindItem() => ViewModel.GoToFindItem();
}

/// <summary>Explains what things are good for, and leads there. All of it is in its template.</summary>
public sealed class UsableItemDetailsView : UICanvasComponentView<EmptyViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}
