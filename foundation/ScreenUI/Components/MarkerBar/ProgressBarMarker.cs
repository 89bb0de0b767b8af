using Nightlore.Engine;

namespace Brindle;

public enum ProgressBarMarkerState
{
    InProgress = 0,
    Claimable = 1,
    Claimed = 2,
    Disabled = 3,
}

/// <summary>A marker for a reward on a progress bar.</summary>
public sealed class ProgressBarMarker : Component
{
    [Authored] private Color HighlightColor = Color.White;
    [Authored] private Color ClaimedColor = Color.White;
    [Authored] private Color InProgressColor = Color.White;
    private ProgressBarMarkerState? progressBarMarkerState;

    public int Index { get; set; }
    public ProgressBarWithMarkers? ProgressBar { get; set; }

    /// <summary>The visible part. Its centre is the marker's position on the track.</summary>
    [field: Authored] public RectTransform Content { get; private set; } = null!;
    [field: Authored] public Graphic? Graphic { get; private set; }
    [field: Authored] public Label? Text { get; private set; }
    [field: Authored] public NotificationDot? NotificationDot { get; private set; }

    /// <summary>The progress at which the marker is reached.</summary>
    public int Value { get; set; }

    /// <summary>Data of the screen, which the bar doesn't use.</summary>
    public object? UserData { get; set; }

    [field: Authored] public WiredEvent OnMarkerInProgress { get; private set; } = new();
    [field: Authored] public WiredEvent OnMarkerClaimable { get; private set; } = new();
    [field: Authored] public WiredEvent OnMarkerClaimed { get; private set; } = new();
    [field: Authored] public WiredEvent OnMarkerDisabled { get; private set; } = new();

    /// <summary>Every assignment updates the colour and raises the state's event, even if the state stays the same.</summary>
    public ProgressBarMarkerState ProgressBarMarkerState
    {
        get => progressBarMarkerState ?? ProgressBarMarkerState.InProgress;
        set
        {
            progressBarMarkerState = value;
            var (color, told) = value switch
            {
                ProgressBarMarkerState.Claimable => (HighlightColor, OnMarkerClaimable),
                ProgressBarMarkerState.Claimed => (ClaimedColor, OnMarkerClaimed),
                ProgressBarMarkerState.Disabled => (Color.Clear, OnMarkerDisabled),
                _ => (InProgressColor, OnMarkerInProgress),
            };
            if (Graphic != null)
                Graphic.Color = color;
            told.Invoke();
        }
    }

    [Wired]
    public void OnClicked()
    {
        if (ProgressBar != null)
            ProgressBar.MarkClicked(Index);
    }

    /// <summary>Shows the marker's number, and a colour for the time before the marker has a state.</summary>
    internal void ShowValue(int progress)
    {
        if (Graphic != null)
            Graphic.Color = Value <= progress ? HighlightColor : Color.Black;
        if (Text != null)
            Text.Text = Value.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }
}

/// <summary>Marks the point of a cell whose position a list measures.</summary>
public sealed class ProgressBarTick : Component
{
    [field: Authored] public RectTransform Tick { get; private set; } = null!;
}

/// <summary>A tick and its animator.</summary>
public sealed class ProgressBarAnimatedCheck : Component
{
    [Authored] private Animator? m_Animator;

    [field: Authored] public Graphic Check { get; private set; } = null!;
    public Animator? Animator => m_Animator;
}
