using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Goes one step back from the screen around it, as Escape does. On a list with another screen beside it, both close.</summary>
public sealed class BackButtonHandler : Component, IWayBack
{
    [Inject] private IMessenger messenger = null!;
    [Inject] private PopupFactory popups = null!;

    [Wired]
    public void GoBack() => GoBackAsync().Forget();

    private async Task GoBackAsync()
    {
        if (Transform.TryGetInSelfOrAncestor<IVisualCanvasBase>(out var screen) && popups.GetCurrentPopup() != screen
            && popups.GetStackDepthForPopup(screen) >= 0)
        {
            await popups.CloseEveryPopupUntil(x => x.Popup == screen);
        }
        if (Transform.TryGetInSelfOrAncestor<IVisualCanvasBackButtonOverride>(out var own))
            own.GoBack();
        else
            messenger.Send(new GoBackMessage());
    }

    protected override void OnCreated() => GetComponent<Button>()?.OnClick.AddListener(GoBack);
}
