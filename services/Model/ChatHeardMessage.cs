using Duskmere;

namespace Nightlore;

/// <summary>Sent when a chat message has arrived for the player, a group or the house, whether a chat is open or not.</summary>
public sealed record ChatHeardMessage(ChatMessage Message, bool IsInHouse);
