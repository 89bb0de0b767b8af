/*
 * Shows a popup with one line of text that can't be closed until a delay has passed. OnCreated
 * locks the close button, OnViewInitialize gives the line's key to the view model, and OnViewEnter
 * starts the wait that unlocks the button.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a character's line before the guests appear. It stays open long enough to be read.</summary>
/// <remarks>User object: the key of the line.</remarks>
public sealed class PreSummonResultsView : UICanvasComponentView<PreSummonResultsViewModel>
{
    private const string DefaultLine = "Monsters/CharDovAcademyGachaIntro";

    [Authored] private float DelayBeforeClose = 1;
    [Authored] private CloseButtonHandler? CloseButtonHandler;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static Task ShowAndWaitForExitAsync(IPopupFactory popupFactory, string key) =>
        SummonPreview.ShowAsync<PreSummonResultsView>(popupFactory, null, key);

    protected override void OnCreated()
    {
        base.OnCreated();
        SetClosable(false);
    }

    /// <summary>
    /// A missing or an empty key falls back to DefaultLine.
    /// </summary>
    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserStringOrDefault(userObjects, 0) is { Length: > 0 } key ? key : DefaultLine);

    protected override void OnViewEnter(object?[]? userObjects) => OpenLater().Forget();

    private async Task OpenLater()
    {
        // The token ends the wait with the view, so that a destroyed view's button isn't touched.
        await Wait.Seconds(DelayBeforeClose, DestroyToken);
        SetClosable(true);
    }

    private void SetClosable(bool canClose)
    {
        // Without an authored handler there is nothing to lock, and the delay has no effect here.
        if (CloseButtonHandler is { } handler)
            handler.Enabled = canClose;
    }
}
