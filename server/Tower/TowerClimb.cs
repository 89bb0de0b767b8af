/*
 * Keeps what a player has beaten in the tower and runs the actions there. Describe reports the
 * state, Challenge fights the next floor, Finish records a stage played in the game, and
 * Investigate collects finds from beaten floors. The highest beaten floor is in player.Record,
 * while this object holds the day of the last win and the finished stages. Pending connects the
 * two: an open, unfinished stage blocks Challenge until Finish has recorded a success.
 */
using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's progress in the tower: floors, stages between them, and investigations.</summary>
internal sealed class TowerClimb
{
    /// <summary>
    /// Counts the first run of an order together with its repeats.
    /// </summary>
    private const int MostRunsAtOnce = 100;
    private const int MostStars = 3;

    /// <summary>The shard's day on which the last new floor was beaten.</summary>
    public long LastDay { get; set; }

    /// <summary>Stages that the player has fought by hand.</summary>
    public HashSet<string> Stages { get; set; } = [];

    /// <summary>Songs, with their stars.</summary>
    public Dictionary<string, int> RhythmStages { get; set; } = [];

    public void Describe(EventsResponse response, Player player, Call call)
    {
        var rules = call.Content.Tower;
        var next = player.Record.TowerFloor + 1;
        response.ConquestFloor = player.Record.TowerFloor;
        response.ChallengesAvailable = Pending(player, rules) is { } stage ? [stage] : [];
        (response.CompletedManualBattleStages, response.CompletedRhythmStages) = (Stages, RhythmStages);
        // Above the last floor there are no opponents to look up, so the fields for the next floor
        // stay unset.
        if (next > rules.Floors.Count)
            return;
        response.NextConquestEnemy = rules.EnemiesOn(next)[0];
        response.NextConquestPlatoonLimit = rules.TeamsOn(next);
    }

    public void Challenge(EventsResponse response, Player player, Call call)
    {
        var rules = call.Content.Tower;
        var floor = player.Record.TowerFloor + 1;
        // The highest floor depends on the player's shard, so it can differ from the number of
        // floors in the rules.
        if (floor > call.Content.HighestFloorOn(player.ProfileSeen.Shard))
            throw new Refusal(APIExceptionConstants.ALREADY_MAX_CONQUEST_LEVEL);
        if (Pending(player, rules) is not null)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        // The floor sets how many of the Main teams fight. Their members are joined into one list,
        // team by team.
        var mobs = Enumerable.Range(0, rules.TeamsOn(floor)).SelectMany(x => player.Lineup(PlatoonType.Main, x)).ToList();
        // LastDay 0 means that no floor has been won yet, so the opponents aren't tired. Otherwise
        // a win on day 9 and a fight on day 12 give 3 tired days, which lower their stats in
        // SideOn.
        var replay = call.Fight(FightSide.Of(player, mobs, call.World), rules.SideOn(floor, LastDay == 0 ? 0 : player.Today - LastDay), ReplayType.Event);
        (response.Replay, response.BattleWon) = (replay.Config, replay.Winner == player.Uid);
        // Counted before the result is checked, so a lost fight counts as well.
        player.Did(Deed.ClimbTower);
        if (!response.BattleWon)
            return;

        // Reached after a win alone. A loss changes neither the floor nor LastDay, so the
        // opponents go on tiring.
        player.Record.TowerFloor = floor;
        player.SaveRecord();
        if (floor == Constants.CLUSTER_ARENA_REQUIRED_FLOOR && call.Content.ClusterOf(player.ProfileSeen.Shard) is not null)
            Mail.Send(call, player.Uid, "GrandArenaOpens", new());
        LastDay = player.Today;
        call.World.Store(player.Uid, this);
        response.Payout = TowerRules.RewardFor(floor);
        // AutoFight stages aren't played by themselves, and Pending skips them. Their packages are
        // added to the reward of the floor that they require.
        foreach (var stage in rules.Stages.Values.Where(x => x.StageType == ConquestStageType.AutoFight && x.RequiredFloor == floor && x.Package is not null))
            response.Payout.AddPayout(call.Content.Payout(stage.Package!));
        player.Receive(response.Payout);
    }

    /// <summary>
    /// Stores the result of a stage that is played in the game: a fight by hand or a song. Each pays once; a song can be repeated for more stars.
    /// </summary>
    public void Finish(ConquestChallengeResult result, EventsResponse response, Player player, Call call)
    {
        // The type in the result must match the catalogue, because it decides below whether stars
        // or a plain success are stored.
        if (result.StageName is not { } name || !call.Content.Tower.Stages.TryGetValue(name, out var stage) || stage.StageType != result.StageType)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        // A missing score fails this pattern too, so Score has a value when the stars are stored.
        if (stage.StageType == ConquestStageType.RhythmFight && result.Score is not (>= 0 and <= MostStars))
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        // Must be found out before the stage is recorded below, because Pending skips recorded
        // stages.
        var isNew = Pending(player, call.Content.Tower)?.Name == name;
        // Besides the pending stage, a song that was finished earlier is accepted, but a repeated
        // fight by hand is refused.
        if (!isNew && !RhythmStages.ContainsKey(name))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (isNew)
            player.Did(Deed.ClimbTower);
        if (!result.Success)
            return;
        // The best result stays: 2 stars after 3 leave 3. A success with 0 stars also adds the
        // song, which is enough for Pending to move on.
        if (stage.StageType == ConquestStageType.RhythmFight)
            RhythmStages[name] = Math.Max(result.Score!.Value, RhythmStages.GetValueOrDefault(name));
        else
            Stages.Add(name);
        call.World.Store(player.Uid, this);
        // A repeated song may improve its stars but pays nothing.
        if (isNew && stage.Package is { } package)
            response.Payout = call.Give(package);
    }

    /// <summary>Uses the day's free investigations first, then tickets.</summary>
    public static void Investigate(ConquestInvestigate order, EventsResponse response, Player player, Call call)
    {
        // RepeatCount doesn't include the first run, so 0 means one run.
        var runs = order.RepeatCount + 1;
        if (runs is < 1 or > MostRunsAtOnce || order.Floor < 1 || order.Floor > player.Record.TowerFloor)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var refills = player.Refills;
        var daily = refills.Progress[RefillableCurrency.ConquestInvestigate];
        // With 5 runs and 3 free ones left, 3 are free and 2 cost a ticket each.
        var free = Math.Min(runs, daily.Amount);
        if (runs > free)
            player.Pay(new() { Tickets = new() { [Tables.MAIN_TOWER_INVESTIGATE_TICKET_NAME] = runs - free } });
        // Taken off after the tickets are paid, so the free runs remain if the payment is refused.
        daily.Amount -= free;
        call.World.Store(player.Uid, refills);

        // Floors are numbered from 1, but the list starts at 0.
        var floor = call.Content.Tower.Floors[order.Floor - 1];
        response.InvestigatePayouts = [.. Enumerable.Range(0, runs).Select(_ => Find(floor, order.LookFor, call))];
        response.InvestigatePayouts.ForEach(player.Receive);
        // Rank experience is fixed for each run and doesn't depend on what was found.
        response.InvestigateRankXp = floor.RankXp * runs;
        player.Profile.Exp += response.InvestigateRankXp;
        player.Save();
        player.Did(Deed.Investigate, runs);
    }

    /// <summary>If a recipe is found, it is the one that the player looks for.</summary>
    private static PackagePayout Find(InvestigateFloor floor, HashSet<string>? lookFor, Call call)
    {
        var found = new PackagePayout();
        found.AddCurrency(Constants.GOLD, floor.Gold);
        found.AddImproveItems(ImproveItemName.PeculiarDust, floor.Dust);
        if (call.Chance.Happens(floor.Chest1Rate))
            found.AddChests("SuitCaseSSR", 1);
        if (call.Chance.Happens(floor.Chest2Rate))
            found.AddChests("SuitCaseSR", 1);
        if (call.Chance.Happens(floor.EggPurchaseTicketRate))
            found.AddTickets(Constants.EGG_PURCHASE_TICKET, 1);
        var recipes = floor.RecipeKinds().Select(x => $"{Tables.RECIPE_PREFIX}{x}{floor.RecipeLevel}").ToArray();
        // The length is checked first, so a floor without recipes makes no roll and the choice
        // below has at least one entry.
        if (recipes.Length > 0 && call.Chance.Happens(call.Content.Tower.RecipeChance))
        {
            // The wishes narrow the choice but don't change the chance of a recipe. If this floor
            // has none of the wanted ones, any of its recipes may come.
            var wanted = recipes.Where(x => lookFor?.Contains(x) == true).ToArray();
            var choice = wanted.Length > 0 ? wanted : recipes;
            found.AddRecipes(choice[call.Chance.Next(choice.Length)], 1);
        }
        return found;
    }

    /// <summary>The lowest open stage that is played in the game.</summary>
    private ConquestChallengeClient? Pending(Player player, TowerRules rules) => rules.Stages.Values
        .Where(x => x.StageType != ConquestStageType.AutoFight && x.RequiredFloor <= player.Record.TowerFloor && !Stages.Contains(x.Name)
            && !RhythmStages.ContainsKey(x.Name)).MinBy(x => x.RequiredFloor);
}
