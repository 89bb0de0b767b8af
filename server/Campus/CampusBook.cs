using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Data of a campus that the game doesn't get.</summary>
public sealed class CampusRecord
{
    /// <summary>The total level of all buildings for which a reward was claimed last.</summary>
    public int LastMilestone { get; set; }

    /// <summary>When the flying cat came last.</summary>
    public long CatSince { get; set; }

    public int CatTaps { get; set; }
}

/// <summary>One player's campus. Call <see cref="Save"/> after changes.</summary>
internal sealed partial class CampusBook
{
    private readonly Call call;
    private readonly Player player;
    private readonly Campus rules;
    private readonly ClientCampus campus;
    private readonly CampusRecord record;

    public CampusBook(Player player, Call call)
    {
        (this.call, this.player, rules) = (call, player, call.Content.Campus);
        campus = Find(player.Uid, call.World, call.Content, call.Now);
        campus.ConquestLevel = player.Record.TowerFloor;
        record = call.World.Get<CampusRecord>(player.Uid);
        SendGoneHome();
    }

    public ClientCampus Campus => campus;
    public CampusRecord Record => record;
    private CampusData Data => campus.Campus!;

    /// <summary>Creates the campus of a player who doesn't have one yet.</summary>
    public static ClientCampus Find(string uid, World world, WorldContent content, long now)
    {
        if (world.Find<ClientCampus>(uid) is { } campus)
            return campus;
        campus = Found(content.Start, content.Campus, now);
        world.Store(uid, campus);
        return campus;
    }

    public static ClientCampus Found(PlayerStart start, Campus rules, long now)
    {
        var campus = new ClientCampus
        {
            Capital = new float[ClientCampus.INDEXES_TO_TRACK],
            Inspiration = new float[ClientCampus.INDEXES_TO_TRACK],
            LastUpdateUTX = now,
            Campus = new()
            {
                Classrooms = [], Playrooms = [], Objects = [], Reports = [], CharacterConvoClaimed = [],
                CharacterConversations = [], LastFFMobs = []
            },
        };
        (campus.Capital[0], campus.Inspiration[0]) = (start.CampusCapital, start.CampusInspiration);
        foreach (var (name, level) in start.Campus)
            Add(name, level, campus.Campus, rules);
        return campus;
    }

    public void Save()
    {
        OfferTalks();
        call.World.Store(player.Uid, campus);
        call.World.Store(player.Uid, record);
    }

    /// <summary>Computes the campus until now, and pays what it has earned.</summary>
    public CampusTimePayout Advance()
    {
        var seconds = Math.Clamp(call.Now - campus.LastUpdateUTX, 0, CampusUtils.LONGEST_ABSENCE_SECONDS);
        // After the clock was set back, the campus goes on from now.
        if (seconds > 0 || campus.LastUpdateUTX - call.Now > Constants.SECONDS_IN_DAY)
            campus.LastUpdateUTX = call.Now;

        var from = call.Now - seconds;
        var shard = player.ProfileSeen.Shard;
        var payout = ClientCampus.AdvanceTime(
            seconds, seconds, campus.ConquestLevel, Data, rules, Seated(), null, false, false,
            ClientCampus.SecondsPerDay(seconds, call.Content.WeekdayOn(shard, from), call.Content.WeekdayOn(shard, call.Now),
                call.Content.NextDayOn(shard, from) - from),
            player.VipLevel, null);
        ClientCampus.AdvanceTimeAccessories(seconds, campus.ConquestLevel, Data, rules, payout, AccessoryNames());
        Receive(payout);
        return payout;
    }

    /// <summary>Whether the flying cat has come now.</summary>
    public bool SendCat()
    {
        if (call.Now - record.CatSince < CampusUtils.CAT_SPAWN_SECONDS && call.Now >= record.CatSince)
            return false;
        (record.CatSince, record.CatTaps) = (call.Now, 0);
        return true;
    }

    public CampusTimePayout TapCat()
    {
        if (record.CatTaps >= CampusUtils.CAT_TAPS_MAX)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        record.CatTaps++;
        player.Did(Deed.TouchCampusCat);
        var (capital, index) = ClientCampus.AdvanceTimeCapitalProduction(1, 0, campus.ConquestLevel, Data, rules, Seated(), null, false, false, true, null);
        var payout = new CampusTimePayout { Capital = capital, CapitalIndex = index, Inspiration = new float[ClientCampus.INDEXES_TO_TRACK], Payout = new() };
        Receive(payout);
        return payout;
    }

    public void Build(string name)
    {
        if (!rules.TryGetBuilding(name, out var building))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (!ClientCampus.CanBuild(campus.Capital!, campus.CapitalIndex, building, Data, rules, out var cost))
            throw new Refusal(cost.Index < 0 ? APIExceptionConstants.NOT_ALLOWED : APIExceptionConstants.NOT_ENOUGH_CURRENCY);
        ClientCampus.SpendCapitalInspiration(campus.Capital!, cost.Amount, cost.Index, campus.CapitalIndex);
        Add(name, 1, Data, rules);
        player.Did(Deed.BuildFacility);
    }

    /// <summary>
    /// Raises as many levels as can be paid. The game has computed them with a forecast, which may be slightly too high.
    /// </summary>
    public void Upgrade(Dictionary<string, int> levels)
    {
        var raised = 0;
        foreach (var (name, count) in levels)
        {
            if (count < 1)
                throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
            for (var i = 0; i < count && raised < CampusUtils.MOST_LEVELS_AT_ONCE; i++, raised++)
            {
                if (!ClientCampus.CanUpgrade(campus.Capital!, campus.CapitalIndex, campus.ConquestLevel, name, Data, rules, out var cost))
                    break;
                ClientCampus.SpendCapitalInspiration(campus.Capital!, cost.Amount, cost.Index, campus.CapitalIndex);
                Data.TryGetBuilt(name, out var building);
                building!.Level++;
            }
        }
        if (raised == 0)
            throw new Refusal(APIExceptionConstants.NOT_ENOUGH_CURRENCY);
        player.Did(Deed.RaiseFacility, raised);
    }

    public void WriteReports(Dictionary<string, int> levels)
    {
        var written = 0;
        foreach (var (name, count) in levels)
        {
            if (count < 1)
                throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
            if (Data.Reports!.GetValueOrDefault(name) is not { } report)
                throw new Refusal(APIExceptionConstants.NOT_FOUND);
            for (var i = 0; i < count && report.Level < CampusUtils.REPORT_MAX_LEVEL; i++, written++)
            {
                var cost = ClientCampus.LevelUpReportCost(name, Data, rules);
                if (!ClientCampus.CanAfford(campus.Inspiration!, campus.InspirationIndex, cost))
                    break;
                ClientCampus.SpendCapitalInspiration(campus.Inspiration!, cost.Amount, cost.Index, campus.InspirationIndex);
                report.Level++;
            }
        }
        if (written == 0)
            throw new Refusal(APIExceptionConstants.NOT_ENOUGH_CURRENCY);
        player.Did(Deed.RaiseReport, written);
    }

    /// <summary>Puts characters on seats. They leave their former ones.</summary>
    public void Seat(Dictionary<string, List<string>> assignments)
    {
        // JSON may contain null, whatever the type says.
        var seats = assignments.ToDictionary(x => x.Key, x => (x.Value ?? []).ToDictionary(CharacterOf));
        var seated = seats.Values.SelectMany(x => x.Keys).ToArray();
        if (seated.Distinct().Count() < seated.Length)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        foreach (var classroom in Data.Classrooms!.Values)
        {
            foreach (var character in seated)
                classroom.AssignedMobs?.Remove(character);
        }
        foreach (var (name, mobs) in seats)
        {
            if (Data.Classrooms.GetValueOrDefault(name) is not { } classroom)
                throw new Refusal(APIExceptionConstants.NOT_FOUND);
            if (mobs.Count > (CampusUtils.HasManySeats(campus.ConquestLevel) ? rules.Classrooms[name].MaxCharacters : 1))
                throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
            classroom.AssignedMobs = mobs;
        }
    }

    /// <summary>Pays all milestones that are reached.</summary>
    public PackagePayout ClaimMilestones()
    {
        var level = ClientCampus.TotalBuildingLevel(Data, rules);
        var reached = rules.CampusFacilityLevelMilestones.Where(x => x.Key > record.LastMilestone && x.Key <= level).ToArray();
        if (reached.Length == 0)
            throw new Refusal(APIExceptionConstants.MISSION_NOT_FINISHED);
        record.LastMilestone = reached[^1].Key;
        var payout = new PackagePayout();
        foreach (var (_, package) in reached)
            payout.AddPayout(call.Give(package));
        return payout;
    }

    /// <summary>Removes characters that the player no longer has from seats and camps.</summary>
    private void SendGoneHome()
    {
        foreach (var seats in Data.Classrooms!.Values.Select(static x => x.AssignedMobs).OfType<Dictionary<string, string>>())
        {
            foreach (var (character, mob) in seats.Where(x => !IsHere(x.Value)).ToArray())
                seats.Remove(character);
        }
        Data.LastFFMobs?.RemoveAll(x => !IsHere(x));

        bool IsHere(string mob) => call.World.See<MonsterInstance>(player.Uid, mob) is not null;
    }

    private static void Add(string name, int level, CampusData data, Campus rules)
    {
        if (rules.IsClassroom(name))
            data.Classrooms![name] = new() { Name = name, Level = level };
        else
            (rules.IsPlayroom(name) ? data.Playrooms : data.Objects)![name] = new() { Name = name, Level = level };
        foreach (var report in rules.Reports.Values.Where(x => x.Classroom == name))
            data.Reports![report.Name] = new() { Name = report.Name, Level = 1 };
    }

    private string CharacterOf(string mob) => Owned(mob).Monster!.CharacterName ?? throw new Refusal(APIExceptionConstants.NOT_ALLOWED);

    private MonsterInstance Owned(string mob)
    {
        var owned = call.World.Find<MonsterInstance>(player.Uid, mob) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
        owned.CacheAllSingletonsIfNeeded(call.Content.Catalogues);
        return owned;
    }

    private Dictionary<string, MonsterInstance> Seated() => ClientCampus.GetMobsFromClassrooms(Data).ToDictionary(x => x, Owned);

    private HashSet<string> AccessoryNames() => [.. call.Content.Catalogues.GetAll<Accessory>().Select(x => x.Name)];

    private void Receive(CampusTimePayout payout)
    {
        ClientCampus.AddToCapitalInspiration(campus.Capital!, campus.CapitalIndex, payout.Capital!, payout.CapitalIndex, out var index);
        campus.CapitalIndex = index;
        ClientCampus.AddToCapitalInspiration(campus.Inspiration!, campus.InspirationIndex, payout.Inspiration!, payout.InspirationIndex, out index);
        campus.InspirationIndex = index;
        player.Receive(payout.Payout!);
        if (payout.Xp == 0)
            return;
        player.Profile.Exp += payout.Xp;
        player.Save();
    }
}
