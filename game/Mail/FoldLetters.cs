using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>On the list of letters: folds them one after another while their presents are claimed.</summary>
public sealed class FoldLetters : BoundWidget<bool>
{
    public const float SecondsForEach = 0.03f;
    public const float SecondsToFold = 0.16f;

    [Authored] private PropertyBindingReference<bool> m_IsTaking = new();

    /// <summary>The topmost first.</summary>
    [Authored] private RectTransform[] contents = [];

    protected override PropertyBindingReference<bool> Reference => m_IsTaking;

    protected override void OnValue(bool isTaking)
    {
        var delay = 0f;
        foreach (var letter in contents.SelectMany(static x => Enumerable.Range(0, x.ChildCount).Select(x.GetChild))
            .OrderByDescending(static x => x.Position.Y))
        {
            if (!isTaking)
                letter.LocalScale = Vector3.One;
            else
                Tween.Delay(SceneObject, delay += SecondsForEach, () => Tween.Scale(letter, new(1, 0, 1), SecondsToFold));
        }
    }
}
