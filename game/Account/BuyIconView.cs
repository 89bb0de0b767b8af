using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Offers one picture.</summary>
/// <remarks>User objects: the picture, and a callback that gets whether it was bought.</remarks>
public sealed class BuyIconView : UICanvasComponentView<BuyIconViewModel>
{
    [Inject] private IPopupFactory popups = null!;
    private Action<bool>? onEnd;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popups, IconMonster icon, Action<bool> onEnd) => popups.ShowPopupOnTopAsync<BuyIconView>(icon, onEnd).Forget();

    [Wired]
    public async Task DoBuy()
    {
        if (!await ViewModel.BuyAsync())
            return;
        onEnd?.Invoke(true);
        await popups.CloseThisPopupAsync(this);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Icon = GetUserObjectOrDefault<IconMonster>(userObjects, 0);
        onEnd = GetUserObjectOrDefault<Action<bool>>(userObjects, 1);
    }
}
