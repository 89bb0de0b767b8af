using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>How new cells enter: moved, scaled and faded in, one set of rows after another.</summary>
public sealed class ListModelContentAnimation
{
    [Authored] public AnimationCurve moveCurve = AnimationCurve.Linear;

    /// <summary>The distance that a cell moves to reach its place.</summary>
    [Authored] public Vector2 moveVector;
    [Authored] public float moveDuration;
    [Authored] public AnimationCurve scaleCurve = AnimationCurve.Linear;

    /// <summary>What is added to the scale at the start.</summary>
    [Authored] public Vector2 scaleVector;
    [Authored] public float scaleDuration;
    [Authored] public AnimationCurve fadeCurve = AnimationCurve.Linear;
    [Authored] public float fadeDuration;
    [Authored] public float delayPerSet;

    /// <summary>The number of rows that start together.</summary>
    [Authored] public int elementsInSet = 1;

    /// <summary>A template that is added to each animated cell.</summary>
    [Authored] public RectTransform? effect;

    /// <summary>If true, only the first cells are animated, not those that scroll into view later.</summary>
    [Authored] public bool initialOnly = true;

    public float DelayOf(int row) => delayPerSet * (elementsInSet >= 1 ? row / elementsInSet : row);
}
