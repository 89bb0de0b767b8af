using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: the chest's name.</remarks>
public abstract class ChestDetailsViewBase : UICanvasComponentView<ChestDetailsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0, "")!);
}

/// <summary>Opens chests.</summary>
public sealed class ChestDetailsView : ChestDetailsViewBase
{
    public static void Show(string chestName, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ChestDetailsView>(chestName).Forget();

    [Wired]
    public void More() => ViewModel.Choose(ViewModel.Quantity + 1);

    [Wired]
    public void Less() => ViewModel.Choose(ViewModel.Quantity - 1);

    [Wired]
    public void Choose(float count) => ViewModel.Choose((int)count);

    [Wired]
    public void OpenChest() => ViewModel.OpenChestAsync().Forget();
}

/// <summary>Shows what a chest may contain, without opening it.</summary>
public sealed class ChestDetailsViewOnlyView : ChestDetailsViewBase
{
    public static void Show(string chestName, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<ChestDetailsViewOnlyView>(chestName).Forget();
}
