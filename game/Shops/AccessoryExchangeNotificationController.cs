using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Marks a shop that the player has never used but could afford something in. The first trade removes the mark for good.</summary>
public sealed class AccessoryExchangeNotificationController : Component
{
    private const int FirstRank = 45;

    /// <summary>The shop's name, which is also the red dot's flag and the client variable that remembers the first trade.</summary>
    [Authored] private string ExchangeShopName = "";
    [Authored] private NotificationDot? ExchangeShopNotificationDot;

    /// <summary>Whether a request is on its way. The shop is checked when it has ended.</summary>
    [Authored] private PropertyBindingReference<bool> RequestCompleteBinding = new();
    private PlayerProfile player = null!;
    private AccountVariables variables = null!;
    private ExchangeShopService shops = null!;
    private INLInventoryProvider inventory = null!;
    private IMessenger messenger = null!;

    [Inject]
    public void Construct(PlayerProfile player, AccountVariables variables, ExchangeShopService service, INLInventoryProvider stock, IMessenger messages) =>
        (this.player, this.variables, shops, inventory, messenger) = (player, variables, service, stock, messages);

    protected override void OnCreated()
    {
        if (ExchangeShopNotificationDot != null && ExchangeShopName.Length > 0)
            ExchangeShopNotificationDot.ChangeFlags([ExchangeShopName]);
        RequestCompleteBinding.Bind(this, OnRequestChanged);
    }

    protected override void OnDestroyed() => RequestCompleteBinding.Unbind();

    private void OnRequestChanged(bool isRunning)
    {
        if (!isRunning && ExchangeShopNotificationDot != null)
            UpdateFlagAsync().Forget();
    }

    private async Task UpdateFlagAsync()
    {
        messenger.ShowDot(ExchangeShopName, await IsAffordableAsync());
    }

    private async Task<bool> IsAffordableAsync()
    {
        if (player.Rank < FirstRank || !Enum.TryParse<ClientVariable>(ExchangeShopName, out var visited) || variables.Get(visited, "").Length > 0
            || shops.Shops?.GetValueOrDefault(ExchangeShopName) is not { Trades: { } trades })
            return false;
        foreach (var trade in trades.Values.ToArray())
        {
            if (await shops.GetPackageAsync(trade.Cost, ResponseHandling.None) is { } cost && inventory.CanConsume(cost))
                return true;
        }
        return false;
    }
}
