using Nightlore.Engine;

namespace Brindle;

public enum CircularChildAlignment
{
    Upper = 0,
    Middle = 1,
    Lower = 2,
}

/// <summary>Equal items in a ring: after the last item, the first one follows. A list that fits into the view is centred in it.</summary>
public sealed class CircularListView : EndlessView, IContentLayoutJump, IContentLayoutScrollerAsync
{
    [Authored] private System.Numerics.Vector2 m_Size = new(100);
    [Authored] private float m_Spacing;
    [Authored] private bool m_DragEnabled = true;
    [Authored] private CircularChildAlignment m_ChildAlignment;

    /// <summary>Setting it to false ends a running drag.</summary>
    public bool DragEnabled
    {
        get => m_DragEnabled;
        set
        {
            m_DragEnabled = value;
            Dragging &= value;
        }
    }

    public CircularChildAlignment ChildAlignment
    {
        get => m_ChildAlignment;
        set
        {
            m_ChildAlignment = value;
            MarkLayout();
        }
    }

    /// <summary>The rows in view. An item may be in view more than once.</summary>
    public override (int First, int End) ViewIndexRange
    {
        get
        {
            if (Fits || Pitch <= 0)
                return (0, Count);
            var first = (int)MathF.Floor(Travel / Pitch + 0.001f);
            return (first, first + (int)MathF.Ceiling(ViewLength / Pitch) + 1);
        }
    }

    protected override bool TakesDrags => m_DragEnabled && IsRunning;

    protected override float RestOffset => Count > 0 && ListLength <= ViewLength ? Centred - Position : 0;

    private float Pitch => m_Size[Axis] + m_Spacing;
    private float ListLength => Count * m_Size[Axis] + Math.Max(Count - 1, 0) * m_Spacing;
    private bool Fits => Pitch * Count < ViewLength;
    private float Centred => PositionAt((ListLength - ViewLength) / 2);

    public int CircularIndexToArray(int index) => Mod(index, Count);

    public override Rect RectAt(int index)
    {
        if (viewport == null)
            return default;
        var across = Math.Max(viewport.Size[1 - Axis] - m_Size[1 - Axis], 0) * 0.5f * (int)m_ChildAlignment;
        return horizontal ? new(Pitch * index, across, m_Size.X, m_Size.Y) : new(across, Pitch * index, m_Size.X, m_Size.Y);
    }

    public void JumpTo(int index) => JumpTo(index, 0, 0);

    public void JumpTo(float index, float pivot, float viewPivot)
    {
        var target = GetAnchoredPositionAt(index, pivot, viewPivot);
        if (MathF.Abs(target - Position) <= 0.01f)
            return;
        StopMovement();
        MoveTo(target);
    }

    /// <summary>Returns the content's position for an item. A list that fits into the view has the same position for all its items.</summary>
    public float GetAnchoredPositionAt(float index, float pivot, float viewPivot)
    {
        Host.Part<CanvasScheduler>().UpdateAllNow();
        return Hold(PositionAt(Pitch * index + m_Size[Axis] * pivot - ViewLength * viewPivot));
    }

    /// <summary>Scrolls to an item, the shorter way round.</summary>
    public async Task ScrollToAsync(
        float index, float pivot, float viewPivot, float time, Maths.Easing.EasingFunction? ease = null, CancellationToken token = default)
    {
        if (Count == 0)
            return;
        var (first, end) = ViewIndexRange;
        var rounds = MathF.Round(((first + end) * 0.5f - index) / Count);
        var target = GetAnchoredPositionAt(index + rounds * Count, pivot, viewPivot);
        if (MathF.Abs(target - Position) <= 0.01f)
            return;
        StopMovement();
        using var either = CancellationTokenSource.CreateLinkedTokenSource(DestroyToken, token);
        await Animations.AnimateAsync(Move, Position, target, time, 0, ease, either.Token);

        // A finger on the list ends the animation.
        void Move(float position)
        {
            if (Dragging)
                either.Cancel();
            else
                MoveTo(position);
        }
    }

    protected override float Hold(float position) => Count > 0 && ListLength <= ViewLength ? Centred : position;

    protected override void OnWheel(float notches)
    {
        var way = notches * ScrollMotion.PointsPerNotch;
        MoveTo(Hold(Position + (horizontal ? -way : way)));
    }
}
