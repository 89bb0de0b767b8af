using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leads from a profile to that player's team.</summary>
public sealed class NavigatePlayerPlatoons : Component
{
    private const string MyPlatoons = "TeamManagement";
    private const string OtherPlayerPlatoons = "OtherPlayerPlatoons";

    private PopupNavigation navigation = null!;
    private IPopupFactory popupFactory = null!;
    private PlayerProfile player = null!;

    /// <summary>Ids of players and houses that begin with "O" are reserved: nothing can be seen there.</summary>
    public static bool IsHidden(string? id) => string.IsNullOrEmpty(id) || id[0] == 'O';

    [Inject]
    public void Construct(PopupNavigation ways, IPopupFactory popups, PlayerProfile player) => (navigation, popupFactory, this.player) = (ways, popups, player);

    [Wired]
    public void Navigate(string? uid)
    {
        if (IsHidden(uid))
            popupFactory.ShowWarningPopupOnTopForKeyAsync("ProfileHidden").Forget();
        else if (uid == player.Uid)
            navigation.Navigate(MyPlatoons);
        else
            navigation.Navigate(OtherPlayerPlatoons, [uid]);
    }

    [Wired]
    public void NavigateMyProfile()
    {
        if (player.Uid is not null)
            navigation.Navigate(MyPlatoons);
    }
}

/// <summary>Leads from a profile to one of that player's characters, as it is trained.</summary>
public sealed class NavigatePlayerTrainingReadOnly : Component
{
    private const string NavigateName = "TrainingReadOnly";

    private PopupNavigation navigation = null!;
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Construct(PopupNavigation ways, IPopupFactory popups) => (navigation, popupFactory) = (ways, popups);

    public void Navigate(string? uid, string modelType)
    {
        if (NavigatePlayerPlatoons.IsHidden(uid))
            popupFactory.ShowWarningPopupOnTopForKeyAsync("ProfileHidden").Forget();
        else
            navigation.Navigate(NavigateName, [uid, modelType]);
    }
}
