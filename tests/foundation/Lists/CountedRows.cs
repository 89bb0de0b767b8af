using Brindle;
using Nightlore.Engine;

namespace Nightlore.Tests.Lists;

/// <summary>Feeds a layout with plain cells and records its calls. Some rows can be made to fail.</summary>
public sealed class CountedRows : Component, IContentProvider
{
    [Authored] private RectTransform m_ContentLayoutTransform = null!;
    [Authored] private int count;
    [Authored] private bool buttons;

    public readonly List<string> Calls = [];
    public readonly HashSet<int> BadRows = [];

    /// <summary>Rows without a button when the others have one.</summary>
    public readonly HashSet<int> PlainRows = [];
    public Func<int, float>? HeightOf;
    public int Axis = 1;

    public IContentLayout Layout => m_ContentLayoutTransform.GetComponent<IContentLayout>()!;

    public void Set(int rows)
    {
        count = rows;
        Layout.MarkForRebuild();
    }

    public int OnCount(IContentLayout layout) => count;

    public RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        if (BadRows.Contains(rowAt))
            throw new InvalidOperationException("Nobody can draw this.");
        Calls.Add($"+{rowAt}");
        var cell = new SceneObject($"Row {rowAt}", m_ContentLayoutTransform).Rect;
        cell.SetSizeWithCurrentAnchors(Axis, HeightOf?.Invoke(rowAt) ?? 100);
        if (buttons && !PlainRows.Contains(rowAt))
        {
            cell.SceneObject.AddComponent<Image>();
            cell.SceneObject.AddComponent<Button>();
        }
        return cell;
    }

    public void OnUpdate(IContentLayout layout, RectTransform element, int rowAt) => Calls.Add($"={rowAt}");

    public bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt) => false;

    public void OnDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        Calls.Add($"-{rowAt}");
        content.SceneObject.DestroyNow();
    }

    public string TakeCalls()
    {
        var calls = string.Join(" ", Calls);
        Calls.Clear();
        return calls;
    }

    protected override void OnCreated() => Layout.ContentProvider = this;
}
