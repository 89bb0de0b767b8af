using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leads one step back from the screen that it lies in, as Escape does.</summary>
public sealed class BackButtonHandler : Component, IWayBack
{
    [Inject] private IMessenger messenger = null!;

    [Wired]
    public void GoBack()
    {
        if (Transform.TryGetInSelfOrAncestor<IVisualCanvasBackButtonOverride>(out var own))
            own.GoBack();
        else
            messenger.Send(new GoBackMessage());
    }

    protected override void OnCreated() => GetComponent<Button>()?.OnClick.AddListener(GoBack);
}
