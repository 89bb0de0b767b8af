using Duskmere;

namespace Nightlore;

/// <summary>The player's profile has changed.</summary>
/// <param name="Server">True when the change came from the server, false when the game made it itself.</param>
public sealed record PlayerChangedMessage(bool Server);

/// <summary>The player lives in another house than before, or in none.</summary>
public sealed record HouseChangedMessage;

/// <summary>Another player has applied to join the house, and this player may accept. Also sent when that may have gone unheard.</summary>
public sealed record HouseKnockMessage;

/// <summary>A house doesn't let the player in.</summary>
public sealed record HouseDeclinedMessage(string House);

/// <summary>The player has applied to a house, or an application was answered or dropped.</summary>
public sealed record KnocksChangedMessage;

public sealed record TotalPowerChangedMessage(long Value, bool Server);

/// <summary>What the player owns looks different now. Sent once at the end of a frame, whatever answers and transactions have changed in it.</summary>
public sealed record OwnedChangedMessage;

/// <summary>A new day has filled this currency up.</summary>
public sealed record RefillableCurrencyResetMessage(RefillableCurrency Currency);

/// <summary>Another player has challenged this one in the arena, which moved both of them. Also sent when that may have gone unheard.</summary>
public sealed record ArenaChangedMessage;
