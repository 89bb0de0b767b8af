using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The character at a bound place. Objects below it bind to it instead of repeating the path.</summary>
public sealed class BoundCharacter : ObservableComponent
{
    [Authored] private PropertyBindingReference<MonsterInstanceDetails> m_Character = new();

    /// <summary>The character that is selected on the screen, for places that mark it themselves.</summary>
    [Authored] private PropertyBindingReference<MonsterInstanceDetails> m_Chosen = new();
    private MonsterInstanceDetails? character;
    private MonsterInstanceDetails? chosen;
    private bool isChosen;

    public MonsterInstanceDetails? Character { get => character; private set => SetProperty(ref character, value); }
    public bool IsChosen { get => isChosen; private set => SetProperty(ref isChosen, value); }

    protected override void OnEnabled()
    {
        m_Character.Bind(this, OnCharacter);
        m_Chosen.Bind(this, OnChosen);
    }

    protected override void OnDisabled()
    {
        m_Character.Unbind(OnCharacter);
        m_Chosen.Unbind(OnChosen);
    }

    private void OnCharacter(MonsterInstanceDetails? value)
    {
        Character = value;
        OnChosen(chosen);
    }

    private void OnChosen(MonsterInstanceDetails? value)
    {
        chosen = value;
        IsChosen = value is not null && value == Character;
    }
}
