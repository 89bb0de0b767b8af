using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>What time brings: the forecast between two answers of the server, and what camps would pay.</summary>
public sealed partial class CampusService
{
    public float ClassroomRankXpProduction(CampusData? overrideData = null) =>
        (overrideData ?? State) is { } state ? ClientCampus.ClassroomRankXpProduction(campus, state) : 0;

    /// <summary>Experience for the rank in a second of a usual day: what the tower's floor brings, and the classrooms.</summary>
    /// <remarks>A world may add a bonus of its own to the player's data. This server never does, so the factor is 1.</remarks>
    public float XpPerSecond(long floor, CampusData? overrideData = null) =>
        (CampusUtils.XPProduction(floor) + ClassroomRankXpProduction(overrideData)) * (1 + player.XpBonus);

    /// <summary>Some days of the week bring more.</summary>
    public float XpFactorToday => CampusUtils.XPBoosterForDay(Today, isFastForward: false);

    /// <summary>In an hour of today.</summary>
    public long XpPerHourToday(long floor, CampusData? overrideData = null) => (long)(XpPerSecond(floor, overrideData) * 3600 * XpFactorToday);

    /// <summary>Of one classroom, ready to show.</summary>
    /// <param name="teachers">What those in it multiply its capital by.</param>
    public string EarningsOfClassroom(string classroom, int level, float teachers, long seconds)
    {
        if (State is not { } state)
            return "0";
        var (amounts, index) = ClientCampus.ClassroomCapital(classroom, level, seconds, teachers, state, campus);
        return CampusUtils.AmountArrayToFormattedString(amounts, index, capLowest: false);
    }

    /// <summary>What new teachers add to an hour of all classrooms together, ready to show. Null unless it is more.</summary>
    /// <param name="changes">How much each classroom gains or loses, as a part of what it earns without teachers.</param>
    public string? GainOfClassrooms(List<(CampusClassroomData Classroom, float Change)> changes)
    {
        if (State is not { } state || changes.Count == 0)
            return null;
        var earnings = changes.ConvertAll(x => ClientCampus.ClassroomCapital(x.Classroom.Name!, x.Classroom.Level, 3600, 1, state, campus));
        var top = earnings.Max(static x => x.TopIndex);
        var gain = changes.Zip(earnings,
            (x, earned) => x.Change * earned.Amounts.Select((y, slot) => y * Math.Pow(1000, earned.TopIndex - slot - top)).Sum()).Sum();
        return gain > 0 ? CampusUtils.AmountArrayToFormattedString([(float)gain, 0, 0], top, capLowest: false) : null;
    }

    /// <summary>Of one playroom, ready to show.</summary>
    public string EarningsOfPlayroom(string playroom, int level, long seconds)
    {
        var (amounts, index) =
            ClientCampus.AdvanceTimeInspirationProduction(seconds, new() { Playrooms = new() { [playroom] = new() { Level = level } } }, campus, null);
        return CampusUtils.AmountArrayToFormattedString(amounts, index, capLowest: false);
    }

    public long HoursForTicket(string ticket) => campus.FastForwardTickets[ticket].ResourceHours;

    public long MinutesForTicket(string ticket) => campus.FastForwardTickets[ticket].CapitalInspoMinutes;

    public int CampStonesUsageMax(int vipLevel) => Tables.AllowedFastForwardStoneUsages(vipLevel) + freeFF;

    public int CampStonesUsageRemaining(int vipLevel) => CampStonesUsageMax(vipLevel) - fFStonesToday - freeFFUsed;

    /// <summary>Free ones go first.</summary>
    public int CampStonesCost(int times) => Tables.FastForwardStonesCost(Math.Max(0, times - freeFF + freeFFUsed), fFStonesToday);

    /// <summary>The larger the campus, the longer until a visit is worth it.</summary>
    public bool ShouldShowAfkRewardIndicatorOnHomeScreen()
    {
        var needed = TotalBuildingLevel() switch
        {
            < 2000 => 1200,
            < 3000 => 2400,
            < 5000 => 3600,
            < 10000 => 7200,
            _ => 10800,
        };
        var isDue = data is not null && time.NowUTX - data.LastUpdateUTX >= needed;
        messenger.ShowDot(NotificationFlags.CampusAfk, isDue);
        return isDue;
    }

    /// <summary>Moves the state forward until the next answer replaces it.</summary>
    public CampusTimePayout AdvanceTimeLocal(long seconds)
    {
        if (data?.Campus is not { } state)
            return new();
        var shard = player.Shard;
        var days = ClientCampus.SecondsPerDay(seconds, shards.DayOnShardSecondsAgo(shard, seconds), Today,
            shards.SecondsUntilShardResetSecondsAgo(shard, seconds));
        var payout = ClientCampus.AdvanceTime(seconds, seconds, ConquestLevel, state, campus, Seated(state), null, false, false, days, player.VipLevel, null);
        ClientCampus.AddToCapitalInspiration(data.Capital!, data.CapitalIndex, payout.Capital!, payout.CapitalIndex, out var index);
        data.CapitalIndex = index;
        ClientCampus.AddToCapitalInspiration(data.Inspiration!, data.InspirationIndex, payout.Inspiration!, payout.InspirationIndex, out index);
        data.InspirationIndex = index;
        ClientCampus.AdvanceTimeAccessories(seconds, ConquestLevel, state, campus, payout, [.. accessories.AllModels().Select(static x => x.Name)]);
        messenger.Send(new CampusServiceMessage(IsInitialized));
        return payout;
    }

    /// <summary>Levels and seats only.</summary>
    public CampusData GetCloneData() => new()
    {
        Classrooms = State?.Classrooms?.ToDictionary(static x => x.Key,
            static x => new CampusClassroomData { Name = x.Key, Level = x.Value.Level, AssignedMobs = x.Value.AssignedMobs }) ?? [],
        Playrooms = Clone(State?.Playrooms),
        Objects = Clone(State?.Objects),
        Reports = State?.Reports?.ToDictionary(static x => x.Key, static x => new CampusReportData { Name = x.Key, Level = x.Value.Level }) ?? [],
    };

    /// <summary>Reckons on copies that are taken at once, so the work itself may go on on another thread.</summary>
    /// <param name="times">Minutes of each step.</param>
    public Func<CampusTimePayout> CalculateFastForwardPayout(List<int> times, List<MonsterInstance> ffInstances, bool usingGems)
    {
        var (copy, floor, today, vipLevel) = (GetCloneData(), ConquestLevel, Today, player.VipLevel);
        var seated = Seated(copy);
        if (seated is null)
        {
            foreach (var classroom in copy.Classrooms!.Values)
                classroom.AssignedMobs = null;
        }
        var (capital, capitalIndex, inspiration, inspirationIndex) = (Capital.ToArray(), CapitalIndex, Inspiration.ToArray(), InspirationIndex);
        return () => ClientCampus.CalculateFastForwardPayout(
            campus, copy, floor, seated ?? [], ffInstances, usingGems, capital, capitalIndex, inspiration, inspirationIndex, times, today, vipLevel);
    }

    /// <summary>Finds the characters in classrooms; null if one of them is no longer there.</summary>
    private Dictionary<string, MonsterInstance>? Seated(CampusData state) =>
        owned.FindMonsters(ClientCampus.GetMobsFromClassrooms(state), allowMissing: false, monsters);

    private static Dictionary<string, CampusBuildingData> Clone(Dictionary<string, CampusBuildingData>? buildings) =>
        buildings?.ToDictionary(static x => x.Key, static x => new CampusBuildingData { Name = x.Key, Level = x.Value.Level }) ?? [];
}
