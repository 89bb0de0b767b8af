using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The button is golden while a property holds, and otherwise one among others.</summary>
public sealed class InvitesWhile : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_Binding = new();

    protected override PropertyBindingReference<bool> Reference => m_Binding;

    protected override void OnValue(bool invites) => GetComponent<Button>()!.Wear(invites ? "main-button" : "button");
}
