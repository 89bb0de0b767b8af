namespace Nightlore.Engine;

/// <summary>While it is there and nothing covers it, the screen shows what lies on both sides of it, as far as the window is wider.</summary>
public sealed class TakesWindow : Component
{
    /// <summary>What fades in and out with all that it shows.</summary>
    [Authored] private CanvasGroup? content;

    /// <summary>A box that dims all around it, and shows nothing beside the screen itself.</summary>
    [Authored] private bool onlyDims;

    /// <summary>Another screen stands above it, and is no wider than usual.</summary>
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
