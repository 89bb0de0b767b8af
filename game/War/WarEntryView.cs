using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class WarEntryView : UICanvasComponentView<WarEntryViewModel>
{
    private const float SecondsBetweenLooks = 5;
    private const float SecondsOfFade = 0.5f;

    /// <summary>Shown on the way to the war abroad while its groups are asked for.</summary>
    [Authored] private CanvasGroup clusterWarLoadingGroup = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Looks again when a countdown ends while this screen is open.</summary>
    [Wired]
    public void OpenDoors() => ViewModel.FetchClusterAsync().Forget();

    protected override void OnViewEnter(object?[]? userObjects)
    {
        FollowAsync().Forget();
        ViewModel.FollowDrawsAsync(ViewModel.FetchAgainAsync, DestroyToken).Forget();
    }

    private async Task FollowAsync()
    {
        var appears = Tween.Alpha(clusterWarLoadingGroup, 1, SecondsOfFade).After(SecondsOfFade);
        await ViewModel.FetchClusterAsync();
        appears.Cancel();
        if (IsDestroyed)
            return;
        _ = Tween.Alpha(clusterWarLoadingGroup, 0, SecondsOfFade).After(SecondsOfFade);
        while (ViewModel.AwaitsGroups)
        {
            await Wait.Seconds(SecondsBetweenLooks, DestroyToken);
            await ViewModel.FetchClusterAsync();
        }
    }
}
