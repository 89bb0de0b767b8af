using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// For a screen or box that shows one item of a list: in a wide window it stands to the right of the screen that opened it, and both can be used.
/// </summary>
public sealed class BesideList : Component
{
    /// <summary>Dims the screen below a box. Off while the box stands beside the list.</summary>
    [Authored] private SceneObject? scrim;

    public bool IsBox => scrim is not null;

    /// <summary>Two screens are wider than one; boxes take the window anyway.</summary>
    private TakesWindow? taker;

    /// <summary>The screen to the left, while there is room for both.</summary>
    public IVisualCanvasBase? List
    {
        get;
        set
        {
            if (ReferenceEquals(field, value))
                return;
            field = value;
            scrim?.SetActive(!IsBeside);
            if (IsBeside && GetComponent<TakesWindow>() is null)
                (taker = SceneObject.AddComponent<TakesWindow>()).OnlyDims = true;
            else if (!IsBeside && taker.Live() is { } added)
                added.DestroyNow();
            ListChanged?.Invoke();
        }
    }

    public bool IsBeside => List is not null;

    public event Action? ListChanged;
}
