using System.Globalization;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows how much the player has of one thing, and follows it by itself.</summary>
public sealed class OwnedAmount : Component, IRecipient<OwnedChangedMessage>
{
    [Authored] private string category = InventoryCategory.Currencies;
    [Authored] private string key = "";

    [Inject] private IInventoryProvider inventory = null!;
    [Inject] private IMessenger messenger = null!;

    public void Receive(OwnedChangedMessage message) => Show();

    protected override void OnEnabled()
    {
        messenger.Register(this);
        Show();
    }

    protected override void OnDisabled() => messenger.Unregister<OwnedChangedMessage>(this);

    private void Show() =>
        GetComponent<Label>()!.Text = key.Length == 0 ? "" : inventory.GetAmount(category, key).ToString("N0", CultureInfo.InvariantCulture);
}
