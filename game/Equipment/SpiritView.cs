using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the spirit, its place, the callback for changes, and the one for swaps; without the third the spirit is only looked at.</remarks>
public class SpiritView : UICanvasComponentView<SpiritViewModel>
{
    private IPopupFactory popupFactory = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Inject]
    public void Constructor(IPopupFactory popups) => popupFactory = popups;

    [Wired]
    public void Unequip()
    {
        ViewModel.Unequip = true;
        popupFactory.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Swapped += () => popupFactory.CloseThisPopupAsync(this).Forget();
        if (GetUserObjectOrDefault<SpiritInstanceDetails>(userObjects, 0) is { } spirit)
            ViewModel.InitializeFromPlayerData(spirit, userObjects!.ElementAtOrDefault(1) as int? ?? 0,
                userObjects!.ElementAtOrDefault(2) as Action<SpiritInstanceDetails, int, bool>,
                userObjects!.ElementAtOrDefault(3) as Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>);
    }

    protected override void OnViewExit() => ViewModel.Commit();
}

/// <summary>Any spirit, only to look at.</summary>
public sealed class SpiritViewOnly : SpiritView
{
    public static void Show(IPopupFactory popupFactory, SpiritInstanceDetails spirit) =>
        popupFactory.ShowPopupOnTopAsync<SpiritViewOnly>(spirit, 0, null).Forget();
}
