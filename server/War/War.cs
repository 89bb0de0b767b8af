using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// One war between houses over castles. It has no clock of its own: each call first lets everything happen that has fallen due, in order of time. So
/// a late job, an order and a month without a server are handled alike.
/// </summary>
public sealed partial class War
{
    /// <summary>Delay between two castles in the same turn, so that their packets don't all come at once.</summary>
    private const int SecondsBetweenCastles = 12;

    /// <summary>Interval at which a war without players goes on.</summary>
    private const long SecondsUnseen = 1800;

    /// <summary>A war further ahead was stored before the clock was set back.</summary>
    private const int DaysAhead = 2;

    /// <summary>Changes that are older are not published one by one.</summary>
    private const long SecondsInTime = 3600;

    private readonly string instance;
    private readonly Call call;
    private readonly WarRules rules;
    private readonly WarCalendar calendar;
    private readonly WarBook book;
    private readonly WarNews news;

    /// <param name="stored">Null for a new war.</param>
    private War(string instance, Call call, WarBook? stored)
    {
        (this.instance, this.call) = (instance, call);
        rules = RulesOf(call.Content);
        calendar = WarCalendar.Of(instance, call.Content);
        book = stored ?? Found();
        // Older versions didn't note it, but listed everybody on the day at which they stopped.
        if (stored is { Listed: 0 })
            stored.Listed = stored.Morning;
        var isLate = call.Now - NextMoment() > SecondsInTime;
        news = new(instance, book, call, isLate ? Telling.Nothing : HasAudience ? Telling.Everything : Telling.Once);
    }

    private WarClient Client => book.Client;
    private bool IsCluster => ClusterUtility.IsCluster(instance);
    private long NextMorning => book.Morning + Constants.SECONDS_IN_DAY;
    private long FightsBegin => book.Morning + rules.PhaseStarts[WarPhase.FightPhase];

    /// <summary>True if players take part. Otherwise fights are decided by strength alone, and only the result is published.</summary>
    private bool HasAudience => book.People.Values.Any(x => !x.IsNeighbour);

    public static WarRules RulesOf(WorldContent content) => content.Once(x => x.Read<WarRules>("Server/War.json"));

    /// <summary>The war as it was stored; what has fallen due since hasn't happened yet.</summary>
    public static War? Find(string instance, Call call) => call.World.Find<WarBook>(instance) is { } stored ? new(instance, call, stored) : null;

    /// <summary>The stored war, or a new one. A war that is far ahead of the clock begins anew.</summary>
    public static War FindOrBegin(string instance, Call call)
    {
        var stored = call.World.Find<WarBook>(instance);
        if (stored is null || stored.Morning <= call.Now + DaysAhead * Constants.SECONDS_IN_DAY)
            return new(instance, call, stored);
        var war = new War(instance, call, null);
        war.Client.Version = stored.Client.Version + 2;
        return war;
    }

    /// <summary>Lets happen what has fallen due, at most until the next day of the war has begun. Missed days follow one by one.</summary>
    public void PlayOn()
    {
        var next = Client.State == WarPhase.NotRunning ? book.PhaseEnds : NextMorning;
        Advance(Math.Min(call.Now, next - 1));
        if (next <= call.Now && (calendar.PeriodAt(next) == book.Period || !IsAnotherGroupLate(next)))
            Advance(next);
    }

    /// <summary>Lets happen what has fallen due, for an order that comes after it. Only the war's own job begins a new day.</summary>
    /// <returns>True if anything has happened.</returns>
    public bool CatchUp() => Advance(Math.Min(call.Now, NextMorning - 1));

    /// <summary>
    /// Whoever begins a new war in a cluster ranks and pays for all its groups, and so waits until each has ended its last night. A group whose turn has failed
    /// comes back later, and holds nobody up.
    /// </summary>
    private bool IsAnotherGroupLate(long next)
    {
        var end = next - Constants.SECONDS_IN_DAY + rules.PhaseStarts[WarPhase.PostPhase];
        return IsCluster && call.World.Glance(() => ClusterWars.InstancesOf(WarConstants.ClusterFromInstance(instance), call)
            .Exists(x => x != instance && call.World.IsDue<WarTurn>(x, call.Now) && call.World.See<WarBook>(x)?.At < end));
    }

    /// <summary>Returns the record unchanged, if nothing has happened.</summary>
    public void PutBack() => call.World.PutBack(book);

    public void Save()
    {
        news.Save();
        GiveExperience();
        call.World.Store(instance, book);
        call.World.Plan<WarTurn>(instance, HasAudience ? NextMoment() : Math.Min(book.PhaseEnds, Math.Max(NextMoment(), call.Now + SecondsUnseen)));
    }

    /// <summary>Makes a new war. It begins with the running period, or with the first one after the opening.</summary>
    private WarBook Found()
    {
        var opens = IsCluster ? call.Content.Clusters[WarConstants.ClusterFromInstance(instance)].ClusterWarStart : call.Content.ClientConfig.ClientVersionUTX;
        var period = calendar.PeriodAt(Math.Max(opens, call.Now));
        if (calendar.StartOf(period) < opens)
            period++;
        var start = calendar.StartOf(period);
        var founded = new WarBook { Period = period - 1, Morning = start - Constants.SECONDS_IN_DAY, PhaseEnds = start, At = start - 1 };
        SetUpMap(founded, period);
        founded.Client.UtcTimeOfNextPhase = DateTime.UnixEpoch.AddSeconds(start).Ticks;
        return founded;
    }

    private void SetUpMap(WarBook on, long period)
    {
        var castles = WarMap.Create(IsCluster ? rules.ClusterCastlesByPoints : rules.CastlesByPoints);
        (on.Client.WarmapIndex, on.Cached.WarMapIndex) = ((int)(period % WarCalendar.Maps), (int)(period % WarCalendar.Maps));
        on.Cached.Castles = castles;
        on.Client.Castles = [.. castles.Keys.Select(x => new WarCastleInstanceClient { Name = x, AttackingPlatoons = [], DefendingPlatoons = [], Log = [] })];
    }

    private bool Advance(long until)
    {
        var hasHappened = false;
        while (NextMoment() is var moment && moment <= until)
        {
            (book.At, hasHappened) = (moment, true);
            if (moment >= book.PhaseEnds)
                BeginNextPhase();
            Take(book.Declarations, ChooseTarget);
            Take(book.Visits, Visit);
            for (var place = 0; place < Client.Castles!.Count; place++)
            {
                if (Client.State == WarPhase.FightPhase && CanFight(Client.Castles[place]) && TurnAfter(moment - 1, place) == moment)
                    Fight(Client.Castles[place]);
            }
            if (Client.State == WarPhase.FightPhase && moment / 3600 > book.ScoresToldAt / 3600)
                TellScores();
        }
        book.At = Math.Max(book.At, until);
        return hasHappened;
    }

    /// <summary>Time of the next event: a phase, a declaration, a visit or a fight.</summary>
    private long NextMoment()
    {
        var next = book.PhaseEnds;
        foreach (var moment in book.Declarations)
            next = Math.Min(next, moment.At);
        foreach (var moment in book.Visits)
            next = Math.Min(next, moment.At);
        for (var place = 0; place < Client.Castles!.Count && Client.State == WarPhase.FightPhase; place++)
        {
            var castle = Client.Castles[place];
            if (castle is { BeingAttackedBy: not null, AttackingPlatoons.Count: > 0 })
                next = Math.Min(next, TurnAfter(Math.Max(book.At, castle.ReconquerAt - 1), place));
        }
        return next;
    }

    private long TurnAfter(long time, int place)
    {
        var first = FightsBegin + place * SecondsBetweenCastles;
        return time < first ? first : first + ((time - first) / rules.SecondsPerFight + 1) * rules.SecondsPerFight;
    }

    private bool CanFight(WarCastleInstanceClient castle) =>
        castle is { BeingAttackedBy: not null, AttackingPlatoons.Count: > 0 } && book.At >= castle.ReconquerAt;

    private void Take(List<WarMoment> moments, Action<string> act)
    {
        foreach (var moment in moments.Where(x => x.At <= book.At).OrderBy(x => x.At).ToArray())
        {
            moments.Remove(moment);
            act(moment.Who);
        }
    }

    private void BeginNextPhase()
    {
        Client.State = Client.State switch
        {
            WarPhase.DayStartPhase => WarPhase.DeclarePhase,
            WarPhase.DeclarePhase => WarPhase.PreFightPhase,
            WarPhase.PreFightPhase => WarPhase.FightPhase,
            WarPhase.FightPhase => Client.Day < calendar.Days ? WarPhase.PostPhase : WarPhase.OverPhase,
            _ => WarPhase.DayStartPhase,
        };
        switch (Client.State)
        {
            case WarPhase.DayStartPhase: BeginDay(); break;
            case WarPhase.DeclarePhase: AskLeaders(); break;
            case WarPhase.PreFightPhase: CallTheWatch(); break;
            case WarPhase.FightPhase: ForgetLastNight(); break;
            case WarPhase.PostPhase or WarPhase.OverPhase: EndNight(); break;
        }
        book.PhaseEnds =
            book.Morning + (Client.State is WarPhase.PostPhase or WarPhase.OverPhase ? Constants.SECONDS_IN_DAY : rules.PhaseStarts[Client.State + 1]);
        Client.UtcTimeOfNextPhase = DateTime.UnixEpoch.AddSeconds(book.PhaseEnds).Ticks;
        WarNight.Note(instance, Client.State == WarPhase.FightPhase ? Client.AttacksRemainingByGuild!.Keys : [], call.World);
        news.Change();
        if (Client.State is WarPhase.DayStartPhase or WarPhase.PostPhase or WarPhase.OverPhase)
            TellScores();
    }

    /// <summary>What happened last night can be read and watched until the next fights begin: many players are never awake while the shard fights.</summary>
    private void ForgetLastNight()
    {
        foreach (var castle in Client.Castles!)
        {
            if (castle.NumReplays > 0)
                WarReplays.Drop(instance, castle, call);
            (castle.NumReplays, castle.Log) = (0, []);
        }
    }

    /// <summary>Begins a day of the war: all teams leave the castles, which keep their owners.</summary>
    private void BeginDay()
    {
        book.Morning = book.PhaseEnds;
        if (calendar.PeriodAt(book.Morning) != book.Period)
            BeginPeriod();
        foreach (var castle in Client.Castles!)
        {
            (castle.BeingAttackedBy, castle.PreviousOwner, castle.ReconquerAt, castle.LastBattle) = (null, null, 0, null);
            (castle.AttackingPlatoons, castle.DefendingPlatoons) = ([], []);
        }
        Client.Day = book.Cached.Day = book.Cosmetics.Day = (int)((book.Morning - calendar.StartOf(book.Period)) / Constants.SECONDS_IN_DAY) + 1;
        foreach (var (team, wins) in book.Wins.ToArray())
            book.Wins[team] = (int)(wins * rules.TirednessKept);
        // While missed days are played, houses and teams stay the same.
        if (call.Now - book.Morning < Constants.SECONDS_IN_DAY || Client.Day == 1 || book.People.Count == 0)
            Muster();
        foreach (var team in Client.PlatoonInstances!.Values)
            (team.InCastle, team.Deaths, team.Kills, team.Battles) = (null, 0, 0, 0);
        foreach (var castle in Client.Castles.Where(x => x.Owner is not null && !Client.AttacksRemainingByGuild!.ContainsKey(x.Owner)))
            castle.Owner = null;
        foreach (var person in book.People.Values)
            person.HasOrdered = false;
        WakeHouses();
    }

    private void BeginPeriod()
    {
        var period = calendar.PeriodAt(book.Morning);
        var listed = WarCalendar.FirstListedWith(calendar.PeriodAt(call.Now));
        if (period < listed)
            (period, book.Morning) = (listed, calendar.StartOf(listed));
        if (IsCluster)
            ClusterWars.Deal(WarConstants.ClusterFromInstance(instance), period, book.Morning, call);
        if (WarCalendar.FirstListedWith(period) != WarCalendar.FirstListedWith(book.Period))
            ForgetOldWars();
        book.Period = period;
        book.Wins.Clear();
        // The next map's castles have the same names.
        ForgetLastNight();
        SetUpMap(book, period);
        book.Cached.FinalStanding = null;
        book.Cached.WarEndUTC = calendar.StartOf(period + 1) - Constants.SECONDS_IN_DAY + rules.PhaseStarts[WarPhase.PostPhase];
        foreach (var house in book.Houses.Values)
            house.Score = 0;
        foreach (var person in book.People.Values)
            (person.FightsFor, person.DaysPlayed) = (null, 0);
    }

    /// <summary>Removes houses that no longer exist together with the old scores for which they were listed.</summary>
    private void ForgetOldWars()
    {
        book.Cached.PreviousScores = null;
        foreach (var gid in book.Houses.Keys.Where(x => !Client.AttacksRemainingByGuild!.ContainsKey(x)).ToArray())
        {
            book.Houses.Remove(gid);
            book.Cosmetics.Guilds!.Remove(gid);
        }
    }

    private void EndNight()
    {
        foreach (var castle in Client.Castles!)
        {
            if (castle is { BeingAttackedBy: not null, Owner: not null, LastBattle: null, Log.Count: 0, AttackingPlatoons.Count: 0 })
                castle.Log = [castle.DefendingPlatoons is [var first, ..] ? ["WarDefendedAgainstEmptyFormat", OwnerOf(first)] : ["WarNobodyCame"]];
            if (castle.Owner is { } owner && book.Houses.TryGetValue(owner, out var house))
                house.Score += (ulong)(rules.ScorePerPointAndDay * book.Cached.Castles![castle.Name].Points);
        }
        PayForCastles();
        ThankPlayers();
        foreach (var person in book.People.Values.Where(x => x.HasOrdered))
            person.DaysPlayed++;
        if (Client.State != WarPhase.OverPhase)
            return;
        var standing = Ranking();
        book.LastRanking = standing;
        book.Cached.FinalStanding = [.. standing.Select(x => new WarScore { Gid = x, Score = book.Houses[x].Score })];
        (book.Cached.PreviousScores ??= [])[book.Cached.WarMapIndex] = book.Cached.FinalStanding;
        // A house that has closed without a single point isn't ranked any more, and comes last.
        if (!IsCluster)
            PayForTheWar(book, x => standing.IndexOf(x) is >= 0 and var place ? place : standing.Count, call);
    }

    private void TellScores()
    {
        book.ScoresToldAt = book.At;
        book.Cached.Scores = [.. Ranking().Select(x => new WarScore { Gid = x, Score = book.Houses[x].Score })];
        news.ChangeCache();
    }

    /// <summary>The houses of this war by score, then by number of castles, then by age.</summary>
    private List<string> Ranking()
    {
        var held = Client.Castles!.Where(x => x.Owner is not null).CountBy(x => x.Owner!).ToDictionary();
        return [.. book.Houses.Where(x => x.Value.Score > 0 || Client.AttacksRemainingByGuild!.ContainsKey(x.Key)).OrderByDescending(x => x.Value.Score)
            .ThenByDescending(x => held.GetValueOrDefault(x.Key)).ThenBy(x => x.Value.Since).Select(x => x.Key)];
    }

    internal static string OwnerOf(string team) => team[..team.IndexOf('-', StringComparison.Ordinal)];

    private string? HouseOf(string team) => book.Cosmetics.Users!.GetValueOrDefault(OwnerOf(team))?.Gid;
}
