using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The opponent's health. What the last blow has taken stays white for a moment.</summary>
public sealed class RaidHealthBar : BoundWidget<float>
{
    private const float SecondsWhite = 0.6f;
    private const float SecondsToGo = 0.3f;

    [Authored] private PropertyBindingReference<float> m_Amount = new();
    [Authored] private Image left = null!;
    [Authored] private Image lost = null!;

    protected override PropertyBindingReference<float> Reference => m_Amount;

    protected override void OnValue(float value)
    {
        Tween.CancelAll(lost.SceneObject);
        if (value >= left.FillAmount)
            lost.FillAmount = value;
        else
            Tween.Value(lost.SceneObject, left.FillAmount, value, SecondsToGo, x => lost.FillAmount = x).After(SecondsWhite);
        left.FillAmount = value;
    }
}
