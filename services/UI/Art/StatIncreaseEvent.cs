/*
 * Leaves the label's colour alone for the first value that arrives and sets the authored colour
 * when a later value differs; nothing here sets the old colour back.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Colours a number from its first change on.</summary>
public sealed class StatIncreaseEvent : BoundWidget<int>
{
    [Authored] private PropertyBindingReference<int> m_BindToInt = new();
    [Authored] private Label m_Text = null!;
    [Authored] private Color color;
    private int? previousValue;

    protected override PropertyBindingReference<int> Reference => m_BindToInt;

    protected override void OnValue(int value)
    {
        // Null means that no value has come yet; a fall from 5 to 3 colours the text just as a
        // rise does.
        if (previousValue is { } known && known != value)
            m_Text.Color = color;
        previousValue = value;
    }
}
