using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class IconSelectionViewModel(
    PlayerProfile player, IPopupFactory popups, IModelContainerProviderEnumerable<Monster> monsters,
    INLInventoryProvider inventory, INetworkService network) : EmptyViewModel
{
    [ObservableProperty] private ListModel<IconMonster> favorites = [];
    [ObservableProperty] private Task<ListModel<IconMonster>>? favoritesRequest;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanSave))] private bool isDoingRequest;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanSave))] private int selectedIndex = -1;

    public bool CanSave => !IsDoingRequest && SelectedIndex >= 0;

    public async Task<ListModel<IconMonster>> LoadAsync()
    {
        if (await network.Do(new UserSettingsRequest { ListFavorites = true }).AskQuietly().FetchGoodAsync<UserSettingsResponse>() is not { } response)
            return Favorites;
        var owned = inventory.GetMonsters().Select(static x => x.ModelType).ToHashSet();
        var current = player.FavoriteMob?.Name;
        var icons = new List<IconMonster>();
        foreach (var monster in monsters.AllModels().Reverse())
        {
            // Every player owns the default picture.
            var isFree = monster.Name == Constants.DEFAULT_FAVORITE;
            if (!isFree && !monster.Visible && !owned.Contains(monster.Name))
                continue;
            var isAvailable = isFree || response.OwnedFavorites?.Contains(monster.Name) == true;
            icons.Add(new()
            {
                Monster = monster,
                IsCurrent = monster.Name == current,
                IsAvailable = isAvailable,
                IsPurchable = !isAvailable && owned.Contains(monster.Name),
                Cost = isFree ? 0 : Tables.PortraitCostTable.GetValueOrDefault(monster.Rarity),
            });
        }
        Show(icons);
        return Favorites;
    }

    /// <summary>Chooses a picture that the player owns, offers one that is for sale, and explains any other.</summary>
    [RelayCommand]
    private void Select(int row)
    {
        var icon = Favorites[row];
        if (icon.IsPurchable)
            BuyIconView.Show(popups, icon, isBought => Take(icon, isBought));
        else if (icon.IsAvailable)
            Choose(icon);
        else
            popups.ShowWarningPopupOnTopForKeyAsync("IconSelectionLocked").Forget();
    }

    /// <returns>Whether the server has taken it.</returns>
    public async Task<bool> SaveAsync()
    {
        if (!CanSave)
            return false;
        IsDoingRequest = true;
        try
        {
            return await network.Do(new UserSettingsRequest { NewFavorite = Favorites[SelectedIndex].Name }).FetchGoodAsync<UserSettingsResponse>() is not null;
        }
        finally
        {
            IsDoingRequest = false;
        }
    }

    private void Take(IconMonster icon, bool isBought)
    {
        if (!isBought)
            return;
        (icon.IsAvailable, icon.IsPurchable) = (true, false);
        Choose(icon);
    }

    private void Choose(IconMonster chosen)
    {
        foreach (var icon in Favorites)
            icon.IsCurrent = icon == chosen;
        Show([.. Favorites]);
    }

    private void Show(List<IconMonster> icons)
    {
        Favorites = new(
            [.. icons.OrderByDescending(static x => x.IsAvailable).ThenByDescending(static x => x.IsPurchable).ThenByDescending(static x => x.Cost)]);
        SelectedIndex = Favorites.ToList().FindIndex(static x => x.IsCurrent);
    }
}
