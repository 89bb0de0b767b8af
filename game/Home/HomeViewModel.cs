using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where the player lands after the start, and where every feature leads back to.</summary>
public sealed class HomeViewModel(PlayerDataService playerDataService, INLInventoryProvider inventoryProvider, IPopupFactory popupFactory, INetworkService networkService)
    : VisualViewModelBase, IRecipient<LoginRefreshedMessage>
{
    private bool isClaiming;

    public PlayerDataService Player => playerDataService;
    public string PlayerName => playerDataService.CustomName;
    public long TotalPower => playerDataService.TotalPower;
    public long StonesAmount => inventoryProvider.GetAmount("Currencies", "TotalStones");

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register(this);
    }

    public override void OnEntered()
    {
        base.OnEntered();
        ClaimLoginBonusAsync().Forget();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        OnPropertyChanged(nameof(Player));
        OnPropertyChanged(nameof(PlayerName));
        OnPropertyChanged(nameof(TotalPower));
        OnPropertyChanged(nameof(StonesAmount));
        ClaimLoginBonusAsync().Forget();
    }

    /// <summary>A new day begins while the player is here.</summary>
    public void Receive(LoginRefreshedMessage message) => ClaimLoginBonusAsync().Forget();

    public async Task LeaveGameAsync()
    {
        if (await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("LeaveGame", "LeaveGameConfirm", "LeaveGameCancel"))
            Host.Current.Part<Display>().Close();
    }

    /// <summary>Claims what today's login brings, and shows it. What can't be claimed now is tried again at the next visit.</summary>
    private async Task ClaimLoginBonusAsync()
    {
        if (isClaiming || IsViewBackgrounded || playerDataService.LoginPayout is null)
            return;
        isClaiming = true;
        try
        {
            var request = new LoginBonusClaimRequest { TrackPosition = playerDataService.LoginClaimIndex - 1, Beginner = playerDataService.LoginBeginner };
            var response = await networkService.Do(request).ResponseHandling(ResponseHandling.BlockInput).FetchAsync<LoginBonusClaimResponse>();
            if (response?.ExpectedErrorKey == APIExceptionConstants.ALREADY_CLAIMED)
            {
                // An earlier claim was done whose answer never came: the player has the present, and this game doesn't know it yet.
                if (await playerDataService.SyncAsync())
                    await ShowAsync(playerDataService.ClaimLoginPayout());
                return;
            }
            if (response is not { IsErroredOrMaintenance: false })
                return;
            playerDataService.ClaimLoginPayout();
            await ShowAsync(response.LoginPayout);
        }
        finally
        {
            isClaiming = false;
        }
    }

    private Task ShowAsync(PackagePayout? payout) => payout is null ? Task.CompletedTask : RewardsLootView.ShowAsync(popupFactory, payout);
}
