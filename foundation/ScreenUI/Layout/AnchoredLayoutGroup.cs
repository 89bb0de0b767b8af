using Nightlore.Engine;

namespace Brindle;

public enum LayoutAxis
{
    Horizontal = 0,
    Vertical = 1,
}

/// <summary>
/// A row or column that places its children by their anchors, so that they stretch with it.
/// A column grows from its lower edge: the first child is the lowest.
/// </summary>
public sealed class AnchoredLayoutGroup : LayoutGroupViewBase
{
    [Authored] private LayoutAxis m_Layout;
    [Authored] private FloatRel m_Spacing;
    [Authored] private bool m_ChildForceExpandWidth = true;
    [Authored] private bool m_ChildForceExpandHeight = true;
    [Authored] private bool m_ChildControlWidth = true;
    [Authored] private bool m_ChildControlHeight = true;

    public LayoutAxis direction { get => m_Layout; set => SetProperty(ref m_Layout, value); }
    public FloatRel SpacingRel { get => m_Spacing; set => SetProperty(ref m_Spacing, value); }
    public bool childForceExpandWidth { get => m_ChildForceExpandWidth; set => SetProperty(ref m_ChildForceExpandWidth, value); }
    public bool childForceExpandHeight { get => m_ChildForceExpandHeight; set => SetProperty(ref m_ChildForceExpandHeight, value); }
    public bool childControlWidth { get => m_ChildControlWidth; set => SetProperty(ref m_ChildControlWidth, value); }
    public bool childControlHeight { get => m_ChildControlHeight; set => SetProperty(ref m_ChildControlHeight, value); }

    public float Spacing => m_Spacing.Calculate(LayoutReferenceSize[(int)m_Layout]);

    public override void CalculateLayoutInputHorizontal()
    {
        base.CalculateLayoutInputHorizontal();
        CalcAlongAxis(0);
    }

    public override void CalculateLayoutInputVertical() => CalcAlongAxis(1);

    public override void SetLayoutHorizontal() => AnchorChildrenAlongAxis(0);

    public override void SetLayoutVertical() => AnchorChildrenAlongAxis(1);

    private void CalcAlongAxis(int axis)
    {
        var padding = AxisPadding(axis);
        var (min, preferred, flexible) = (padding, padding, 0f);
        foreach (var child in rectChildren)
        {
            var size = GetChildSizes(child, axis);
            if (axis == (int)m_Layout)
                (min, preferred, flexible) = (min + size.Min + Spacing, preferred + size.Preferred + Spacing, flexible + size.Flexible);
            else
                (min, preferred, flexible) = (Math.Max(min, size.Min + padding),
                    Math.Max(preferred, size.Preferred + padding), Math.Max(flexible, size.Flexible));
        }
        if (axis == (int)m_Layout && rectChildren.Count > 0)
            (min, preferred) = (min - Spacing, preferred - Spacing);
        SetLayoutInputForAxis(min, Math.Max(min, preferred), flexible, axis);
    }

    private void AnchorChildrenAlongAxis(int axis)
    {
        var size = RectTransform.Size[axis];
        var alignment = axis == 0 ? GetAlignmentOnAxis(0) : 1 - GetAlignmentOnAxis(1);
        if (axis != (int)m_Layout)
        {
            var inner = size - AxisPadding(axis);
            foreach (var child in rectChildren)
            {
                var wanted = GetChildSizes(child, axis);
                var required = Math.Clamp(inner, wanted.Min, Math.Max(wanted.Min, wanted.Flexible > 0 ? size : wanted.Preferred));
                Anchor(child, axis, GetAnchoredStartOffset(axis, required, alignment), required, alignment);
            }
            return;
        }

        var (min, preferred, flexible) = GetSize(axis);
        var surplus = size - preferred;
        var pos = surplus > 0 && flexible == 0 ? GetAnchoredStartOffset(axis, preferred - AxisPadding(axis), alignment) : AxisStartPadding(axis);
        var minMaxLerp = min == preferred ? 0 : Math.Clamp((size - min) / (preferred - min), 0, 1);
        var multiplier = surplus > 0 && flexible > 0 ? surplus / flexible : 0;
        foreach (var child in rectChildren)
        {
            var wanted = GetChildSizes(child, axis);
            var childSize = wanted.Min + minMaxLerp * (wanted.Preferred - wanted.Min) + wanted.Flexible * multiplier;
            Anchor(child, axis, pos, childSize, alignment);
            pos += childSize + Spacing;
        }
    }

    private float GetAnchoredStartOffset(int axis, float required, float alignment) =>
        AxisStartPadding(axis) + Math.Max(RectTransform.Size[axis] - AxisPadding(axis) - required, 0) * alignment;

    private void Anchor(RectTransform child, int axis, float pos, float size, float alignment)
    {
        if (Controls(axis))
            AnchorChildAlongAxis(child, axis, pos, size);
        else
            AnchorChildAlongAxis(child, axis, pos + alignment * (size - child.Size[axis]));
    }

    private LayoutSize GetChildSizes(RectTransform child, int axis)
    {
        var size = Controls(axis) ? CanvasScheduler.SizeOf(child, axis) : new(child.Size[axis], child.Size[axis], 0);
        var expands = axis == 0 ? m_ChildForceExpandWidth : m_ChildForceExpandHeight;
        return expands ? size with { Flexible = Math.Max(size.Flexible, 1) } : size;
    }

    private bool Controls(int axis) => axis == 0 ? m_ChildControlWidth : m_ChildControlHeight;
}
