using Nightlore.Engine;

namespace Brindle;

/// <summary>The base of the layouts that know the position of every row, and so can scroll to any of them.</summary>
public abstract class SeekableLayout : VirtualLayout, IContentLayoutJump, IContentLayoutScrollerAsync
{
    public void JumpTo(float index, float pivot, float viewPivot) => MoveTo(FindScrollView(), GetAnchoredPositionAt(index, pivot, viewPivot));

    public async Task ScrollToAsync(
        float index, float pivot, float viewPivot, float time, Maths.Easing.EasingFunction? ease = null, CancellationToken token = default)
    {
        if (!Transform.TryGetAncestor<ScrollViewBase>(out var view))
        {
            Log.Error($"{this} can't scroll: {NoScrollView}.");
            return;
        }
        // The target is computed first, because that may lay out the content again.
        var target = GetAnchoredPositionAt(index, pivot, viewPivot);
        var from = RectTransform.AnchoredPosition[Main];
        if (MathF.Abs(from - target) <= 0.01f)
            return;
        StopAlongMain(view);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(DestroyToken, token);
        await Animations.AnimateAsync(Move, from, target, time, 0, ease, either.Token);

        // A finger on the list ends the animation.
        void Move(float position)
        {
            if (view.Dragging)
                either.Cancel();
            else
                SetPosition(position);
        }
    }

    /// <summary>Returns the content's coordinate along the main axis at which the two points meet.</summary>
    public abstract float GetAnchoredPositionAt(float mainAxisIndex, float pivot, float viewPivot);

    /// <summary>Returns where the content must be so that a point of it, measured from the start, meets a point of the view.</summary>
    private protected float AnchoredPositionAt(float point, float viewPivot, Rect content, Rect view)
    {
        var range = content.Size[Main] - view.Size[Main];
        return AnchoredPositionOf(range <= 0 ? 0 : Math.Clamp((point - view.Size[Main] * viewPivot) / range, 0, 1), content, view);
    }
}
