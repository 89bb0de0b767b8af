using Nightlore.Engine;

namespace Brindle;

/// <summary>The part of a cell that shows a placeholder until the row's data is loaded. Any of the groups may be missing.</summary>
public sealed class ListElementSkeletonLoading : Component
{
    /// <summary>The whole cell.</summary>
    [Authored] private CanvasGroup? rootCanvasGroup;

    /// <summary>The parts that show the cell's item.</summary>
    [Authored] private CanvasGroup? contentCanvasGroup;

    /// <summary>The shapes that pulse until the item is loaded.</summary>
    [Authored] private CanvasGroup? loadingCanvasGroup;

    public CanvasGroup? RootCanvasGroup { get => rootCanvasGroup; set => rootCanvasGroup = value; }
    public CanvasGroup? ContentCanvasGroup { get => contentCanvasGroup; set => contentCanvasGroup = value; }
    public CanvasGroup? LoadingCanvasGroup { get => loadingCanvasGroup; set => loadingCanvasGroup = value; }

    public float RootAlpha { get => Get(rootCanvasGroup); set => Set(rootCanvasGroup, value); }
    public float ContentAlpha { get => Get(contentCanvasGroup); set => Set(contentCanvasGroup, value); }
    public float LoadingAlpha { get => Get(loadingCanvasGroup); set => Set(loadingCanvasGroup, value); }

    public void SetAllAlpha(float alpha) => SetAlpha(alpha, alpha, alpha);

    public void SetAlpha(float root, float content, float loading) => (RootAlpha, ContentAlpha, LoadingAlpha) = (root, content, loading);

    public void SetContentInteractionAndBlocking(bool enabled) => Switch(contentCanvasGroup, enabled);

    public void SetLoadingInteractionAndBlocking(bool enabled) => Switch(loadingCanvasGroup, enabled);

    private static float Get(CanvasGroup? group) => group == null ? 0 : group.Alpha;

    private static void Set(CanvasGroup? group, float alpha)
    {
        if (group != null)
            group.Alpha = alpha;
    }

    private static void Switch(CanvasGroup? group, bool enabled)
    {
        if (group != null)
            (group.Interactable, group.BlocksRaycasts) = (enabled, enabled);
    }
}
