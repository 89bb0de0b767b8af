/*
 * Lists ranked players and opens a player's profile or ranked character from a row. The element
 * passes a request for the character to its content provider, which adds its injected services and
 * calls RankedCharacter; the profile is opened by the element itself. RankedCharacter looks the
 * character up by the entry's Extra and shows it in a popup.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The two providers have different base classes; this interface lets one list element serve both.
/// </summary>
public interface IUserLeaderboardContentProvider
{
    /// <summary>Shows the character that the ranking counts for this player.</summary>
    void ShowCharacter(UserLeaderboardEntryDetails entry);
}

[DefaultListElement(typeof(UserLeaderboardListElement))]
public sealed class UserLeaderboardContentProvider : ListModelContentProvider<UserLeaderboardEntryDetails>, IUserLeaderboardContentProvider
{
    [Inject] private IModelMultiContainerProvider catalogues = null!;
    [Inject] private IPopupFactory popupFactory = null!;

    public void ShowCharacter(UserLeaderboardEntryDetails entry) => RankedCharacter.Show(entry, catalogues, popupFactory);
}

/// <summary>The same list for a ranking that is still loading.</summary>
[DefaultListElement(typeof(UserLeaderboardListElement))]
public sealed class UserLeaderboardContentProviderBindingAsync : ListContentProviderAsync<UserLeaderboardEntryDetails>, IUserLeaderboardContentProvider
{
    [Inject] private IModelMultiContainerProvider catalogues = null!;
    [Inject] private IPopupFactory popupFactory = null!;

    public void ShowCharacter(UserLeaderboardEntryDetails entry) => RankedCharacter.Show(entry, catalogues, popupFactory);
}

public sealed class UserLeaderboardListElement : ListElementT<UserLeaderboardEntryDetails>
{
    [Inject] private PlayerProfile player = null!;
    [Inject] private IPopupFactory popups = null!;

    /// <summary>
    /// Does nothing if no item is bound or the provider doesn't implement the interface.
    /// </summary>
    [Wired]
    public void ShowCharacter()
    {
        if (Item is not null)
            (ContentProvider as IUserLeaderboardContentProvider)?.ShowCharacter(Item);
    }

    [Wired]
    public void ShowProfile()
    {
        if (Item is not null)
            NavigateUserProfile.NavigateAsync(Item.Uid, player, popups).Forget();
    }
}

internal static class RankedCharacter
{
    private const string Route = "TrainingReadOnly";

    public static void Show(UserLeaderboardEntryDetails entry, IModelMultiContainerProvider catalogues, IPopupFactory popupFactory)
    {
        // Nothing opens if the entry yields no character or the route has no popup setting.
        if (Of(entry, catalogues) is { } character && popupFactory.TryGetPopupSettingByRoute(Route, out _))
            popupFactory.ShowPopupOnTopByAddressAsync(Route, entry.Uid, character).Forget();
    }

    /// <summary>The character that the ranking counts, with the strength given there; null for rankings without characters.</summary>
    public static MonsterInstanceDetails? Of(UserLeaderboardEntryDetails entry, IModelMultiContainerProvider catalogues)
    {
        // Extra serves as the key in the Monster catalogue; an empty or unknown one gives null.
        if (string.IsNullOrEmpty(entry.Extra) || catalogues.GetProvider<Monster>().Get(entry.Extra) is not { } monster)
            return null;
        var instance = new MonsterInstance { ModelType = monster.Name };
        // The instance has only the model's name so far, so it is given the catalogue before the
        // details are built on it.
        instance.CacheSingleton(catalogues.GetProvider<Monster>());
        // Rank and score come from the entry, because nothing of the kind was set on the new
        // instance.
        return new(entry.Rank, instance, catalogues, null, (long)entry.Score);
    }
}
