using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Buttons in the opening comic that bring back an earlier account, by its code or on another server. The comic pauses meanwhile. The component is
/// beside the comic's director.
/// </summary>
public sealed class RestoreAccountFromSequence : Component
{
    [Authored] private SceneObject serverSelectButton = null!;

    /// <summary>Holds the buttons above the comic, so that pressing one doesn't turn the page.</summary>
    [Authored] private Canvas buttons = null!;
    private IPopupFactory popupFactory = null!;
    private AccountVariables variables = null!;

    [Inject]
    public void Constructor(IPopupFactory popupFactory, AccountVariables variables)
    {
        (this.popupFactory, this.variables) = (popupFactory, variables);
        serverSelectButton.SetActive(false);
        InitializeAsync().Forget();
    }

    public async Task InitializeAsync()
    {
        var accounts = await variables.GetSubAccountsAsync();
        if (!IsDestroyed)
            serverSelectButton.SetActive(accounts?.Count > 1);
    }

    [Wired]
    public void RestoreAccount() => ShowAsync<RestoreView>().Forget();

    [Wired]
    public void ServerSelection() => ShowAsync<ServerSelectionView>().Forget();

    protected override void OnLateUpdate() => buttons.SortingOrder = buttons.Root.SortingOrder + 1;

    /// <summary>Restoring an account or changing the server restarts the game; then the comic doesn't go on.</summary>
    private async Task ShowAsync<T>()
        where T : class, IVisualComponentCanvasView
    {
        var director = GetComponent<ControlSequenceDirector>()!;
        var wasStill = director.IsTimelinePaused;
        director.PauseTimeline(userPausedAutoPlay: false);
        try
        {
            if (await popupFactory.ShowPopupOnTopAsync<T>() is { } view)
                await view.WaitForExitAsync();
        }
        finally
        {
            if (!IsDestroyed && !wasStill)
                director.ResumeTimeline(userChangedAutoPlay: false);
        }
    }
}
