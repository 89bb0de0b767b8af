using Duskmere;

namespace Nightlore;

/// <summary>Somebody has said something to the player, to a group or in the house, whether a chat is open or not.</summary>
public sealed record ChatHeardMessage(ChatMessage Message, bool IsInHouse);
