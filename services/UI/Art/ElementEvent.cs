/*
 * Shows the icon of a bound element on the Image beside it; the element's number is the index into
 * the table, so the icons must stand in the enum's order.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The icons of the elements, by their value.</summary>
public sealed class ElementAssets : Component
{
    [Authored] public Sprite[] Icons = [];
}

/// <summary>The icon of a bound element.</summary>
public sealed class ElementEvent : BoundWidget<Element>
{
    [Authored] private ElementAssets m_ElementAssets = null!;
    [Authored] private PropertyBindingReference<Element> m_Element = new();
    [Authored] private bool m_DoNotHideIfNull;

    public ElementAssets ElementAssets { get => m_ElementAssets; set => m_ElementAssets = value; }

    protected override PropertyBindingReference<Element> Reference => m_Element;

    /// <summary>
    /// With 5 icons, number 7 takes Icons[4]; an empty table gives null, which disables the image
    /// unless m_DoNotHideIfNull is set.
    /// </summary>
    public Sprite? GetIconForElement(Element element) => m_ElementAssets.Icons.AtOrLast((int)element);

    protected override void OnValue(Element value) => GetComponent<Image>()?.Show(GetIconForElement(value), !m_DoNotHideIfNull);
}
