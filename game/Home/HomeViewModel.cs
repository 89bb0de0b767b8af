using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where the player lands after the start, and where every feature leads back to.</summary>
public sealed class HomeViewModel(PlayerDataService playerDataService, INLInventoryProvider inventoryProvider, IPopupFactory popupFactory, INetworkService networkService)
    : VisualViewModelBase
{
    private bool isClaiming;

    public PlayerDataService Player => playerDataService;
    public string PlayerName => playerDataService.CustomName;
    public long TotalPower => playerDataService.TotalPower;
    public long StonesAmount => inventoryProvider.GetAmount("Currencies", "TotalStones");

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

    public async Task LeaveGameAsync()
    {
        if (await popupFactory.ShowConfirmationPopupOnTopForKeyAsync("LeaveGame", "LeaveGameConfirm", "LeaveGameCancel"))
            Host.Current.Part<Display>().Close();
    }

    /// <summary>Claims what today's login brings, and shows it. A refused claim is tried again at the next visit.</summary>
    private async Task ClaimLoginBonusAsync()
    {
        if (isClaiming || IsViewBackgrounded || playerDataService.LoginPayout is null)
            return;
        isClaiming = true;
        try
        {
            var request = new LoginBonusClaimRequest { TrackPosition = playerDataService.LoginClaimIndex - 1, Beginner = playerDataService.LoginBeginner };
            if (await networkService.Do(request).FetchAsync<LoginBonusClaimResponse>() is not { IsErroredOrMaintenance: false } response)
                return;
            playerDataService.ClaimLoginPayout();
            if (response.LoginPayout is { } payout)
                await RewardsLootView.ShowAsync(popupFactory, payout);
        }
        finally
        {
            isClaiming = false;
        }
    }
}
