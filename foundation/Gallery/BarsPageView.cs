/*
 * Keeps a running total of points and derives from it what the bars show. Add announces the
 * computed properties and moves the reward bar, while Count takes in a running number and
 * publishes it rounded as Shown. A marker gets its state from ShowMarker, which looks at the set
 * of claimed indexes and then compares the marker's value with the total; Claim adds to that set.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows a day's points in bars: they fill a level, run through the pages of a season, and reach one reward after another.</summary>
public sealed class BarsPageView : ObservableComponent
{
    private const int Level = 40;

    [Authored] private ProgressBarWithMarkers rewards = null!;
    [Authored] private Label told = null!;
    private readonly HashSet<int> claimed = [];
    private int points;
    private long shown;

    /// <summary>
    /// The remainder starts the bar afresh at each level: 50 points give 10 / 40 = 0.25, and 80
    /// points give 0.
    /// </summary>
    public float LevelPart => points % Level / (float)Level;
    public List<float> Pages { get; } = [0, 50, 100, 200];
    public float Season => points;
    public long Yesterday => 60;
    public long Points => points;

    public long Shown { get => shown; private set => SetProperty(ref shown, value); }

    [Wired]
    public void Add(int more)
    {
        points += more;
        // These properties are computed from points and have no setters, so their changes must be
        // announced by hand.
        OnPropertyChanged(nameof(LevelPart));
        OnPropertyChanged(nameof(Season));
        OnPropertyChanged(nameof(Points));
        rewards.SetProgress(points);
    }

    /// <summary>Receives the values that the number beside the season's bar counts through.</summary>
    [Wired]
    public void Count(float value) => Shown = (long)MathF.Round(value);

    [Wired]
    public void Claim(int index)
    {
        var marker = rewards.Markers[index];
        if (marker.ProgressBarMarkerState != ProgressBarMarkerState.Claimable)
        {
            told.Text = $"{marker.Value - points} points to go.";
            return;
        }
        // The index must be in the set before ShowMarker runs, or the marker would come out
        // claimable again.
        claimed.Add(index);
        told.Text = $"You got the reward for {marker.Value} points.";
        ShowMarker(marker);
    }

    [Wired]
    public void ShowMarker(ProgressBarMarker marker)
    {
        // Claimed is tested first, because a claimed marker's value is normally within reach as
        // well and would otherwise count as claimable.
        marker.ProgressBarMarkerState = claimed.Contains(marker.Index) ? ProgressBarMarkerState.Claimed
            : marker.Value <= points ? ProgressBarMarkerState.Claimable
            : ProgressBarMarkerState.InProgress;
        marker.NotificationDot?.SetOverride(marker.ProgressBarMarkerState == ProgressBarMarkerState.Claimable);
    }

    protected override void OnStarted()
    {
        foreach (var value in new[] { 20, 50, 100, 200 })
            rewards.AddMarker().Value = value;
        rewards.SetMarkerAnchorsAlongTrack();
        rewards.Refresh();
    }
}
