using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The character at a bound place. What lies below binds to it instead of repeating the way.</summary>
public sealed class BoundCharacter : ObservableComponent
{
    [Authored] private PropertyBindingReference<MonsterInstanceDetails> m_Character = new();
    private MonsterInstanceDetails? character;

    public MonsterInstanceDetails? Character { get => character; private set => SetProperty(ref character, value); }

    protected override void OnAwake() => m_Character.OnValueChanged += OnCharacter;

    protected override void OnEnabled() => m_Character.Bind(this);

    protected override void OnDisabled() => m_Character.Unbind();

    protected override void OnBindingDestroyed() => m_Character.Unbind(OnCharacter);

    private void OnCharacter(MonsterInstanceDetails? value) => Character = value;
}
