using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The player's saved teams: pages of line-ups, and which page serves which mode. The server's news keep them current; a screen edits copies
/// and hands them back to be saved.
/// </summary>
[GameService]
public sealed partial class TeamService : IGameEntryBeforeInitialization, IGameEntryStartAsync, IDisposable
{
    private readonly INetworkService networkService;
    private readonly IModelMultiContainerProvider cacheProvider;
    private readonly IncidentalService incidentalService;
    private readonly IMessenger messenger;
    private readonly ILogger logger;

    /// <summary>Saves take turns. Otherwise one would undo what another has changed meanwhile.</summary>
    private readonly FrameTaskSemaphoreSlim turn = new();

    /// <summary>Characters who have joined by themselves, and their page.</summary>
    private readonly List<(int Page, IReadOnlyList<string> Mobs)> joined = [];

    /// <summary>None before the game has begun: characters that are loaded until then aren't new.</summary>
    private HashSet<string>? knownMobs;
    private Task? ownFetch;
    private TaskCompletionSource<bool>? tutorialWait;

    public TeamService(
        PlayerProfile player, PlayerSave save, OwnedThings owned, INetworkService networkService,
        IModelMultiContainerProvider cacheProvider, IncidentalService incidentalService,
        IMessenger messenger, ILogger logger)
    {
        (Player, Save, Owned, this.networkService, this.cacheProvider) = (player, save, owned, networkService, cacheProvider);
        (this.incidentalService, this.messenger, this.logger) = (incidentalService, messenger, logger);
        SetPlatoonPageAndTypeFromResponseOrCreateEmptyDefault(null, null);
        incidentalService.RegisterListener(OnIncidentalsUpdated);
    }

    /// <summary>Raised when the server has sent teams.</summary>
    public event Action? PlatoonsChanged;

    public PlayerProfile Player { get; }
    public PlayerSave Save { get; }
    public OwnedThings Owned { get; }

    /// <summary>By number, 0 to 9.</summary>
    public Dictionary<int, PlatoonPage> PlatoonPages { get; set; } = [];
    public Dictionary<PlatoonType, int> PlatoonTypeToPage { get; set; } = [];

    /// <summary>False until the server has sent the teams. Until then all pages are empty, and must not be edited or saved.</summary>
    public bool IsInitialized { get; private set; }

    /// <summary>As many line-ups as all characters fill.</summary>
    public int CurrentPlatoonCount => LineupsFor(Owned.Monsters.Count);

    private int MainPageIndex => PageIndexOf(PlatoonType.Main);

    public void OnBeforeInitialize() { }

    public Task OnGameStartAsync()
    {
        knownMobs = [.. Owned.Monsters.Keys];
        UpdateNotificationBubbleAsync().Forget();
        return Task.CompletedTask;
    }

    public void Dispose() => incidentalService.UnregisterListener(OnIncidentalsUpdated);

    /// <summary>Asks the server for the teams unless they are known. A failure is shown to the player and leaves <see cref="IsInitialized"/> false.</summary>
    public Task InitializePlatoonsAsync()
    {
        if (IsInitialized)
            return Task.CompletedTask;
        if (ownFetch is not { IsCompleted: false })
            ownFetch = FetchOwnPlatoonsAsync();
        return ownFetch;
    }

    public Task<(int Index, PlatoonPage Page)> GetMainPlatoon() => GetPlatoonAsync(PlatoonType.Main);

    /// <summary>The page that fights for this purpose.</summary>
    public async Task<(int Index, PlatoonPage Page)> GetPlatoonAsync(PlatoonType type)
    {
        await InitializePlatoonsAsync();
        return (PageIndexOf(type), GetOrCreatePage(PageIndexOf(type)));
    }

    public async Task<int> GetMainPlatoonPageIndex()
    {
        await InitializePlatoonsAsync();
        return MainPageIndex;
    }

    public async Task<PlatoonPage?> GetPlatoonPageAsync(int index)
    {
        await InitializePlatoonsAsync();
        return PlatoonPages.GetValueOrDefault(index);
    }

    public async Task<Dictionary<int, string?>> GetPlatoonPageNamesAsync()
    {
        await InitializePlatoonsAsync();
        return PlatoonPages.ToDictionary(static x => x.Key, static x => x.Value.Name);
    }

    /// <summary>The line-ups of a mode's page. Empty ones are left out, so a place in the list is no number of a line-up.</summary>
    public async Task<List<PlatoonLineupInstanceDetails>> GetPlatoonsAsync(PlatoonType lineupType, int overridePlatoonRows)
    {
        await InitializePlatoonsAsync();
        var lineups = new List<PlatoonLineupInstanceDetails>();
        var platoons = PageFor(lineupType)?.Platoons ?? [];
        for (var i = 0; i < Math.Min(overridePlatoonRows, PlatoonUtility.Lineups); i++)
        {
            if (platoons.GetValueOrDefault(i) is not { Count: > 0 } platoon)
                continue;
            var lineup = CreateLineup(platoon, Player.Rank, FindOwn);
            lineup.UpdatePower();
            lineups.Add(lineup);
        }
        return lineups;
    }

    /// <summary>What these of the player's characters are worth together today.</summary>
    public long PowerOf(List<string> mobs)
    {
        var lineup = CreateLineup(new() { Mobs = mobs }, Player.Rank, FindOwn);
        lineup.UpdatePower();
        return lineup.Power;
    }

    /// <summary>All characters in a mode's line-ups, in order; none before the teams are loaded.</summary>
    /// <param name="overrideLength">Only so many; 0 for all.</param>
    public List<MonsterInstance> GetLineupMonsterInstances(PlatoonType lineupType, int overrideLength)
    {
        var mobs = (PageFor(lineupType)?.Platoons ?? []).OrderBy(static x => x.Key).SelectMany(static x => x.Value.Mobs ?? [])
            .Select(FindOwn).OfType<MonsterInstance>();
        return [.. overrideLength > 0 ? mobs.Take(overrideLength) : mobs];
    }

    public PlatoonPage GetOrCreatePage(int pageIndex)
    {
        if (!PlatoonPages.TryGetValue(pageIndex, out var page))
            PlatoonPages[pageIndex] = page = new();
        return page;
    }

    public bool OnMainTeam(string mob) => PageFor(PlatoonType.Main)?.Platoons?.Values.Any(x => x.Mobs?.Contains(mob) == true) == true;

    /// <summary>The pages to edit.</summary>
    public Dictionary<int, PlatoonPage> ClonePage() => Copy(PlatoonPages);

    public Dictionary<PlatoonType, int> ClonePlatoonTypeToPage() => new(PlatoonTypeToPage);

    /// <summary>The model to edit a page with. Line-ups beyond those that the player's characters can fill are shown unless they are empty.</summary>
    public TeamDetails CreateFromPage(PlatoonPage page, int pageIndex)
    {
        var spare = new Dictionary<string, MonsterInstanceDetails>();
        foreach (var instance in Owned.Monsters.Values)
        {
            var character = new MonsterInstanceDetails(Player.Rank, instance, cacheProvider);
            character.CacheAllSingletonsIfNeeded();
            spare[character.ModelType] = character;
        }

        var platoons = page.Platoons ?? [];
        var highestUsed = platoons.Where(static x => x.Value.Count > 0).Select(static x => x.Key).DefaultIfEmpty(-1).Max();
        var count = Math.Clamp(highestUsed + 1, LineupsFor(spare.Count), PlatoonUtility.Lineups);
        var team = new TeamDetails();
        team.SetLineups(Enumerable.Range(0, count)
            .Select(i => CreateLineup(platoons.GetValueOrDefault(i), Player.Rank, mob => spare.Remove(mob, out var found) ? found.Instance : null)));
        team.SetSubs(spare.Values.Order(MonsterInstanceDetails.CreateDefaultSorter()));
        team.SetPlatoonPage(page);
        return team;
    }

    public TeamDetails CreateEmpty() => new();

    public void SetPlatoonPageAndTypeFromResponseOrCreateEmptyDefault(Dictionary<int, PlatoonPage>? page, Dictionary<PlatoonType, int>? platoonTypeToPage)
    {
        PlatoonTypeToPage = platoonTypeToPage ?? new() { [PlatoonType.Main] = 0 };
        PlatoonPages = page ?? new() { [MainPageIndex] = new() { Platoons = [] } };
    }

    /// <summary>Ends with the next save: true when the teams are saved or nothing had changed.</summary>
    public Task<bool> TutorialWaitingForTeamManagementToBeDone()
    {
        if (tutorialWait is not { Task.IsCompleted: false })
            tutorialWait = new();
        return tutorialWait.Task;
    }

    /// <summary>Shows the red dot while a character could still join the main team.</summary>
    public async Task UpdateNotificationBubbleAsync()
    {
        await Wait.NextFrame();
        if (PageFor(PlatoonType.Main) is not { } page)
            return;
        var placed = page.Platoons?.Values.Sum(static x => x.Count) ?? 0;
        messenger.ShowDot(NotificationFlags.Platoons, placed < Math.Min(Owned.Monsters.Count, PlatoonUtility.Lineups * PlatoonUtility.Characters));
    }

    /// <summary>The next reader asks the server again.</summary>
    public void ResetCachedPlatoonsOnFailure() => IsInitialized = false;

    private static int LineupsFor(int characters) =>
        Math.Clamp((characters + PlatoonUtility.Characters - 1) / PlatoonUtility.Characters, 1, PlatoonUtility.Lineups);

    public static Dictionary<int, PlatoonPage> Copy(Dictionary<int, PlatoonPage> pages) =>
        pages.ToDictionary(static x => x.Key, static x => new PlatoonPage(x.Value));

    private int PageIndexOf(PlatoonType type) => PlatoonTypeToPage.PageOf(type);

    private PlatoonPage? PageFor(PlatoonType type) => PlatoonPages.GetValueOrDefault(PageIndexOf(type));

    private MonsterInstance? FindOwn(string mob) => Owned.Monsters.GetValueOrDefault(mob);

    private PlatoonLineupInstanceDetails CreateLineup(
        PlatoonDescription? platoon, int rank, Func<string, MonsterInstance?> find, Func<string, long?>? findPower = null)
    {
        var places = new MonsterInstanceDetails?[PlatoonUtility.Characters];
        var mobs = platoon?.Mobs ?? [];
        for (var i = 0; i < Math.Min(mobs.Count, places.Length); i++)
        {
            if (!string.IsNullOrEmpty(mobs[i]) && find(mobs[i]) is { } instance)
                places[i] = new(rank, instance, cacheProvider, null, findPower?.Invoke(mobs[i]));
        }
        return new(rank, cacheProvider) { Locked = platoon?.Lock ?? false, Instances = places };
    }

    private async Task FetchOwnPlatoonsAsync()
    {
        var response = await networkService.Do<GetPlatoonsRequest>().ResponseHandling(ResponseHandling.ShowError).FetchAsync<GetPlatoonsResponse>();
        if (response is { IsErroredOrMaintenance: false, PlatoonPages: { } pages, PlatoonTypeToPage: { } types })
            TakeIn(pages, types);
    }

    private void OnIncidentalsUpdated(GameResponse response)
    {
        if (Player.Uid is { } uid && response.Incidentals?.Mobs?.GetValueOrDefault(uid) is { } mobs)
        {
            UpdateNotificationBubbleAsync().Forget();
            // Whatever brings a new friend: invitations, letters, nights, events.
            if (knownMobs is not null && mobs.Keys.Where(knownMobs.Add).ToArray() is { Length: > 0 } arrived)
                AutoFillAsync(arrived).Forget();
        }
        if (response.Incidentals?.Platoons is not { } news)
            return;
        TakeIn(news.PlatoonPages, news.PlatoonTypeToPage);
        PlatoonsChanged?.Invoke();
    }

    private void TakeIn(Dictionary<int, PlatoonPage>? pages, Dictionary<PlatoonType, int>? types)
    {
        foreach (var (index, page) in pages ?? [])
            PlatoonPages[index] = page;
        foreach (var (type, index) in types ?? [])
            PlatoonTypeToPage[type] = index;
        IsInitialized |= pages is not null || types is not null;
        LetOwnTeamsStay();
    }
}
