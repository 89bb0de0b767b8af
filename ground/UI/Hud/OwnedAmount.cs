/*
 * Writes the player's amount of one inventory entry into the label on the same object. Show is the
 * only place that draws; it runs on enabling, on each OwnedChangedMessage and when the bound key
 * changes. Registration and binding last only while the component is enabled, and OnDisabled takes
 * back both.
 */
using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows how much the player has of one thing, and follows it by itself.</summary>
public sealed class OwnedAmount : Component, IRecipient<OwnedChangedMessage>
{
    [Authored] private string category = InventoryCategory.Currencies;
    [Authored] private string key = "";

    /// <summary>For a thing that only the view model knows.</summary>
    [Authored] private PropertyBindingReference<string>? m_Key;
    [Authored] private string before = "";
    [Inject] private IInventoryProvider inventory = null!;
    [Inject] private IMessenger messenger = null!;

    public void Receive(OwnedChangedMessage message) => Show();

    protected override void OnEnabled()
    {
        messenger.Register(this);
        m_Key?.Bind(this, SetKey);
        // Draws once itself, since messages sent while it was disabled were missed.
        Show();
    }

    protected override void OnDisabled()
    {
        messenger.Unregister<OwnedChangedMessage>(this);
        m_Key?.Unbind(SetKey);
    }

    private void SetKey(string? name)
    {
        // An unbound name becomes an empty key, which blanks the label, prefix included.
        key = name ?? "";
        Show();
    }

    private void Show() =>
        GetComponent<Label>()!.Text = key.Length == 0 ? "" : before + inventory.GetAmount(category, key).ToString("N0", CultureInfo.InvariantCulture);
}
