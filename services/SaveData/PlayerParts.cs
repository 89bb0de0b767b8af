namespace Nightlore;

/// <summary>All that the game knows of the signed-in player, in separate parts. Code that needs only one of them asks for that one.</summary>
public sealed record PlayerParts(
    PlayerSave Save, PlayerProfile Profile, AccountVariables Variables, HomeChoice Home, OwnedThings Owned, Refills Refills,
    HouseMembership House, LoginNews News, PlayTime Played,
    ReviewQuestion Review);
