using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

public sealed partial class BuyIconViewModel(INLInventoryProvider inventory, INetworkService network, IPopupFactory popups) : EmptyViewModel, IFollowsOwned
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanConsume), nameof(Cost))] private IconMonster? icon;
    [ObservableProperty] private bool isDoingRequest;

    public long Cost => Icon?.Cost ?? 0;
    public bool CanConsume => Icon is not null && inventory.GetAmount(InventoryKeys.TotalStones) >= Cost;

    public override void OnReturned() => OnOwnedChanged();

    public void OnOwnedChanged() => OnPropertyChanged(nameof(CanConsume));

    /// <returns>Whether the player owns the picture now.</returns>
    public async Task<bool> BuyAsync()
    {
        if (IsDoingRequest)
            return false;
        if (!CanConsume)
        {
            const string Poor = "IconSelectionNotEnoughStones";
            if (await popups.ShowConfirmationPopupOnTopForKeyAsync(Poor, Poor + "Confirm", Poor + "Cancel"))
                FindItemView.Show(Constants.FSTONES, 1, popups);
            return false;
        }
        IsDoingRequest = true;
        try
        {
            return await network.Do(new UserSettingsRequest { BuyFavorite = Icon!.Name }).FetchGoodAsync<UserSettingsResponse>() is not null;
        }
        finally
        {
            IsDoingRequest = false;
        }
    }
}
