/*
 * Loads the tower's content files when first asked for and keeps them in fields, and finds the
 * floor where a recipe can be had. The lists rest on each other: the rhythm stages are sorted out
 * of the challenges, and the search for a recipe needs the investigation floors as well as the
 * player's cached floor.
 */
using Duskmere;

namespace Nightlore;

/// <summary>The tower's content and the player's floor in it.</summary>
public sealed partial class EventsService
{
    private List<InvestigateFloor>? floors;
    private List<ConquestTowerMapConfig>? conquestTowerMapConfigs;
    private Dictionary<string, ConquestChallengeClient>? conquestChallenges;
    private List<ConquestChallengeClient>? rhythmStages;

    public static string MainConquestInvestigateFloorsFilename => "MainConquestInvestigateFloors.json";
    public static string ConquestTowerMapConfigFilename => "ConquestTowerMapConfig.json";
    public static string ConquestChallengesFileName => "ConquestChallenges.json";

    public long CurrentCachedFloor => conquestCache.Floor;

    /// <summary>Read once. What can't be had is asked for again the next time.</summary>
    public async Task<List<InvestigateFloor>?> GetMainInvestigationFloors() =>
        floors ??= await content.GetValidatedJson<List<InvestigateFloor>>(MainConquestInvestigateFloorsFilename);

    public async Task<List<ConquestTowerMapConfig>?> GetConquestTowerMapConfigs() =>
        conquestTowerMapConfigs ??= await content.GetValidatedJson<List<ConquestTowerMapConfig>>(ConquestTowerMapConfigFilename);

    public async Task<Dictionary<string, ConquestChallengeClient>?> GetConquestChallenges() =>
        conquestChallenges ??= await content.GetValidatedJson<Dictionary<string, ConquestChallengeClient>>(ConquestChallengesFileName);

    /// <summary>The lowest floor first.</summary>
    public async Task<List<ConquestChallengeClient>?> GetRhythmStages() =>
        rhythmStages ??= (await GetConquestChallenges())?.Values.OrderBy(static x => x.RequiredFloor).ToList();

    /// <summary>The highest floor that the player has reached and that drops the recipe.</summary>
    public async Task<InvestigateFloorDetails?> GetInvestigationFloorForRecipe(PackageItemData item)
    {
        if (await GetMainInvestigationFloors() is not { } all)
            return null;
        // A floor of 0 is taken as not loaded yet. If it is still 0 afterwards, the loop doesn't
        // run and the result is null.
        if (conquestCache.Floor == 0)
            await InitializConquestDetailsAsync(force: false);
        // Floor n is at index n - 1, and the search goes down so that the highest match wins. On
        // floor 7 with 5 entries it starts at index 4, on floor 3 at index 2.
        for (var index = (int)Math.Min(conquestCache.Floor, all.Count) - 1; index >= 0; index--)
        {
            var floor = new InvestigateFloorDetails(all[index], index);
            // ContainsKey throws on null, hence the substitute for a missing name.
            if (floor.HasRecipes && floor.Recipes.Recipes?.ContainsKey(item.ItemName ?? "") == true)
                return floor;
        }
        return null;
    }
}
