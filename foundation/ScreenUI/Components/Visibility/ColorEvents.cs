using Nightlore.Engine;

namespace Brindle;

/// <summary>Gives the graphic on its object one of two colours, depending on a bound value.</summary>
public abstract class ColorBoolEvent<T> : BoundWidget<bool> where T : Graphic
{
    [Authored] private PropertyBindingReference<bool> m_EnableBinding = new();
    [Authored] private Color m_EnabledColor = Color.White;
    [Authored] private Color m_DisabledColor = Color.White;

    protected override PropertyBindingReference<bool> Reference => m_EnableBinding;

    protected override void OnValue(bool value)
    {
        if (GetComponent<T>() is { } graphic)
            graphic.Color = value ? m_EnabledColor : m_DisabledColor;
    }
}

public sealed class ImageColorBoolEvent : ColorBoolEvent<Graphic>;

public sealed class TextColorBoolEvent : ColorBoolEvent<Label>;

public sealed class TextStyleBoolEvent : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_EnableBinding = new();
    [Authored] private TextFlags m_EnableStyle;
    [Authored] private TextFlags m_DisabledStyle;

    protected override PropertyBindingReference<bool> Reference => m_EnableBinding;

    protected override void OnValue(bool value)
    {
        if (GetComponent<Label>() is { } text)
            text.Flags = value ? m_EnableStyle : m_DisabledStyle;
    }
}

/// <summary>Gives the graphic on its object one of two colours, through an event that a template wires.</summary>
public sealed class ImageColorBoolTrigger : Component
{
    [Authored] private Color m_EnabledColor = Color.White;
    [Authored] private Color m_DisabledColor = Color.White;

    [Wired]
    public void OnTrigger(bool value)
    {
        if (GetComponent<Graphic>() is { } image)
            image.Color = value ? m_EnabledColor : m_DisabledColor;
    }
}
