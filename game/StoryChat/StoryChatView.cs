using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User object: name of the chat to open at once.</remarks>
public sealed class StoryChatView : StoryChatScreenView<StoryChatViewModel>, IVisualCanvasBackButtonOverride
{
    private IPopupFactory popups = null!;

    [Inject]
    public void Construct(IPopupFactory popupFactory) => popups = popupFactory;

    /// <summary>Leads back to the list, and from there closes the screen.</summary>
    [Wired]
    public void GoBack()
    {
        HideChoices();
        if (ViewModel.TryCloseChat())
            Host.Part<EventSystem>().Focus.LookForPlace();
        else
            popups.CloseThisPopupAsync(this).Forget();
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.Initialize(userObjects?.ElementAtOrDefault(0) as string);
        Host.Part<EventSystem>().KeyPressed += Rest;
    }

    protected override void OnDestroyed()
    {
        Host.Part<EventSystem>().KeyPressed -= Rest;
        base.OnDestroyed();
    }

    /// <summary>Ignores Enter and Space while somebody writes: they wait for the next message.</summary>
    private void Rest(KeyInput key)
    {
        if (!ViewModel.IsSomebodyWriting || HasOpenAnswers || key is not { IsRepeat: false, Key: Key.Enter or Key.Space }
            || !ReferenceEquals(popups.GetCurrentPopup(), this))
        {
            return;
        }
        NoteKey();
        Host.Part<EventSystem>().IsKeyUsed = true;
    }
}
