/*
 * Tells the navigation bar whether the campus can be entered, and handles its back button. The
 * state starts from the injected campus service and then follows CampusServiceMessage, which
 * arrives once the constructor has finished and the recipient is registered.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;

namespace Nightlore;

/// <summary>The campus opens some time after the start: its service tells.</summary>
public interface ICampusAccess
{
    bool IsInitialized { get; }
}

public sealed class CampusServiceMessage(bool isInitialized)
{
    public bool IsInitialized { get; } = isInitialized;
}

public sealed partial class NavBarViewModel(IPopupFactory popupFactory, IMessenger messenger, IEnumerable<ICampusAccess> campus)
    : VisualViewModelBase, IRecipient<CampusServiceMessage>
{
    /// <summary>
    /// Where several services are given, the last one counts; without one the campus stays closed
    /// until a message opens it.
    /// </summary>
    [ObservableProperty] private bool canGoToCampus = campus.LastOrDefault()?.IsInitialized ?? false;

    public IPopupFactory PopupFactory => popupFactory;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    public void Receive(CampusServiceMessage message) => CanGoToCampus = message.IsInitialized;

    public void GoBack()
    {
        // A popup with its own way back handles the press itself; otherwise a message asks for the
        // general step back.
        if (popupFactory.GetCurrentPopup() is IVisualCanvasBackButtonOverride own)
            own.GoBack();
        else
            messenger.Send(new GoBackMessage());
    }
}
