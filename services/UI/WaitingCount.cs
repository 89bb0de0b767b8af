using Brindle;

namespace Nightlore;

/// <summary>How many of something wait for the player, for a badge.</summary>
public abstract class WaitingCount : ObservableComponent
{
    /// <summary>More have no room in a badge, and are too many anyway.</summary>
    private const int Most = 99;

    private int count;

    public int Count { get => count; private set => SetProperty(ref count, value); }

    protected abstract int Now { get; }

    protected abstract void Follow(Action changed);

    protected abstract void Leave(Action changed);

    protected override void OnEnabled()
    {
        Follow(Show);
        Show();
    }

    protected override void OnDisabled() => Leave(Show);

    private void Show() => Count = Math.Min(Most, Now);
}
