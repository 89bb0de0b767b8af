/*
 * Loads the fixed battles, line-ups and monsters from one file at the start and hands them out by
 * name. The lookups read through Data, which throws until InitializeOnEntryAsync has stored the
 * content.
 */
using Brindle;
using Brindle.Battle;

namespace Nightlore;

/// <summary>Battles of stories and tutorials, whose line-ups are fixed.</summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameService]
public sealed class ClientBattleDataService(JsonInvalidationService jsonInvalidationService) : IGameEntryPointInitializerAsync
{
    private const string File = "ClientBattleData.json";

    private ClientBattleData? data;

    private ClientBattleData Data => data ?? throw new InvalidOperationException($"{File} is not loaded yet.");

    public async Task InitializeOnEntryAsync(CancellationToken cancel) =>
        data = await jsonInvalidationService.GetValidatedJson<ClientBattleData>(File) ?? throw new IOException($"Failed to fetch {File}");

    /// <summary>Like the two below, it throws for a name that is not there.</summary>
    public BattleData GetBattle(string name) => Data.BattleData[name];

    public BattleLineupData GetLineup(string name) => Data.BattleLineupData[name];

    public BattleMonsterData GetMonster(string name) => Data.BattleMonsterData[name];
}

/// <summary>
/// The shape of the file: three separate dictionaries, so the same name may occur in each of them.
/// </summary>
public sealed class ClientBattleData
{
    /// <summary>
    /// Starts empty, like the other two, so a section absent from the file makes a lookup fail with
    /// KeyNotFoundException and not on a null dictionary.
    /// </summary>
    public Dictionary<string, BattleData> BattleData { get; set; } = [];
    public Dictionary<string, BattleLineupData> BattleLineupData { get; set; } = [];
    public Dictionary<string, BattleMonsterData> BattleMonsterData { get; set; } = [];
}
