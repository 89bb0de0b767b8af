/*
 * Connects an arena screen to its view model, with a generic base so that other ArenaViewModel
 * types can share the wired actions. Opening initializes the model and fetches opponents, and
 * entering plays a voice.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public abstract class ArenaView<T> : UICanvasComponentView<T> where T : ArenaViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // Takes the tries already known locally before the request starts, so they can be shown
        // while it runs.
        ViewModel.Initialize();
        DoRefresh();
    }

    protected override void OnViewEnter(object?[]? userObjects) => ViewModel.PlayEntryVoice();

    /// <summary>
    /// Coming back fetches again only if a fight or a handout has marked the data as outdated.
    /// </summary>
    protected override void OnViewReturn() => ViewModel.RefreshIfDirty();

    [Wired]
    public void DoRefresh() => ViewModel.Refresh(ResponseHandling.BlockInput | ResponseHandling.ShowError);

    /// <summary>The night's prizes have just been sent: now the next ones count.</summary>
    [Wired]
    public void DoTakeHandout() => ViewModel.RefreshAfterHandout();

    [Wired]
    public void DoShowReplays() => ViewModel.ShowReplays();

    [Wired]
    public void DoShowAddChallenges() => ViewModel.ShowAddChallengesAsync().Forget();

    [Wired]
    public void DoShowExchangeShop() => ViewModel.ShowExchangeShop();

    [Wired]
    public void DoShowRankings() => ViewModel.ShowRankings();
}

public sealed class ArenaView : ArenaView<ArenaViewModel>
{
    [Inject] private GrandArena grandArena = null!;

    [Wired]
    public async Task DoShowGrandArena() => await grandArena.EnterAsync();
}
