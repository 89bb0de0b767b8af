using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Counts from the old score to the new one, and stops at each tier on the way.</summary>
public sealed class ClusterArenaProgressView : ObservableComponent
{
    private const float CountSeconds = 2;
    private const float TierSeconds = 0.5f;

    [Authored] private CanvasGroup oldTier = null!;
    [Authored] private CanvasGroup newTier = null!;

    public ClusterArenaProgressViewModel? ViewModel { get; private set => SetProperty(ref field, value); }
    public float DisplayProgress { get; private set => SetProperty(ref field, value); }

    public int DisplayScore
    {
        get;
        private set
        {
            if (SetProperty(ref field, value))
            {
                OnPropertyChanged(nameof(NextRequiredScore));
                OnPropertyChanged(nameof(HasNextTier));
            }
        }
    }

    public int NextRequiredScore => Tables.ClusterArenaTierScore(Math.Min(Tables.ClusterArenaTier(DisplayScore) + 1, Tables.HighestClusterTier));

    /// <summary>Above the highest tier there is nothing to reach.</summary>
    public bool HasNextTier => DisplayScore < NextRequiredScore;

    /// <summary>Nothing is shown for fights that move no such score.</summary>
    public void Show(ClusterArenaProgressViewModel? progress)
    {
        SceneObject.SetActive(progress is not null);
        if (progress is null)
            return;
        Initialize(progress);
        DoAnimationAsync().Forget();
    }

    public void Initialize(ClusterArenaProgressViewModel progress) => ViewModel = progress;

    public async Task DoAnimationAsync()
    {
        var progress = ViewModel!;
        var tier = progress.OldTier;
        for (var t = 0f; t < CountSeconds;)
        {
            t += Host.Time.Delta;
            DisplayScore = (int)(progress.OldScore + Math.Clamp(t / CountSeconds, 0, 1) * progress.ScoreGain);
            DisplayProgress = Tables.ProgressToNextClusterTier(DisplayScore);
            if (Tables.ClusterArenaTier(DisplayScore) is var reached && reached != tier)
            {
                // A falling score enters the lower tier at its top, not at its floor.
                if (reached > tier)
                    (DisplayProgress, DisplayScore) = (0, Tables.ClusterArenaTierScore(reached));
                tier = reached;
                _ = Tween.Alpha(oldTier, 0, TierSeconds);
                _ = Tween.Alpha(newTier, 1, TierSeconds);
                await Wait.Seconds(TierSeconds, DestroyToken);
            }
            await Wait.NextFrame(DestroyToken);
        }
        DisplayScore = progress.NewScore;
    }
}
