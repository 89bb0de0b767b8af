namespace Nightlore;

/// <summary>All that the game knows of the signed-in player, each part by itself. Whoever needs one of them asks for that one.</summary>
public sealed record PlayerParts(
    PlayerSave Save, PlayerProfile Profile, AccountVariables Variables, HomeChoice Home, OwnedThings Owned, Refills Refills, HouseMembership House, LoginNews News, PlayTime Played,
    ReviewQuestion Review);
