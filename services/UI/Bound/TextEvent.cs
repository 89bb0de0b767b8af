using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound text. What players write is shown through it: it styles nothing unless the template says that the text is our own.</summary>
public sealed class TextEvent : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_BindString = new();

    protected override PropertyBindingReference<string> Reference => m_BindString;

    protected override void OnValue(string? value)
    {
        if (GetComponent<Label>() is { } text)
            text.Text = value ?? "";
    }
}
