using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A pinned view that closes by itself. Unless it prevents Back, Back is for the view below.</summary>
public interface IPassingNote;

/// <summary>Escape and the mouse's back button lead one step back, unless the view on top decides otherwise.</summary>
public sealed class GlobalBackNavigationDispatcher : IDisposable
{
    private readonly EventSystem eventSystem;
    private readonly IInputService inputService;
    private readonly PopupFactory popupFactory;
    private readonly IMessenger messenger;
    private readonly ILogger logger;

    public GlobalBackNavigationDispatcher(EventSystem eventSystem, IInputService inputService, PopupFactory popupFactory, IMessenger messenger, ILogger logger)
    {
        (this.eventSystem, this.inputService, this.popupFactory, this.messenger, this.logger) = (eventSystem, inputService, popupFactory, messenger, logger);
        eventSystem.Back += GoBack;
    }

    public void Dispose() => eventSystem.Back -= GoBack;

    /// <summary>A press during a block is lost, not remembered.</summary>
    private void GoBack()
    {
        if (inputService.Blocks.Count > 0)
            return;
        logger.Log("Global Back Navigation Pressed by User Input!", nameof(GlobalBackNavigationDispatcher));
        // Of several pinned popups the last one covers the others.
        var pinned = popupFactory.AllPinnedPopups
            .LastOrDefault(static x => x.Popup.Live() is { } note && (note is not IPassingNote || note.PreventGlobalBackInput()))?.Popup;
        switch (pinned ?? popupFactory.FindTopPopup<IVisualBase>(static x => x is not IPassingNote).Live())
        {
            case IPassingNote and IVisualCanvasBackButtonOverride holder: holder.GoBack(); break;
            case { } top when top.PreventGlobalBackInput(): break;
            case IVisualCanvasBackButtonOverride own: own.GoBack(); break;
            // Pinned popups aren't part of the history.
            case { } note when note == pinned: popupFactory.CloseThisPopup(note); break;
            default: messenger.Send(new GoBackMessage()); break;
        }
    }
}
