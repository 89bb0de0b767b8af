using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The tower's floors, the sections of its map, and the opponents on them. The <see cref="EventsService"/> knows how far the player has come.
/// </summary>
[GameService]
public sealed class TowerService(JsonInvalidationService content, EventsService events, Refills refills, IInventoryProvider inventory) : IGameEntryStartAsync
{
    private List<InvestigateFloor>? floors;
    private List<ConquestTowerMapConfig>? conquestTowerMapConfigs;
    private Dictionary<string, ConquestChallengeClient>? conquestChallenges;
    private List<ConquestChallengeClient>? rhythmStages;

    public static string MainConquestInvestigateFloorsFilename => "MainConquestInvestigateFloors.json";
    public static string ConquestTowerMapConfigFilename => "ConquestTowerMapConfig.json";
    public static string ConquestChallengesFileName => "ConquestChallenges.json";

    /// <summary>Investigations that the player may still start today without a ticket.</summary>
    public long FreeRuns => refills.Amounts.GetValueOrDefault(RefillableCurrency.ConquestInvestigate);

    /// <summary>Tickets for further investigations.</summary>
    public long Tickets => inventory.GetAmount(InventoryCategory.Tickets, Tables.MAIN_TOWER_INVESTIGATE_TICKET_NAME);

    public Task OnGameStartAsync()
    {
        GetMainInvestigationFloors().Forget();
        GetConquestTowerMapConfigs().Forget();
        GetConquestChallenges().Forget();
        return Task.CompletedTask;
    }

    /// <summary>Loads the floors once. After an error the next call tries again.</summary>
    public async Task<List<InvestigateFloor>?> GetMainInvestigationFloors() =>
        floors ??= await content.GetValidatedJson<List<InvestigateFloor>>(MainConquestInvestigateFloorsFilename);

    public async Task<List<ConquestTowerMapConfig>?> GetConquestTowerMapConfigs() =>
        conquestTowerMapConfigs ??= await content.GetValidatedJson<List<ConquestTowerMapConfig>>(ConquestTowerMapConfigFilename);

    public async Task<Dictionary<string, ConquestChallengeClient>?> GetConquestChallenges() =>
        conquestChallenges ??= await content.GetValidatedJson<Dictionary<string, ConquestChallengeClient>>(ConquestChallengesFileName);

    /// <summary>The stages of the music game, the lowest floor first.</summary>
    public async Task<List<ConquestChallengeClient>?> GetRhythmStages() =>
        rhythmStages ??= (await GetConquestChallenges())?.Values.OrderBy(static x => x.RequiredFloor).ToList();

    /// <summary>The floors that can be investigated, the highest first.</summary>
    /// <param name="won">Number of floors that the player has won.</param>
    public async Task<List<InvestigateFloorDetails>> GetWonFloorsAsync(long won) =>
        [.. (await GetMainInvestigationFloors() ?? []).Take((int)won).Select(static (floor, index) => new InvestigateFloorDetails(floor, index)).Reverse()];

    /// <summary>The highest floor within the player's reach that can give this recipe.</summary>
    public Task<InvestigateFloorDetails?> GetInvestigationFloorForRecipe(PackageItemData item) =>
        FindHighestAsync(x => x.HasRecipes && x.Recipes.Recipes?.ContainsKey(item.ItemName ?? "") == true);

    /// <summary>The highest floor within the player's reach that can give this thing, since higher floors give more of it.</summary>
    public Task<InvestigateFloorDetails?> GetInvestigationFloorFor(string thing) => FindHighestAsync(x =>
        x.PackagePayout is var found
        && (found.Currency?.ContainsKey(thing) == true || found.Tickets?.ContainsKey(thing) == true
            || (Enum.TryParse(thing, out ImproveItemName item) && found.ImproveItems?.ContainsKey(item) == true)));

    /// <summary>Searches the floors within the player's reach, from the top.</summary>
    private async Task<InvestigateFloorDetails?> FindHighestAsync(Func<InvestigateFloorDetails, bool> isWanted)
    {
        if (await GetMainInvestigationFloors() is not { } all)
            return null;
        if (events.CurrentCachedFloor == 0)
            await events.InitializConquestDetailsAsync(force: false);
        for (var index = (int)Math.Min(events.CurrentCachedFloor, all.Count) - 1; index >= 0; index--)
        {
            var floor = new InvestigateFloorDetails(all[index], index);
            if (isWanted(floor))
                return floor;
        }
        return null;
    }
}
