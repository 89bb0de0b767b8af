namespace Nightlore.Engine;

/// <summary>While this component is active and not covered, the game also draws on both sides of the screen, as far as the window is wider.</summary>
public sealed class TakesWindow : Component
{
    /// <summary>The group that fades all of its content in and out.</summary>
    [Authored] private CanvasGroup? content;

    /// <summary>Whether it is a box that only dims the window around it, and draws nothing else beside the screen.</summary>
    [Authored] private bool onlyDims;

    /// <summary>Whether another screen is above it that uses only the usual width.</summary>
    public bool IsCovered
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Refresh(IsRunning);
        }
    }

    public bool OnlyDims { get => onlyDims; set => onlyDims = value; }
    internal bool CoversAll => !onlyDims && (content == null || content.Alpha >= 1);

    protected override void OnEnabled() => Refresh(isThere: true);

    protected override void OnDisabled() => Refresh(isThere: false);

    private void Refresh(bool isThere)
    {
        var screen = Host.Part<GameScreen>();
        screen.Remove(this);
        if (isThere && !IsCovered)
            screen.Add(this);
    }
}
