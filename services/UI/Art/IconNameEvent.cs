using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound sign of the theme, such as that of a kind of jewellery.</summary>
public sealed class IconNameEvent : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_Icon = new();

    protected override PropertyBindingReference<string> Reference => m_Icon;

    protected override void OnValue(string? value)
    {
        if (value is { Length: > 0 })
            GetComponent<Icon>()!.IconName = value;
    }
}
