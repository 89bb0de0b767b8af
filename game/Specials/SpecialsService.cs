using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What is offered for a limited time, with its red dots.</summary>
public interface ISpecialsService
{
    /// <summary>Raised when the list or its red dots have changed.</summary>
    event Action? OnSpecialsUpdated;

    /// <summary>All specials in the server's order.</summary>
    List<SpecialsDetailsViewModelBase> Specials { get; }

    /// <summary>The specials, once the first list has loaded.</summary>
    Task<List<SpecialsDetailsViewModelBase>> SpecialsAsync();

    /// <summary>Removes the red dot of a special in which nothing is left to do.</summary>
    void RemoveNotification(string name);
    void CheckNotifications();
    void RemoveSpecialFromListByName(string name);
    TimedCumulativeBonusPackageDetails? GetTimedPackageDetails(string name);
}

/// <summary>Keeps the server's list of specials. Those for which this game has no page are left out.</summary>
[GameService]
public sealed partial class SpecialsService : ISpecialsService, IFreeSpinReminder, IHomeShortcutSpecials, IGameEntryStartAsync, IDisposable
{
    private readonly NetworkService network;
    private readonly IncidentalService incidentalService;
    private readonly ILogger logger;
    private readonly PlayerProfile player;
    private readonly JsonInvalidationService contentFiles;
    private readonly MissionService missions;
    private readonly ExchangeShopService shops;
    private readonly AssetCatalogService assets;
    private readonly IMessenger messenger;
    private readonly NetworkCacheTimestampService cachedLists;
    private readonly ShardService shards;
    private readonly TimeService time;
    private readonly AnswerOrder answerOrder;
    private readonly FrameTaskSemaphoreSlim loadSpecialsSemaphore = new();
    private readonly Dictionary<string, SpecialDetail> specialsTable = [];
    private List<SpecialDetail> specials = [];
    private Dictionary<string, TimedCumulativeBonusPackageDetails> timedPackagesDetails = [];
    private readonly Dictionary<string, Fountain> fountains = [];

    public SpecialsService(
        NetworkService network, IncidentalService incidentals, ILogger logger, PlayerProfile player,
        JsonInvalidationService contentFiles, MissionService missions,
        ExchangeShopService shops, AssetCatalogService assets, IMessenger messenger, NetworkCacheTimestampService cachedLists,
        ShardService shards, TimeService time, AnswerOrder answerOrder)
    {
        (this.network, incidentalService, this.logger, this.player, this.contentFiles, this.missions, this.shops) =
            (network, incidentals, logger, player, contentFiles, missions, shops);
        (this.assets, this.messenger, this.cachedLists, this.shards, this.time, this.answerOrder) = (assets, messenger, cachedLists, shards, time, answerOrder);
        incidentals.RegisterPostListener(IncidentalsListener);
    }

    public event Action? OnSpecialsUpdated;

    public static string TimedCumulativeBonusPackageAddress => "TimedCumulativeBonusPackage.json";

    /// <summary>Whether the first list has loaded, or failed to.</summary>
    public bool IsInitialized { get; private set; }

    public List<SpecialsDetailsViewModelBase> Specials => specials.ConvertAll(static x => new SpecialsDetailsViewModelBase(x));

    public IEnumerable<IHomeShortcutSpecial> HomeShortcutSpecials =>
        [.. specials.Where(static x => !string.IsNullOrEmpty(x.HomeShortcutSprite)).DistinctBy(static x => x.HomeShortcutSprite)
            .Select(static x => new SpecialsDetailsViewModelBase(x))];

    public Task OnGameStartAsync()
    {
        cachedLists.AddListener<SpecialsRequest, SpecialsResponse>(NetworkCacheUtility.SpecialsRequest, UpdateSpecials, doRequest: true);
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        cachedLists.RemoveListener<SpecialsResponse>(NetworkCacheUtility.SpecialsRequest.GetCacheIdentifier(), UpdateSpecials);
        incidentalService.UnregisterPostListener(IncidentalsListener);
    }

    public void UpdateSpecials(SpecialsResponse response) => UpdateSpecialsAsync(response).Forget();

    public async Task<List<SpecialsDetailsViewModelBase>> SpecialsAsync()
    {
        await Wait.Until(() => IsInitialized);
        return Specials;
    }

    public TimedCumulativeBonusPackageDetails? GetTimedPackageDetails(string name) => timedPackagesDetails.GetValueOrDefault(name);

    /// <summary>The fountain of this name. All screens share the record, so a paid step is seen everywhere.</summary>
    public Fountain? GetFountain(string name) => fountains.GetValueOrDefault(name);

    public async Task<string?> FindAsync(string template)
    {
        await SpecialsAsync();
        return specials.Find(x => x.Template == template)?.Name;
    }

    public SpecialDetail? GetRaidMission() => specials.Find(static x => x.Template == "RaidMission");

    public void RemoveSpecialFromListByName(string name) => specials.RemoveAll(x => x.Name == name);

    private async Task UpdateSpecialsAsync(SpecialsResponse response)
    {
        using var held = await loadSpecialsSemaphore.EnterAsync();
        try
        {
            // A copy, since the response is cached and must keep what is removed here.
            specials = KeepShowable(response.Specials ?? []);
            KeepFountains(response.Fountains ?? []);
            specials.RemoveAll(x => GetFountain(x.Name) is { } fountain && fountain.CurrentStep >= fountain.InvestmentSteps.Count);
            specialsTable.Clear();
            specials.ForEach(x => specialsTable[x.Name] = x);
            if (specials.Exists(static x => x.HasNotification))
                messenger.Send(new NotificationBubbleMessage(NotificationFlags.SpecialsClaim));
            await LoadTimedCumulativeBonusAsync();
            // Dots of shops on the specials' pages know only then what a trade costs.
            await shops.GetAllShopsAsync(networkRequestIgnoreCache: true);
            OnSpecialsUpdated?.Invoke();
        }
        catch (Exception e)
        {
            logger.LogException(e);
        }
        IsInitialized = true;
    }

    /// <summary>Keeps the existing records, which a page may be showing. What was paid stays paid, also when an older list comes late.</summary>
    private void KeepFountains(Dictionary<string, Fountain> news)
    {
        foreach (var (name, listed) in news)
        {
            if (fountains.TryAdd(name, listed))
                continue;
            var known = fountains[name];
            (known.InvestmentSteps, known.CurrentStep) = (listed.InvestmentSteps, Math.Max(known.CurrentStep, listed.CurrentStep));
        }
    }

    private List<SpecialDetail> KeepShowable(List<SpecialDetail> all)
    {
        var locations = assets.LoadResourceLocationsAsync(all.Select(static x => x.Template), MergeMode.Union, typeof(SceneObject));
        var known = (locations.Result ?? []).Select(static x => x.PrimaryKey).ToHashSet();
        assets.Release(locations);
        return all.FindAll(x => known.Contains(x.Template));
    }

    private async Task LoadTimedCumulativeBonusAsync()
    {
        var packages = await contentFiles.GetValidatedJson<Dictionary<string, TimedCumulativeBonusPackage>>(TimedCumulativeBonusPackageAddress)
            ?? throw new IOException($"{TimedCumulativeBonusPackageAddress} can't be had: without it there are no spins.");
        foreach (var (name, package) in packages)
            package.Name = name;
        timedPackagesDetails = packages.ToDictionary(static x => x.Key, x => new TimedCumulativeBonusPackageDetails(x.Value, this, answerOrder));
    }
}
