using System.Numerics;

namespace Nightlore.Engine;

/// <summary>The open list of a dropdown. It covers the canvas, so that a press beside it closes it.</summary>
public sealed class DropdownList : Component, IInitializePotentialDrag, IDrag, IScroll, ICancel, IReveals
{
    private const float Gap = 8;

    /// <summary>The visible part of the list, which shows as many items as fit.</summary>
    [Authored] private RectTransform window = null!;

    /// <summary>Contains all items, and is scrolled inside the window.</summary>
    [Authored] private RectTransform content = null!;

    /// <summary>Copied for each option.</summary>
    [Authored] private Button item = null!;
    [Authored] private Button outside = null!;

    /// <summary>Such that a long list ends in the middle of an item, which shows players that there are more.</summary>
    [Authored] private float maxHeight = 672;

    RectTransform IReveals.View => window;

    private float Hidden => Math.Max(0, content.Height - window.Height);

    public void OnInitializePotentialDrag(PointerEvent e) { }

    public void OnDrag(PointerEvent e) => ScrollBy(e.Delta.Y);

    public void OnScroll(PointerEvent e) => ScrollBy(-e.ScrollDelta.Y * item.SceneObject.Rect.Height);

    /// <summary>Escape closes the list, and nothing else.</summary>
    public bool OnCancel()
    {
        outside.OnSubmit();
        return true;
    }

    public bool CanBring(RectTransform item) => HeightOutside(item) != 0;

    public void Reveal(RectTransform item) => ScrollBy(HeightOutside(item));

    internal void Show(Dropdown dropdown, Action<int> choose, Action close)
    {
        outside.OnClick.AddListener(close);
        RectTransform? chosen = null;
        for (var i = 0; i < dropdown.Options.Count; i++)
        {
            var option = i;
            var copy = ObjectCopier.Copy(item.SceneObject, content);
            copy.Name = dropdown.Options[i];
            copy.SetActive(true);
            copy.GetComponentInChildren<Label>()!.Text = dropdown.Options[i];
            copy.GetComponentInChildren<Label>()!.Style = i == dropdown.Value ? "tab-chosen" : "row";
            copy.GetComponent<Button>()!.OnClick.AddListener(() => choose(option));
            if (i == dropdown.Value)
                chosen = copy.Rect;
        }
        Place(dropdown.SceneObject.Rect);
        ScrollBy(-chosen!.LocalPosition.Y - window.Height / 2);
        // When it was opened by keyboard, the selection starts at the current choice.
        if (Host.Part<EventSystem>() is { ShowsFocus: true } events)
            events.WalkTo(chosen.SceneObject);
    }

    /// <summary>Returns how far the list must scroll until an item is completely visible.</summary>
    private float HeightOutside(RectTransform item)
    {
        var (top, bottom) = (window.InverseTransformPoint(item.TransformPoint(new(item.Rect.Max, 0))).Y,
            window.InverseTransformPoint(item.TransformPoint(new(item.Rect.Min, 0))).Y);
        return Math.Max(window.Rect.YMin - bottom, 0) + Math.Min(window.Rect.YMax - top, 0);
    }

    private void Place(RectTransform field)
    {
        var around = SceneObject.Rect;
        var lowest = around.InverseTransformPoint(field.TransformPoint(new(field.Rect.Min, 0)));
        var highest = around.InverseTransformPoint(field.TransformPoint(new(field.Rect.Max, 0)));
        window.SizeDelta = new(highest.X - lowest.X, maxHeight);
        Host.Part<CanvasScheduler>().RebuildNow(around);

        var below = lowest.Y - around.Rect.YMin - 2 * Gap;
        var above = around.Rect.YMax - highest.Y - 2 * Gap;
        var height = Math.Min(content.Height, maxHeight);
        var opensUp = below < height && above > below;
        height = Math.Min(height, Math.Max(above, below));
        window.SizeDelta = new(window.SizeDelta.X, height);
        window.LocalPosition = new(lowest.X, opensUp ? highest.Y + Gap + height : lowest.Y - Gap, 0);
    }

    private void ScrollBy(float distance) =>
        content.AnchoredPosition = new Vector2(content.AnchoredPosition.X, Math.Clamp(content.AnchoredPosition.Y + distance, 0, Hidden));
}
