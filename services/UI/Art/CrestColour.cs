using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Gives white pictures the colour of a bound crest.</summary>
public sealed class CrestColour : BoundWidget<string>
{
    /// <summary>The house from which the crest comes.</summary>
    [Authored] private PropertyBindingReference<string> m_Crest = new();
    [Authored] private List<Graphic> tinted = [];

    protected override PropertyBindingReference<string> Reference => m_Crest;

    protected override void OnValue(string? value)
    {
        foreach (var graphic in tinted)
            graphic.Color = Host.Part<Theme>().ColorOf(string.IsNullOrEmpty(value) ? "moon300" : "of" + value);
    }
}
