using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Beside a price: how much the player has, in words. "1 / 6" would be read as one of six.</summary>
[Requires(typeof(LocalizeTextEvent))]
public sealed class HeldAmount : Component, IRecipient<OwnedChangedMessage>
{
    /// <summary>Without it, the player's stones.</summary>
    [Authored] private PropertyBindingReference<long>? m_Held;
    [Inject] private IInventoryProvider inventory = null!;
    [Inject] private IMessenger messenger = null!;

    public void Receive(OwnedChangedMessage message) => ShowStones();

    /// <summary>The text needs its number before it shows for the first time.</summary>
    protected override void OnCreated() => GetComponent<LocalizeTextEvent>()!.SetArg("0", 0L, dontRefresh: true);

    protected override void OnEnabled()
    {
        if (m_Held is not null)
        {
            m_Held.Bind(this, Show);
            return;
        }
        messenger.Register(this);
        ShowStones();
    }

    protected override void OnDisabled()
    {
        messenger.Unregister<OwnedChangedMessage>(this);
        m_Held?.Unbind(Show);
    }

    private void ShowStones() => Show(inventory.GetAmount(InventoryKeys.TotalStones));

    private void Show(long amount) => GetComponent<LocalizeTextEvent>()!.SetArg("0", amount);
}
