using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens the game's profile in a social network, in the player's language where there is one.</summary>
public sealed class SocialNetworkHelper : Component
{
    [Inject] private ILocalization localization = null!;

    [Wired]
    public void OpenSocialProfile() => Contacts.Open(Contacts.Read().SocialProfileFor(localization.GetSelectedLocaleCode()));
}
