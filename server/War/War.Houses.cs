using Duskmere;

namespace Nightlore.Server;

/// <summary>How houses decide without players: which castles they declare on and where neighbours send their teams.</summary>
public sealed partial class War
{
    private const long SecondsAround = 3 * Constants.SECONDS_IN_DAY;
    private const long SecondsUntilMatesDeclare = 11 * 3600;

    /// <summary>Neighbours wait so long with the first declaration if a player leads their house.</summary>
    private const long SecondsUntilAfternoon = 8 * 3600;
    private const int MostAttackers = 99;
    private const int MostDefenders = 200;
    private const double GrudgeKept = 0.6;

    /// <summary>Share by which a house's mood moves towards its goal each night, besides a little chance.</summary>
    private const double MoodChange = 0.35;
    private const double MoodWhim = 0.08;

    /// <summary>Total power of each house's teams; worked out when first needed.</summary>
    private Dictionary<string, double>? strengths;

    /// <summary>
    /// Begins the houses' day: their moods, their declarations, and when neighbours will declare. Leading houses get lazy,
    /// and the eight best of yesterday declare twice.
    /// </summary>
    private void WakeHouses()
    {
        var houses = Client.AttacksRemainingByGuild!.Keys.ToArray();
        var ranking = Client.Day == 1 ? book.LastRanking : Ranking();
        call.Chance.Shuffle(houses);
        foreach (var gid in houses)
        {
            var house = book.Houses[gid];
            foreach (var foe in house.Grudges.Keys.ToArray())
                house.Grudges[foe] *= GrudgeKept;
            var place = ranking.IndexOf(gid) is >= 0 and var found && ranking.Count > 1 ? found / (ranking.Count - 1.0) : 0.5;
            var wish = rules.Mood.Least + (rules.Mood.Most - rules.Mood.Least) * (0.25 + 0.75 * place);
            house.Mood = Math.Clamp(house.Mood + MoodChange * (wish - house.Mood) + Draw(-MoodWhim, MoodWhim), rules.Mood.Least, rules.Mood.Most);
            (house.IsCalled, house.LinesToday) = (false, 0);
        }

        // The first day has no ranking yet.
        var top = Client.Day == 1 ? houses.OrderByDescending(x => book.Houses[x].HasPlayer) : houses.OrderBy(ranking.IndexOf);
        book.Cached.TodaysTopGuilds = [.. top.Take(8)];
        (book.Declarations, book.Visits) = ([], []);
        var (first, last) = (rules.PhaseStarts[WarPhase.DeclarePhase], rules.PhaseStarts[WarPhase.PreFightPhase]);
        foreach (var gid in houses)
        {
            var attacks = Client.AttacksRemainingByGuild[gid] = Tables.MaxWarAttacks(instance, book.Cached.TodaysTopGuilds.IndexOf(gid));
            // A house without a castle must declare early, before all small castles are taken.
            var isInNeed = Client.Castles!.All(x => x.Owner != gid);
            for (var i = 0; i < attacks; i++)
            {
                var (from, to) = !book.Houses[gid].HasPlayer ? (first, last)
                    // Players who come in the evening should find a fight, and by then all castles are taken. So neighbours declare before.
                    : i == 0 ? (LeaderOf(gid) is null ? first : SecondsUntilAfternoon, isInNeed ? SecondsUntilMatesDeclare : last)
                    : (SecondsUntilMatesDeclare, last);
                book.Declarations.Add(new(book.Morning + (long)Draw(from, to), gid));
            }
        }
    }

    /// <summary>Name of the player who leads the house; null if only neighbours do.</summary>
    private string? LeaderOf(string house) =>
        book.Cosmetics.Users!.Where(x => x.Value.Gid == house && x.Value.Role <= GuildRole.Master && book.People.GetValueOrDefault(x.Key) is { IsAround: true })
            .OrderBy(static x => x.Value.Role).FirstOrDefault().Value?.Name;

    /// <summary>
    /// Lets neighbours ask the leading player for a target before they choose one. A war that makes up for the day doesn't ask once it is too late,
    /// and one war's question a day is enough.
    /// </summary>
    private void AskLeaders()
    {
        if (IsCluster || call.Now >= book.Morning + rules.PhaseStarts[WarPhase.PreFightPhase])
            return;
        foreach (var (gid, attacks) in Client.AttacksRemainingByGuild!)
        {
            if (attacks > 0 && LeaderOf(gid) is { } name)
                Chat("War.Ask", gid, new() { ["name"] = name });
        }
    }

    private bool MayDeclare(string house, WarCastleInstanceClient castle) =>
        castle.BeingAttackedBy is null && WarOrders.MayDeclareOn(PlaceOf(castle), [.. Client.Castles!.Where(x => x.Owner == house).Select(PlaceOf)]);

    private WarCastle PlaceOf(WarCastleInstanceClient castle) => book.Cached.Castles![castle.Name];

    /// <summary>Declares on the castle that is worth most to the house, if one is worth an attack.</summary>
    private void ChooseTarget(string house)
    {
        if (Client.State != WarPhase.DeclarePhase || Client.AttacksRemainingByGuild!.GetValueOrDefault(house) == 0)
            return;
        var kept = KeptForOthers(house);
        var options = Client.Castles!.Where(x => MayDeclare(house, x) && !kept.Contains(x)).Select(x => (Castle: x, Worth: WorthOf(x, house))).ToArray();
        if (options.Length == 0)
            return;
        var best = options.MaxBy(x => x.Worth);
        if (best.Worth > rules.Targets.Least || Client.Castles!.All(x => x.Owner != house))
            BeginAttack(house, best.Castle);
    }

    /// <summary>
    /// Castles that neighbours leave alone: on a war's first day, the last free ones are kept for houses with players that have none yet.
    /// </summary>
    private WarCastleInstanceClient[] KeptForOthers(string house)
    {
        string[] late = [.. Client.AttacksRemainingByGuild!.Where(x => x.Value > 0 && book.Houses[x.Key].HasPlayer).Select(static x => x.Key)
            .Where(x => Client.Castles!.All(y => y.Owner != x && y.BeingAttackedBy != x))];
        if (late.Length == 0 || late.Contains(house))
            return [];
        var open = Client.Castles!.Where(x => MayDeclare(late[0], x)).ToArray();
        return open.Length <= late.Length ? open : [];
    }

    private void BeginAttack(string house, WarCastleInstanceClient castle)
    {
        castle.BeingAttackedBy = house;
        Client.AttacksRemainingByGuild![house]--;
        ChatAbout(castle, "War.Declared", house);
        news.Change();
    }

    private double WorthOf(WarCastleInstanceClient castle, string house)
    {
        var targets = rules.Targets;
        var worth = PointsOf(castle) + Draw(0, targets.Whim);
        if (castle.Owner is not { } owner)
            return worth + targets.Free;
        var theirs = Client.Castles!.Where(x => x.Owner == owner).ToArray();
        var spread = (1.0 + theirs.Length + theirs.Count(x => x.BeingAttackedBy is not null)) / 2;
        var ease = Math.Log(StrengthOf(house) / StrengthOf(owner) * spread);
        var grudge = book.Houses[house].Grudges.GetValueOrDefault(owner);
        return worth + Math.Clamp(ease, -1, 1) + targets.Grudge * grudge + (owner == Leader() ? targets.Leader : 0)
            - (theirs.Length == 1 && grudge < 0.5 ? targets.OnlyCastle : 0);
    }

    private double StrengthOf(string house)
    {
        strengths ??= book.Cached.Platoons!.GroupBy(x => HouseOf(x.Key) ?? "").ToDictionary(x => x.Key, x => x.Sum(team => (double)team.Value.TotalPower));
        return Math.Max(1, strengths.GetValueOrDefault(house)) * book.Houses[house].Mood;
    }

    /// <summary>The leading house; on the first two days, the winner of the last war.</summary>
    private string? Leader() => Client.Day <= 2 && book.LastRanking.Count > 0 ? book.LastRanking[0] : Ranking().FirstOrDefault();

    /// <summary>
    /// Lets tonight's neighbours send all but their best teams to defend, and plans their visits during the fights.
    /// Teams of players are sent by the players only.
    /// </summary>
    private void CallTheWatch()
    {
        foreach (var (uid, person) in book.People)
        {
            if (!person.IsNeighbour || book.Cosmetics.Users!.GetValueOrDefault(uid)?.Gid is not { } gid || !book.Houses.TryGetValue(gid, out var house))
                continue;
            var share = house.IsCalled ? house.Mood + rules.Mood.Calls * (1 - house.Mood) : house.Mood;
            if (Draw() >= share)
                continue;
            Send(TeamsOf(uid).Skip(1), gid);
            var first = FightsBegin + call.Chance.Next(9000);
            book.Visits.Add(new(first, uid));
            book.Visits.Add(new(first + call.Chance.Next(2700, 9000), uid));
        }
    }

    private void Visit(string uid)
    {
        if (book.Cosmetics.Users!.GetValueOrDefault(uid)?.Gid is { } house && Send(TeamsOf(uid), house))
            news.Change();
    }

    /// <summary>The person's teams, the strongest first.</summary>
    private List<string> TeamsOf(string uid) =>
        [.. Enumerable.Range(0, Constants.PLATOONS_WAR_SIZE).Select(x => $"{uid}-{x}").Where(book.Cached.Platoons!.ContainsKey)
            .OrderByDescending(x => book.Cached.Platoons![x].TotalPower)];

    /// <summary>Sends free teams to the castles that need them most.</summary>
    private bool Send(IEnumerable<string> teams, string house)
    {
        var isAnySent = false;
        foreach (var team in teams.Where(
            x => Client.PlatoonInstances![x] is { InCastle: null, Remaining: > 0 } && book.Cached.Platoons![x].Mobs is { Count: > 0 }))
        {
            var best = Client.Castles!.Select(x => (Castle: x, Need: NeedFor(team, house, x) * Draw(0.6, 1.4))).MaxBy(x => x.Need);
            if (best.Need <= 0)
                continue;
            Enter(team, best.Castle, isAttacking: best.Castle.Owner != house);
            isAnySent = true;
        }
        return isAnySent;
    }

    /// <summary>
    /// How much a castle needs this team: most where both sides are equal, least where one has won. A team that can't beat the first enemy counts half.
    /// </summary>
    private double NeedFor(string team, string house, WarCastleInstanceClient castle)
    {
        var isHome = castle.Owner == house;
        if (isHome ? castle.BeingAttackedBy is null || castle.DefendingPlatoons!.Count >= MostDefenders : !MayAttack(house, castle))
            return 0;
        var (theirs, ours) = isHome ? (castle.AttackingPlatoons!, castle.DefendingPlatoons!) : (castle.DefendingPlatoons!, castle.AttackingPlatoons!);
        var power = PowerOf(team);
        var need = (PointsOf(castle) + (isHome ? rules.Targets.Home : 0)) * Math.Min(1, Math.Max(theirs.Sum(PowerOf), power) / (ours.Sum(PowerOf) + power));
        return theirs.Count > 0 && power < 0.9 * PowerOf(theirs[0]) ? need / 2 : need;
    }

    private bool MayAttack(string house, WarCastleInstanceClient castle) =>
        Client.State == WarPhase.FightPhase && castle.BeingAttackedBy == house && castle.ReconquerAt <= book.At
            && castle.AttackingPlatoons!.Count < MostAttackers;

    private void Enter(string team, WarCastleInstanceClient castle, bool isAttacking)
    {
        (isAttacking ? castle.AttackingPlatoons : castle.DefendingPlatoons)!.Add(team);
        var entered = Client.PlatoonInstances![team];
        (entered.InCastle, entered.Kills, entered.Battles) = (castle.Name, 0, 0);
    }
}
