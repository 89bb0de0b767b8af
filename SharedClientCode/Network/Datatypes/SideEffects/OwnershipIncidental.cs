/*
 * Carries what a player owns as counts by name, sets of names and running totals. Collections may
 * be null and need a check, while an absent total reads 0.
 */
namespace Duskmere;

public sealed class OwnershipIncidental : Incidental
{
    public Dictionary<string, int>? Awks { get; set; }
    public Dictionary<string, int>? FreeGems { get; set; }
    public Dictionary<string, int>? TotalGems { get; set; }
    public Dictionary<string, long>? CatsBountied { get; set; }
    public Dictionary<string, int>? CharacterAffinity { get; set; }
    public HashSet<string>? Relationships { get; set; }
    public HashSet<string>? ClientFlags { get; set; }
    public int CharactersEver { get; set; }
    public int PostcardsEver { get; set; }
}
