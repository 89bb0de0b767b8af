using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Loads the characters that the screen shows, and takes in what the server confirms.</summary>
public sealed partial class TrainingViewModel
{
    private string? initialModelType;
    private MonsterInstance? initialMonsterInstance;
    private MonsterInstanceDetails? initialDetails;

    /// <summary>Of another player's characters, by name. The game doesn't know all that adds to them.</summary>
    private Dictionary<string, long>? powers;
    private readonly LatestTask syncing = new();

    public void InitializeUid(string? owner) => Uid = owner;

    public void InitializeUserData(UserDataIncidental owner) => (Uid, User) = (owner.Uid, owner);

    public void InitializeUserData(string owner, string modelType) => (Uid, initialModelType) = (owner, modelType);

    public void InitializeModelType(string modelType) => initialModelType = modelType;

    public void InitializeModel(Monster model) => (initialModelType, Monster) = (model.Name, model);

    public void InitializeMonsterInstance(MonsterInstance character) => initialMonsterInstance = character;

    public void InitializeMonsterInstance(MonsterInstanceDetails character) => initialDetails = character;

    /// <exception cref="InvalidOperationException">A read-only screen was opened without a player or a character.</exception>
    public async Task LoadAsync()
    {
        await trainingService.InitializeAsync();
        // Own training opens from anywhere, also as the screen below another one.
        if (string.IsNullOrEmpty(Uid) && User is null && ReadOnlyOverride == false)
            Uid = player.Uid;
        if (string.IsNullOrEmpty(Uid) && User is null)
            throw new InvalidOperationException("InitializeUserData did not run or we did not provide a valid uid during init!");
        await FetchUserDataAsync();

        var isOwn = Uid == player.Uid;
        if (isOwn && IsViewOnly)
            TotalPowerOverride ??= player.TotalPower;
        List<MonsterInstanceDetails> loaded = [];
        if (initialModelType is null && initialMonsterInstance is { } given)
            loaded = [Wrap(given)];
        else if (initialModelType is null && initialDetails is { } shown)
            loaded = [await FindAsync(shown.ModelType) is { } met ? new(shown.Rank, met, modelsProvider, shown.RelationshipBuffs, shown.OverridePower) : shown];
        else if (isOwn)
            loaded = [.. inventory.GetMonsters().Select(Wrap)];
        else if (initialModelType is not null && await FetchAsync(initialModelType) is { } fetched)
            loaded = [Wrap(fetched)];
        loaded.Sort(MonsterInstanceDetails.CreateDefaultSorter());
        if (initialModelType is not null && loaded.FindIndex(x => x.ModelType == initialModelType) is >= 0 and var wanted)
            InitialIndex = wanted;

        Mobs = new(loaded);
        SelectModelType(InitialIndex);
        OnPropertyChanged(nameof(CanTrain));
        TellSlots();
        logger.Log($"Training find monster data count:{loaded.Count}");
    }

    private MonsterInstanceDetails Wrap(MonsterInstance character) =>
        new(Rank, character.DeepClone(), modelsProvider, modelsProvider.Buffs, powers?.TryGetValue(character.ModelType, out var power) == true ? power : null);

    private async Task FetchUserDataAsync()
    {
        if (User is not null)
            return;
        if (Uid == player.Uid)
        {
            User = player.User;
            return;
        }
        var request = new UserDataRequest { IDs = [Uid!], IncludeTotalPowers = TotalPowerOverride is null, IncludeMobPowers = true };
        var answer = await network.Do(request).FetchAsync<UserDataResponse>();
        User = answer?.Incidentals.Users?.Find(x => x.Uid == Uid);
        if (answer?.TotalPowers?.TryGetValue(Uid!, out var total) == true)
            TotalPowerOverride ??= total;
        powers = answer?.MobPowers?.GetValueOrDefault(Uid!);
    }

    /// <summary>Returns the character with its present training, because the caller may have only the name.</summary>
    private async Task<MonsterInstance?> FindAsync(string modelType) =>
        Uid != player.Uid ? await FetchAsync(modelType) : inventory.TryGetMonster(modelType, out var owned) ? owned.DeepClone() : null;

    /// <summary>Fetches another player's character. Null when the server doesn't know it; the network service has shown what went wrong.</summary>
    private async Task<MonsterInstance?> FetchAsync(string modelType)
    {
        var answer = await network.Do(new CollectionItemsRequest { Mobs = new() { [Uid!] = [modelType] } }).FetchAsync<CollectionItemsResponse>();
        return answer?.Incidentals.Mobs?.GetValueOrDefault(Uid!)?.GetValueOrDefault(modelType);
    }

    /// <summary>After each step that the server has confirmed.</summary>
    private void ReceiveSyncData(GameResponse response)
    {
        if (Uid != player.Uid || response.Incidentals.Mobs?.GetValueOrDefault(Uid!) is not { } changed)
            return;
        if (details is not null)
        {
            // Steps that are still under way show in what the inventory gives.
            if (changed.ContainsKey(details.ModelType) && inventory.TryGetMonster(details.ModelType, out var owned))
                RefreshDetails(new(details.Rank, owned, modelsProvider, modelsProvider.Buffs));
            return;
        }
        UpdateListAsync([.. changed.Keys], syncing.Begin(default)).Forget();
    }

    /// <summary>One in each frame: a large answer shouldn't be felt.</summary>
    private async Task UpdateListAsync(string[] changed, CancellationToken cancel)
    {
        foreach (var modelType in changed)
        {
            for (var i = 0; i < Mobs.Count; i++)
            {
                if (Mobs[i].ModelType == modelType && inventory.TryGetMonster(modelType, out var owned))
                    Mobs[i] = Wrap(owned);
            }
            await Wait.NextFrame(cancel);
        }
    }
}
