/*
 * Turns the account's variables into what the home screen draws. Nothing is kept here: each
 * property reads the variables again, so a changed choice shows at the next read. The character
 * leads from its id to the model, then to the full name and the team.
 */
using System.Globalization;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Whom the home screen shows, or which card, and where: the player's choice.</summary>
public sealed class HomeChoice(AccountVariables variables, IModelContainerProvider<Monster> monsters)
{
    private const string DefaultCharacter = "CharWesAcademy";

    /// <summary>
    /// An id that no model has falls back to the default character, just as a missing choice does.
    /// </summary>
    public Monster? MenuCharacterMob => monsters.Get(variables.Get(ClientVariable.MenuCharacter, DefaultCharacter)) ?? monsters.Get(DefaultCharacter);
    public string? MenuCharacter => MenuCharacterMob?.CharacterName is { } name ? Constants.MobNameShortToFull.GetValueOrDefault(name) : null;
    public string? MenuCharacterName => MenuCharacterMob?.Name;
    public string? LayeredModel => MenuCharacterMob?.LayeredModel;

    public Monster? MenuCardMob => variables.Get(ClientVariable.MenuCard, "") is { Length: > 0 } card ? monsters.Get(card) : null;
    public string MenuShowCard => variables.Get(ClientVariable.MenuShowCard, "0");
    public bool IsMenuShowCard => MenuShowCard == "1";
    /// <summary>
    /// Text that is no number counts as 0 and shows the character; "1" shows none.
    /// </summary>
    public bool ShowsCharacter => !int.TryParse(MenuShowCard, CultureInfo.InvariantCulture, out var shown) || shown == 0;

    /// <summary>Who is to be seen, in person or on the card.</summary>
    public string? FavoriteMobNameShort => (IsMenuShowCard ? MenuCardMob : MenuCharacterMob)?.CharacterName;
    /// <summary>
    /// Follows the chosen character even while the card is shown.
    /// </summary>
    public string? FavoriteTeamName => MenuCharacter is { } character ? Constants.MobNameToTeam.GetValueOrDefault(character) : null;
    public string MenuBackgroundName => variables.Get(ClientVariable.BackgroundName, "BG_default");
}
