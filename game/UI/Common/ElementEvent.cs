/*
 * Shows the sprite that belongs to a bound element on the Image beside it. The binding hands a
 * value to OnValue, which looks the sprite up in the authored list and switches the image on or
 * off. The list is read by the enum's number, so its order must follow the enum.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The icons of the elements, by their value.</summary>
public sealed class ElementAssets
{
    [Authored] public List<Sprite> Icons = [];
}

/// <summary>The icon of a bound element.</summary>
public sealed class ElementEvent : BoundWidget<Element>
{
    [Authored] private ElementAssets m_ElementAssets = new();
    [Authored] private PropertyBindingReference<Element> m_Element = new();
    [Authored] private bool m_DoNotHideIfNull;

    public ElementAssets ElementAssets { get => m_ElementAssets; set => m_ElementAssets = value; }

    protected override PropertyBindingReference<Element> Reference => m_Element;

    /// <summary>
    /// An element past the end takes the last icon: with 5 icons, element 7 reads index 4. An empty
    /// list gives null.
    /// </summary>
    public Sprite? GetIconForElement(Element element) =>
        m_ElementAssets.Icons is { Count: > 0 } icons ? icons[Math.Min((int)element, icons.Count - 1)] : null;

    protected override void OnValue(Element value)
    {
        if (GetComponent<Image>() is not { } image)
            return;
        image.Sprite = GetIconForElement(value);
        if (!m_DoNotHideIfNull)
            image.Enabled = image.Sprite is not null;
    }
}
