using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound colour on the picture of the same object.</summary>
public sealed class ColorImageEvent : BoundWidget<Color>
{
    [Authored] private PropertyBindingReference<Color> m_Color = new();

    protected override PropertyBindingReference<Color> Reference => m_Color;

    protected override void OnValue(Color value)
    {
        if (GetComponent<Graphic>() is { } image)
            image.Color = value;
    }
}

/// <summary>A bound colour on the text of the same object.</summary>
public sealed class ColorTextEvent : BoundWidget<Color>
{
    [Authored] private PropertyBindingReference<Color> m_Color = new();

    protected override PropertyBindingReference<Color> Reference => m_Color;

    protected override void OnValue(Color value)
    {
        if (GetComponent<Label>() is { } text)
            text.Color = value;
    }
}
