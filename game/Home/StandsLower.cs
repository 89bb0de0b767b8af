using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lowers a person while no buttons stand in front of them, so that their picture doesn't end above the ground.</summary>
public sealed class StandsLower : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_HasButtons = new();
    [Authored] private float by;
    private bool isLower;

    protected override PropertyBindingReference<bool> Reference => m_HasButtons;

    protected override void OnValue(bool value)
    {
        if (isLower != value)
            return;
        isLower = !value;
        SceneObject.Rect.AnchoredPosition += new Vector2(0, isLower ? -by : by);
    }
}
