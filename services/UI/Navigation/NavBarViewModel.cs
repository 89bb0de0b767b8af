/*
 * Carries out the bar's commands and tells whether the campus can be entered. Destinations are
 * opened directly through the popup factory, while going back is left to the current popup or sent
 * as a message, which PopupNavigation receives.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The campus is available some time after the start; its service announces it.</summary>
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
    /// The last registered service decides, and without one the value is false. Later changes
    /// arrive through Receive.
    /// </summary>
    [ObservableProperty] private bool canGoToCampus = campus.LastOrDefault()?.IsInitialized ?? false;

    public IPopupFactory PopupFactory => popupFactory;

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.RegisterAll(this);
    }

    public void Receive(CampusServiceMessage message) => CanGoToCampus = message.IsInitialized;

    public void OpenHomeView() => Open("Home");

    public void OpenCharacterView() => Open("Characters");

    public void OpenCampusView() => Open("Campus");

    public void GoBack()
    {
        // A popup with its own way back handles the press alone; the message isn't sent then.
        if (popupFactory.GetCurrentPopup() is IVisualCanvasBackButtonOverride own)
            own.GoBack();
        else
            messenger.Send(new GoBackMessage());
    }

    private void Open(string route)
    {
        // An unknown route or a screen that can't open now makes the press do nothing. The setting
        // is non-null once the lookup succeeds.
        if (popupFactory.TryGetPopupSettingByRoute(route, out var screen) && popupFactory.CanPopupWithAddress(screen!.Address))
            popupFactory.ShowPopupFromSettingsAsync<IVisualCanvasView>(screen).Forget();
    }
}
