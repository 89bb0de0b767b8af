/*
 * Keeps several scroll views at the same normalized position. OnCreated hooks one handler to each
 * view, and Follow copies the leader's position to the others. A view takes the lead when it is
 * dragged and keeps it after release, so its remaining movement still carries the others along.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public delegate void ScrollRectValueChanged(Vector2 position);

/// <summary>Several scroll views that follow the one that the player drags.</summary>
public sealed class TandemScrollRect : Component
{
    [Authored] private SceneObject[] ScrollRects = [];

    private readonly List<(ScrollViewBase View, Action<Vector2> Handler)> valueChangedHandlers = [];
    private ScrollViewBase? m_draggedScrollRect;
    /// <summary>
    /// The last frame in which a position was passed on, or -1 to let the next change through.
    /// </summary>
    private long alreadyHandling = -1;

    protected override void OnCreated()
    {
        foreach (var item in ScrollRects)
        {
            var view = item.GetComponent<ScrollViewBase>() ?? throw new InvalidOperationException($"'{item.Path}' has no scroll view to move along.");
            view.movementType = MovementType.Clamped;
            Action<Vector2> handler = position => Follow(view, position);
            view.onValueChanged.AddListener(handler);
            // RemoveListener needs the same delegate that was added, so it is kept with its view.
            valueChangedHandlers.Add((view, handler));
        }
    }

    protected override void OnDestroyed()
    {
        foreach (var (view, handler) in valueChangedHandlers)
            view.onValueChanged.RemoveListener(handler);
        valueChangedHandlers.Clear();
    }

    /// <summary>Lets one view lead in each frame. Changes that the others report in the meantime only result from following it.</summary>
    private void Follow(ScrollViewBase view, Vector2 position)
    {
        if (view.Dragging && m_draggedScrollRect != view)
        {
            // The former leader must not glide on against the new one. Resetting the frame lets
            // the new leader move the others even if a position was already passed on in this
            // frame.
            m_draggedScrollRect.Live()?.StopMovement();
            (m_draggedScrollRect, alreadyHandling) = (view, -1);
        }
        else if (m_draggedScrollRect != null && m_draggedScrollRect != view)
        {
            return;
        }

        // Until a view has been dragged there is no leader, and only this check stops the others
        // from answering a position they were just given.
        if (alreadyHandling == Host.Time.Frame)
            return;
        alreadyHandling = Host.Time.Frame;
        foreach (var (other, _) in valueChangedHandlers)
        {
            if (other != view && other != null)
                other.normalizedPosition = position;
        }
    }
}
