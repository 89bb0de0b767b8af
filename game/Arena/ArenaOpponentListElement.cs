/*
 * Shows one opponent as a list row and lets the player challenge them or open their profile. The
 * challenge goes through a bound command with the row's item as its argument, so the row needs no
 * knowledge of the fight.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

public class ArenaOpponentListElement : ListElementT<UserLeaderboardEntryDetails>
{
    [Authored] private PropertyBindingReference<IRelayCommand<UserLeaderboardEntryDetails>> m_ChallengeBinding = new("");
    [Inject] private PlayerProfile player = null!;
    [Inject] private IPopupFactory popups = null!;

    /// <summary>Stands in for a power that the server leaves out; the same for the same player.</summary>
    public ulong TotalPower => Item is null ? 0 : Item.TotalPower != 0 ? Item.TotalPower : UntoldPower.Of(Item.UserName);

    protected override void HandleAfterItemChanged(UserLeaderboardEntryDetails? old, UserLeaderboardEntryDetails? value)
    {
        base.HandleAfterItemChanged(old, value);
        // Focus is dropped when the row passes to another player or becomes empty; new data for
        // the same Uid leaves it alone.
        if (old is not null && old.Uid != value?.Uid)
            Host.Part<EventSystem>().Focus.Forget(SceneObject);
    }

    public override void OnUpdated()
    {
        base.OnUpdated();
        // TotalPower is computed from Item, so its change must be announced by hand.
        OnPropertyChanged(nameof(TotalPower));
    }

    [Wired]
    public void DoChallenge()
    {
        if (m_ChallengeBinding.GetValueNoBinding(this) is { } command && command.CanExecute(Item))
            command.Execute(Item);
    }

    [Wired]
    public void ShowProfile()
    {
        if (Item is not null)
            NavigateUserProfile.NavigateAsync(Item.Uid, player, popups).Forget();
    }
}
