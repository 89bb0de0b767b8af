/*
 * Keeps the campus catalogue and the state from the server, and turns each answer into new state,
 * notification dots and a message to the screens. The catalogue is fetched at initialization.
 * Answers come in through ReceiveCampusData; those that arrive before OnGameStartAsync wait in
 * early and are taken in then. Afterwards a campus answer goes through TakeIn, while another
 * response can only replace the funds. Prices, milestones and forecasts read these same fields,
 * and AdvanceTimeLocal moves the same data forward between answers.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>
/// The game's view of the campus: what can be built, and the state that the server sent last. It asks for nothing by itself; screens do,
/// and every answer passes through here first. Whatever is asked before there is a state has its "missing" value.
/// </summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameService]
public sealed partial class CampusService : IGameEntryPointInitializerAsync, IGameEntryStartAsync, ICampusAccess, IDisposable
{
    /// <summary>Seconds for which a flying cat waits for a player who comes back to the campus.</summary>
    private const int CAT_LINGER_TIME = 30;

    private const int MilestonesShown = 3;

    /// <summary>
    /// Amount and index of a price that doesn't exist. Callers test the index, since a real one is
    /// 0 or more.
    /// </summary>
    private static readonly (float, int) missingCost = (-1, -1);

    private readonly JsonInvalidationService content;
    private readonly IncidentalService incidentals;
    private readonly PlayerProfile player;
    private readonly OwnedThings owned;
    private readonly EventsService events;
    private readonly ShardService shards;
    private readonly TimeService time;
    private readonly IMessenger messenger;
    private readonly CharacterService characters;
    private readonly IModelContainerProviderEnumerable<Accessory> accessories;
    private readonly IModelContainerProvider<Monster> monsters;
    private Campus campus = new();
    private ClientCampus? data;
    /// <summary>
    /// The highest milestone level already paid out. It only rises, and both the next rewards and
    /// the progress towards them are counted from it.
    /// </summary>
    private int lastMilestonePayoutLevel;
    private int fFTicketsToday;
    private int fFStonesToday;
    /// <summary>
    /// When the counts of tickets and stones used today run out; 0 until an answer has brought
    /// both.
    /// </summary>
    private long fFRefreshTime;
    private int freeFF;
    private int freeFFUsed;
    private long lastCatSpawnTime;
    private bool catTappedSinceSpawn;
    private bool isReady;

    /// <summary>The login asks for the campus before there are catalogues, shards and people to reckon with.</summary>
    private CampusResponse? early;

    public CampusService(
        CampusStatBonusProvider statBonus, JsonInvalidationService content, IncidentalService incidentals,
        PlayerProfile player, OwnedThings owned, EventsService events,
        IModelContainerProviderEnumerable<Accessory> accessories, ShardService shards, TimeService time, IMessenger messenger, CharacterService characters,
        IModelContainerProvider<Monster> monsters)
    {
        (this.content, this.incidentals, this.player, this.owned, this.events, this.accessories) = (content, incidentals, player, owned, events, accessories);
        (this.shards, this.time, this.messenger, this.characters, this.monsters) = (shards, time, messenger, characters, monsters);
        // Listening starts here, before the catalogue is loaded, so that no early answer is
        // missed. ReceiveCampusData must therefore cope with being called before the game starts.
        incidentals.RegisterListener(ReceiveCampusData);
        events.AddListener(UpdateConquestTowerFloor);
        statBonus.StatBonusHandler = () => GetCampusStatBonus();
    }

    public bool IsInitialized => data is not null;
    public Campus Content => campus;
    public CampusData? State => data?.Campus;
    /// <summary>
    /// Before there is a state this is a new array of zeros at each call, so writing to it changes
    /// nothing. Work on another thread needs a copy, as CalculateFastForwardPayout takes one.
    /// </summary>
    public float[] Capital => data?.Capital ?? new float[ClientCampus.INDEXES_TO_TRACK];
    public int CapitalIndex => data?.CapitalIndex ?? 0;
    public float[] Inspiration => data?.Inspiration ?? new float[ClientCampus.INDEXES_TO_TRACK];
    public int InspirationIndex => data?.InspirationIndex ?? 0;
    public long ConquestLevel => data?.ConquestLevel ?? 0;
    public bool CanAssignMultipleCharactersToClassrooms => CampusUtils.HasManySeats(ConquestLevel);
    public int CampTicketsUsageRemaining => CampusUtils.MaxFFTicketsForDay(Today) - fFTicketsToday;

    public List<string> LastFFMobs => State?.LastFFMobs ?? [];
    public List<CampusCampaign> Campaigns => campus.Campaigns;
    public List<CampusCampaign> ActiveCampaigns => campus.Campaigns.FindAll(x => x.IsActive(Today));
    /// <summary>
    /// A cat that came at second 1000 lingers through 1029 and is gone at 1030. A tap ends it
    /// sooner, until the next one is spawned.
    /// </summary>
    public bool CanSpawnLingeringCat => !catTappedSinceSpawn && time.NowUTX - lastCatSpawnTime < CAT_LINGER_TIME;
    public bool ShouldShowEarningsPopup => data is not null && time.NowUTX - data.LastUpdateUTX > 29;
    public DayOfWeek Today => shards.DayOnShard(player.Shard);

    public IEnumerable<CampusClassroom> AllClassrooms => campus.Classrooms.Values;
    public IEnumerable<CampusPlayroom> AllPlayrooms => campus.Playrooms.Values;
    public IEnumerable<CampusObject> AllObjects => campus.Objects.Values;
    public IEnumerable<CampusReport> AllReports => campus.Reports.Values;
    /// <summary>
    /// Reports are left out: they aren't built but levelled with inspiration, and have checks of
    /// their own.
    /// </summary>
    public IEnumerable<CampusBuilding> AllBuildings => [.. campus.Classrooms.Values, .. campus.Playrooms.Values, .. campus.Objects.Values];
    public IEnumerable<CampusClassroomData> AllClassroomData => State?.Classrooms?.Values.AsEnumerable() ?? [];
    public IEnumerable<CampusBuildingData> AllPlayroomData => State?.Playrooms?.Values.AsEnumerable() ?? [];
    public IEnumerable<CampusBuildingData> AllObjectData => State?.Objects?.Values.AsEnumerable() ?? [];
    public IEnumerable<CampusReportData> AllReportData => State?.Reports?.Values.AsEnumerable() ?? [];

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        // Without the catalogue nothing can be priced or looked up, so a failed fetch stops the
        // start instead of leaving the empty one in place.
        campus = await content.GetValidatedJson<Campus>(Campus.FileName) ?? throw new IOException($"Failed to fetch {Campus.FileName}");
        campus.NameRecords();
    }

    public Task OnGameStartAsync()
    {
        // Must be set before the call below, which would otherwise only store the early answer
        // again. If none came, null is passed and ignored.
        isReady = true;
        ReceiveCampusData(early);
        return Task.CompletedTask;
    }

    public void Dispose()
    {
        incidentals.UnregisterListener(ReceiveCampusData);
        events.RemoveListener(UpdateConquestTowerFloor);
    }

    /// <summary>
    /// Never lowers the floor: with 120 known, a late response that says 118 leaves 120. Without a
    /// state there is nothing to raise, and the floor comes with the first campus answer.
    /// </summary>
    public void UpdateConquestTowerFloor(EventsServiceResponse response)
    {
        if (data is not null)
            data.ConquestLevel = Math.Max(data.ConquestLevel, response.ConquestFloor);
    }

    public void MarkCatAsTapped() => catTappedSinceSpawn = true;

    public void ReceiveCampusData(GameResponse? response)
    {
        if (response is null)
            return;
        if (!isReady)
        {
            // Only the latest campus answer is kept. Other responses leave it as it is, and funds
            // they bring are dropped, as there is no state to put them in.
            early = response as CampusResponse ?? early;
            return;
        }
        // Each amount array is replaced together with its index, because the numbers mean nothing
        // without the letter they start from. A response with only one of the two currencies, or
        // one that comes before any state, changes nothing and sends no message.
        if (response is CampusResponse answer)
            TakeIn(answer);
        else if (response.Incidentals?.CampusCurrency is { Capital: not null, Inspiration: not null } currency && data is not null)
            (data.Capital, data.CapitalIndex, data.Inspiration, data.InspirationIndex) = (currency.Capital, currency.CapitalIndex,
                currency.Inspiration, currency.InspirationIndex);
        else
            return;
        // The dots are reckoned from the fields, so they come after the new state is in; the
        // message comes last, when listeners can read all of it.
        UpdateDots();
        messenger.Send(new CampusServiceMessage(IsInitialized));
    }

    private void TakeIn(CampusResponse answer)
    {
        var now = shards.UtxTimeOnShard(player.Shard);
        // Past the reset of the player's shard, yesterday's counts are cleared. This has to come
        // before the answer's own counts are read, or it would wipe them out.
        if (fFRefreshTime != 0 && now >= fFRefreshTime)
            (fFTicketsToday, fFStonesToday, fFRefreshTime) = (0, 0, shards.UtxOfNextShardReset(player.Shard));
        if (answer.Campus is { } newer)
        {
            // A later answer has brought the funds already.
            if (newer.Capital is null && data is { } known)
                (newer.Capital, newer.CapitalIndex, newer.Inspiration, newer.InspirationIndex) = (known.Capital,
                    known.CapitalIndex, known.Inspiration, known.InspirationIndex);
            // Replaces the whole state, including what AdvanceTimeLocal had forecast. An answer
            // without a campus leaves the old state and goes on to the counts below.
            data = WithNames(newer);
        }
        // A count that the answer leaves out keeps its value, which is 0 if the reset has just
        // passed.
        fFTicketsToday = answer.FFTicketsToday ?? fFTicketsToday;
        fFStonesToday = answer.FFStonesToday ?? fFStonesToday;
        // Only an answer with both counts is a full picture of today, so only then is the next
        // reset set as their end.
        if (answer is { FFTicketsToday: not null, FFStonesToday: not null })
            fFRefreshTime = shards.UtxOfNextShardReset(player.Shard);
        // An answer that is overtaken by a newer one can't bring a paid milestone back as
        // unclaimed.
        lastMilestonePayoutLevel = Math.Max(lastMilestonePayoutLevel, answer.LastLevelMilestonePayout);
        if (answer.CatWasSpawned)
            (lastCatSpawnTime, catTappedSinceSpawn) = (time.NowUTX, false);
        (freeFF, freeFFUsed) = (answer.FreeFFTotal, answer.FreeFFUsed);
    }

    /// <summary>The server may leave names out, since they are the keys.</summary>
    private static ClientCampus WithNames(ClientCampus campus)
    {
        foreach (var (name, record) in campus.Campus?.Classrooms ?? []) record.Name = name;
        foreach (var (name, record) in campus.Campus?.Playrooms ?? []) record.Name = name;
        foreach (var (name, record) in campus.Campus?.Objects ?? []) record.Name = name;
        foreach (var (name, record) in campus.Campus?.Reports ?? []) record.Name = name;
        return campus;
    }

    /// <summary>
    /// Sends every dot anew, switched on or off, so a dot goes out as soon as its reason is gone.
    /// </summary>
    private void UpdateDots()
    {
        // Lit only when the next camp is free, not merely affordable. With 2 free uses and 1
        // spent, CampStonesCost(1) prices Max(0, 1 - 2 + 1) = 0 paid uses; once both are spent it
        // prices 1.
        messenger.ShowDot(NotificationFlags.FreeCamp,
            ConquestLevel >= CampusUtils.FIRST_CAMP_FLOOR && CampStonesCost(1) == 0 && CampStonesUsageRemaining(player.VipLevel) >= 1);
        messenger.ShowDot(NotificationFlags.CampusReport, CanUpgradeAnyReport());
        messenger.ShowDot(NotificationFlags.CampusBuild, CanBuildAny());
        messenger.ShowDot(NotificationFlags.CampusAssign, CanAssignCharacters());
        messenger.ShowDot(NotificationFlags.CampusMilestone, ProgressToNextMilestonePayout() >= 1);
    }
}
