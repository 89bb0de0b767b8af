using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Lets whoever has played before return from inside a comic: by a code, or to one of several servers. The comic waits meanwhile. It lies beside
/// the comic's director.
/// </summary>
public sealed class RestoreAccountFromSequence : Component
{
    [Authored] private SceneObject serverSelectButton = null!;

    /// <summary>Holds the buttons. Whoever presses one doesn't turn the page.</summary>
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

    protected override void OnUpdate() => buttons.SortingOrder = buttons.Root.SortingOrder + 1;

    /// <summary>Whoever returns or moves begins the game anew; then the comic doesn't go on.</summary>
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
