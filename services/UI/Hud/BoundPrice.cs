using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows what something costs, in red while the player has less.</summary>
public sealed class BoundPrice : Component, IRecipient<OwnedChangedMessage>
{
    [Authored] private PropertyBindingReference<long> m_Price = new();

    /// <summary>How much the player has of what is asked for; without it, the price is in stones.</summary>
    [Authored] private PropertyBindingReference<long>? m_Held;

    /// <summary>For golden buttons, where the usual red is hard to read.</summary>
    [Authored] private string tooHigh = "ember";
    [Inject] private IInventoryProvider inventory = null!;
    [Inject] private IMessenger messenger = null!;
    private long price;
    private long held;

    public void Receive(OwnedChangedMessage message) => Show();

    protected override void OnEnabled()
    {
        messenger.Register(this);
        m_Held?.Bind(this, SetHeld);
        m_Price.Bind(this, SetPrice);
    }

    protected override void OnDisabled()
    {
        messenger.Unregister<OwnedChangedMessage>(this);
        m_Held?.Unbind(SetHeld);
        m_Price.Unbind(SetPrice);
    }

    private void SetPrice(long value)
    {
        price = value;
        Show();
    }

    private void SetHeld(long value)
    {
        held = value;
        Show();
    }

    private void Show()
    {
        var label = GetComponent<Label>()!;
        label.Text = price.ToString("N0", CultureInfo.InvariantCulture);
        // White is the colour of the label's style.
        label.Color = price > (m_Held is null ? inventory.GetAmount(InventoryKeys.TotalStones) : held) ? Host.Part<Theme>().ColorOf(tooHigh) : Color.White;
    }
}
