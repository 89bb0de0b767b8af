using Nightlore.Engine;

namespace Brindle;

/// <summary>Raises an event whenever a label gets a new text, or its letters new positions.</summary>
public sealed class TextChangeTrigger : Component
{
    [Authored] private Label? m_Label;
    [Authored] private WiredEvent m_OnTextChanged = new();

    public WiredEvent OnTextChanged { get => m_OnTextChanged; set => m_OnTextChanged = value; }

    protected override void OnEnabled() => Host.Part<Labels>().TextChanged += OnAnyText;

    protected override void OnDisabled() => Host.Part<Labels>().TextChanged -= OnAnyText;

    private void OnAnyText(Label label)
    {
        if (ReferenceEquals(label, m_Label))
            m_OnTextChanged.Invoke();
    }
}
