/*
 * Scales its object evenly to fit the parent frame, when enabled and again on every update, so a
 * resized frame needs no call from outside.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Makes the content of a frame as large as fits into it.</summary>
public sealed class DialogueObjectFrameScaler : Component
{
    [Authored] private Vector2 referenceSize = new(0.54f, 0.96f);

    /// <summary>What is seen at scale 1.</summary>
    public Vector2 ReferenceSize { get => referenceSize; set => referenceSize = value; }

    public void ForceScalerUpdate()
    {
        if (Transform.Parent is not RectTransform frame)
        {
            Transform.LocalScale = Vector3.One;
            return;
        }
        var size = frame.Size;
        // A side of 0 in either size falls back to scale 1, which avoids dividing by zero.
        var isKnown = size.X != 0 && size.Y != 0 && referenceSize.X != 0 && referenceSize.Y != 0;
        // The smaller ratio wins, so neither side overflows: a frame of 1.08 by 0.96 gives ratios
        // 2 and 1, hence scale 1.
        var factor = isKnown ? Math.Min(size.X / referenceSize.X, size.Y / referenceSize.Y) : 1;
        if (factor != 0)
            Transform.LocalScale = new(factor);
    }

    protected override void OnEnabled() => ForceScalerUpdate();

    protected override void OnUpdate() => ForceScalerUpdate();
}
