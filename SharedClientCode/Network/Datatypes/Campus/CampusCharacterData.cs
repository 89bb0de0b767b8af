/*
 * Holds a character's conversation index, where null stays distinct from index 0.
 */
namespace Duskmere;

public sealed class CampusCharacterData
{
    public int? ConversationIndex { get; set; }
}
