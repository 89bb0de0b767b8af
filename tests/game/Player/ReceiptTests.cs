using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>
/// Tests shops, chests, invitations, missions and everything else that takes and gives, against a real world. Players must get and pay
/// exactly what answers and price lists say, and the game must know everything that the world has stored.
/// </summary>
public sealed class ReceiptTests : IDisposable
{
    private readonly PlayerRig rig = new(start: false);
    private readonly DirectWorld world;
    private readonly Random random = new(GalleryScene.Seed);
    private readonly List<string> story = [];
    private readonly HashSet<string> done = [];
    private MissionsClient? missions;
    private Func<bool> isAnswerLost = static () => false;

    public ReceiptTests()
    {
        world = new(Directory.CreateDirectory(rig.Network.PathOf("world")).FullName);
        foreach (var request in typeof(GameRequest).Assembly.GetTypes().Where(static x => x.IsSubclassOf(typeof(GameRequest))))
        {
            rig.World.OnCall(request.Name, call =>
            {
                var answer = world.Answer(call);
                return Task.FromResult(isAnswerLost() ? new(call.Url, 0, [], "cut off") : answer);
            });
        }
        rig.Network.Incidentals.RegisterListener(x => missions = x.Incidentals.Missions ?? (x as MissionsResponse)?.MissionsProgress ?? missions);
        File.Delete(rig.SaveFile);
        rig.Network.Await(rig.Player.InitializeOnEntryAsync(default));
        world.Open(rig.Player.Uid!, (_, player) =>
        {
            player.Profile.Exp = Tables.HeroXpAtLevel(40);
            player.Save();
            player.Record.VipPoints = 4000;
            player.SaveRecord();
            player.Receive(new()
            {
                Currency = new() { ["Gold"] = 3000000, ["FStones"] = 3000, ["PStones"] = 20000 },
                Tickets = new() { [Constants.TIMED_CUMULATIVE_BONUS_Ticket] = 30 },
                ImproveItems = Enum.GetValues<ImproveItemName>().ToDictionary(static x => x, static _ => 1000),
                Chests = world.Content.Chests.Keys.ToDictionary(static x => x, static _ => 30),
            });
            foreach (var chest in world.Content.Chests.Values.Where(static x => !string.IsNullOrEmpty(x.Key)))
                player.Add(Stock.Tickets, chest.Key!, 5);
            foreach (var person in Constants.MobNameShortToFull.Keys)
                player.Add(Stock.CharacterAffinity, person, 300);
        });
        rig.Network.Await(rig.Player.SyncAsync());
    }

    public void Dispose()
    {
        rig.Dispose();
        world.Dispose();
    }

    [Fact]
    public void What_comes_and_goes_is_what_the_answer_and_the_price_list_say()
    {
        var wasLost = false;
        isAnswerLost = () => wasLost = !wasLost && random.Next(10) == 0;
        for (var step = 0; step < 300; step++)
            Play();
        Assert.Superset(new HashSet<string>
        {
            nameof(SummonResponse), nameof(ChestResponse), nameof(ExchangeShopResponse), nameof(VIPResponse), nameof(AlchemyResponse),
            nameof(FountainResponse), nameof(ImprovingEggResponse),
            nameof(TimedCumulativeBonusPackageResponse), nameof(MissionsResponse), nameof(EventsResponse), nameof(StoryChatResponse), nameof(ArenaResponse),
        }, done);
    }

    /// <summary>The player gets an error message, but the server has taken the stones and sent the guests.</summary>
    [Fact]
    public void What_was_bought_without_an_answer_is_there_once_the_server_answers_again()
    {
        isAnswerLost = static () => true;
        var (stones, fountain) = (rig.Player.TotalStones, new FountainRequest { Fountain = "StoneFountain" });
        Assert.NotNull(Ask<SummonRequest, SummonResponse>(new() { Banner = "MoonInvitation", SpinIndex = 1 })!.UnhandeledError);
        Assert.NotNull(Ask<FountainRequest, FountainResponse>(fountain)!.UnhandeledError);
        Assert.Equal(stones, rig.Player.TotalStones);

        isAnswerLost = static () => false;
        rig.Network.Until(() =>
        {
            rig.Player.Tick();
            return rig.Player.TotalStones < stones && rig.Network.Network.RequestsPending.Count == 0;
        });
        Compare();
        Assert.Equal(1, Ask<SpecialsRequest, SpecialsResponse>(new())!.Fountains![fountain.Fountain].CurrentStep);
    }

    /// <summary>Red dots and buttons depend on these answers: with little or much in stock, for pieces at any step.</summary>
    [Fact]
    public void The_server_improves_equipment_exactly_when_the_screens_say_it_can()
    {
        var (promised, refused) = (0, 0);
        for (var step = 0; step < 800; step++)
        {
            if (step % 15 == 0)
                Reshuffle();
            var character = Any([.. rig.Inventory.GetMonsters()]);
            var piece = Any<CommonEquipable?>([character.PostCard, character.MainAccessory, .. character.SubAccessories ?? []]);
            if (piece is null || EquipRules.IsCommon(piece))
                continue;
            EquipmentInstanceDetails details = piece switch
            {
                PostCardInstance x => new PostCardInstanceDetails(rig.Player.Rank, character, x, PlayerRig.Content),
                AccessoryInstance x => new MainAccessoryInstanceDetails(rig.Player.Rank, character, x, PlayerRig.Content),
                _ => new SubAccessoryInstanceDetails(rig.Player.Rank, character, (SubAccessoryInstance)piece, PlayerRig.Content),
            };
            var kind = random.Next(piece is PostCardInstance ? 5 : 4);
            var can = kind switch
            {
                0 => details.CanLevelUp(rig.Inventory),
                1 => details.CanImprovePeculiarityRank(rig.Inventory),
                2 => details.CanImproveResearch_Arcane(rig.Inventory),
                3 => details.CanImproveResearch_History(rig.Inventory),
                _ => ((PostCardInstanceDetails)details).CanImproveAwakening(rig.Inventory),
            };
            var track = kind == 0 ? 1 : 0;
            var answer = piece switch
            {
                PostCardInstance x =>
                    Improve(new ImprovePostCardRequest { PostCard = x.ModelType, BattleStatTrackIndexToAdd = track, AwkToAdd = kind == 4 ? 1 : 0 }),
                AccessoryInstance x => Improve(new ImproveAccessoryRequest { Accessory = x.ID, BattleStatIndexToAdd = track }),
                _ => Improve(new ImproveSubAccessoryRequest { SubAccessory = ((SubAccessoryInstance)piece).ID, BattleStatIndexToAdd = track }),
            };
            Assert.True(can != answer.IsErrored,
                $"Step {kind} of {CommonUtils.Serialize(piece)} at rank {rig.Player.Rank}: {can}, but {answer.ExpectedErrorKey ?? "done"}");
            _ = can ? promised++ : refused++;

            ImproveResponse Improve<REQ>(REQ request) where REQ : ImproveCommonHeldItemRequest
            {
                (request.HeldBy, request.PeculiarityRanksToAdd) = (character.ModelType, kind == 1 ? 1 : 0);
                (request.ArcaneLevelsToAdd, request.HistoryLevelsToAdd) = (kind == 2 ? 1 : 0, kind == 3 ? 1 : 0);
                return Ask<REQ, ImproveResponse>(request)!;
            }
        }
        Assert.True(promised > 40 && refused > 40, $"{promised} and {refused}");
    }

    /// <summary>Gives the player another rank and other stocks, and moves every piece to another step.</summary>
    private void Reshuffle()
    {
        world.Open(rig.Player.Uid!, (stored, player) =>
        {
            player.Profile.Exp = Tables.HeroXpAtLevel(random.Next(1, 120));
            player.Save();
            foreach (var stock in (Stock[])[Stock.ImproveItems, Stock.Tickets, Stock.MaestroBrushTokens, Stock.AwkTokens, Stock.Currencies])
                stored.Store(player.Uid, new Counts(), stock.ToString());
            var characters = stored.All<MonsterInstance>(player.Uid).Values;
            var cards = characters.Select(static x => x.PostCard?.ModelType).OfType<string>().Distinct().ToArray();
            player.Receive(new()
            {
                Currency = new() { ["Gold"] = Some() },
                ImproveItems = Enum.GetValues<ImproveItemName>().ToDictionary(static x => x, _ => Some()),
                Tickets = ((string[])["HammerSSR", "HammerRingSSR", "HammerPerfSSR", "HammerSR", "HammerR", "ArcaneLight", "EmptyBottle"])
                    .ToDictionary(static x => x, _ => Some()),
                AwkTokens = cards.ToDictionary(static x => x, _ => random.Next(2)),
                MaestroBrushTokens = cards.ToDictionary(static x => x, _ => random.Next(5)),
            });
            foreach (var character in characters)
            {
                character.CacheAllSingletonsIfNeeded(world.Content.Catalogues);
                foreach (var piece in ((CommonEquipable?[])[character.PostCard, character.MainAccessory, .. character.SubAccessories ?? []])
                    .OfType<CommonEquipable>().Where(static x => !EquipRules.IsCommon(x)))
                {
                    var steps = world.Content.Catalogues.BattleStatsProvider.GetEquipablePresetTrackLength(piece.EquipableModel!.PresetTrack);
                    (piece.BattleStatTrackIndex, piece.PeculiarityRank) = (Math.Min(random.Next(steps + 5), steps - 1), random.Next(player.Rank));
                    (piece.HistoryLevel, piece.ArcaneLevel) = (Math.Min(random.Next(50), Tables.MAX_HISTORY_LEVEL),
                        Math.Min(random.Next(50), Tables.MAX_ARCANE_LEVEL));
                    if (piece is PostCardInstance card)
                        card.Awakening = random.Next(Tables.MAX_AWAKENING + 1);
                }
                stored.Store(player.Uid, character, character.ModelType);
            }
        });
        rig.Network.Await(rig.Player.SyncAsync());

        int Some() => random.Next(3) switch
        {
            0 => random.Next(5),
            1 => random.Next(2000),
            _ => random.Next(2000000),
        };
    }

    /// <summary>Usually does something that is possible, and sometimes something that isn't.</summary>
    private void Play()
    {
        var content = world.Content;
        switch (random.Next(14))
        {
            case 0:
                var (banner, spins) = Any([.. content.Summons.Banners.Select(static x => (x.Key, x.Value.Client.Spins!))]);
                var (index, withTickets) = (random.Next(spins.Count), random.Next(2) == 0);
                var price = spins[index] switch
                {
                    { VIPGoal: > 0 } => null,
                    var x when withTickets => new PackagePayout { Tickets = new() { [x.TicketSubstitute ?? ""] = x.TicketSubstituteCount } },
                    var x => Stones(x.Cost),
                };
                Do<SummonRequest, SummonResponse>(new() { Banner = banner, SpinIndex = index, UseTickets = withTickets }, price, static x => x.Payout);
                break;
            case 1:
                var (chest, quantity) = Any([.. rig.Player.Chests.Values]);
                var count = random.Next(Math.Min(quantity, 5) + 2);
                var keys = string.IsNullOrEmpty(chest.Key) ? null : new Dictionary<string, int> { [chest.Key] = count };
                Do<ChestRequest, ChestResponse>(new() { Open = chest.Name, Count = count },
                    new() { Chests = new() { [chest.Name] = count }, Tickets = keys }, static x => x.Payout);
                break;
            case 2 or 3:
                var trade = Any([.. Ask<ExchangeShopRequest, ExchangeShopResponse>(new())!.Shops!.Values.SelectMany(static x => x.Trades!.Values)]);
                var (times, cost) = (random.Next(1, 4), new PackagePayout());
                if (!string.IsNullOrEmpty(trade.Cost))
                    cost.AddPayout(content.Payout(trade.Cost), times);
                Do<ExchangeShopRequest, ExchangeShopResponse>(new() { Shop = trade.Shop, Trade = trade.Name, Count = times },
                    cost, static x => x.Payout, static x => x.BonusPayout);
                break;
            case 4:
                var (level, deals) = Any([.. Ask<VIPRequest, VIPResponse>(new())!.VIPData!.VipDeals!.Where(static x => x.Value.Count > 0)]);
                var deal = random.Next(deals.Count);
                Do<VIPRequest, VIPResponse>(new() { LevelToClaim = level, DealToClaim = deal }, Stones(deals[deal].Cost), static x => x.DealPayout);
                break;
            case 5:
                Do<VIPRequest, VIPResponse>(new() { Chest = true }, null, static x => x.ChestPayout);
                break;
            case 6:
                var (converted, steps) = (Ask<AlchemyRequest, AlchemyResponse>(new())!.ExistingAlchemyCount, random.Next(1, 3));
                var alchemy = Alchemy.Available(content.Catalogues.Read<List<Alchemy>>("Alchemy.json"), rig.Player.VipLevel).Skip(converted).Take(steps);
                Do<AlchemyRequest, AlchemyResponse>(
                    new() { Count = steps }, Stones(alchemy.Sum(static x => x.StonesRequired)),
                    static x => new() { Currency = new() { [Constants.GOLD] = x.Converted } });
                break;
            case 7:
                rig.Network.Timestamps.ForceCacheInvalidation(NetworkCacheUtility.SpecialsRequest);
                var fountain = Ask<SpecialsRequest, SpecialsResponse>(new())!.Fountains!["StoneFountain"];
                Do<FountainRequest, FountainResponse>(new() { Fountain = fountain.Name },
                    Stones(fountain.InvestmentSteps.ElementAtOrDefault(fountain.CurrentStep)), static x => x.Payout);
                break;
            case 8:
                var egg = Ask<ImprovingEggRequest, ImprovingEggResponse>(new() { Name = "PatientEgg", Status = true })!;
                Do<ImprovingEggRequest, ImprovingEggResponse>(
                    new() { Name = "PatientEgg", StepForward = true },
                    new() { Tickets = new() { [egg.NextTicketName!] = egg.NextTicketCount } }, static x => x.Payout);
                break;
            case 9:
                var (isTen, byTicket) = (random.Next(2) == 0, random.Next(2) == 0);
                var spin = Ask<TimedCumulativeBonusPackageRequest, TimedCumulativeBonusPackageResponse>(new() { Name = "LuckyLantern", Status = true })!;
                Do<TimedCumulativeBonusPackageRequest, TimedCumulativeBonusPackageResponse>(
                    new() { Name = "LuckyLantern", Buy1 = !isTen, Buy10 = isTen, UseTickets = byTicket },
                    byTicket
                        ? new() { Tickets = new() { [Constants.TIMED_CUMULATIVE_BONUS_Ticket] = isTen ? 10 : 1 } }
                        : Stones(isTen ? spin.Spin10Cost : spin.Spin1Cost), static x => x.Payout);
                break;
            case 10:
                var missions = Ask<MissionsRequest, MissionsResponse>(new() { ListMissions = true })!;
                var progress = Ask<MissionsRequest, MissionsResponse>(new() { MissionsProgress = true })!.MissionsProgress!;
                var reached = missions.LifetimeMissions!.Where(
                    x => progress.LifetimeProgress![x.Task] >= x.Goal && !progress.LifetimesClaimed!.Contains(x.Name)).Select(static x => x.Name);
                Do<MissionsRequest, MissionsResponse>(new() { LifetimeMissionsToClaim = [.. reached.Take(random.Next(1, 20))] }, null, static x => x.Payout);
                break;
            case 11:
                var (family, names) = Any([.. Ask<EventsRequest, EventsResponse>(new())!.StoriesUnlocked!.Where(static x => x.Value.Count > 0)]);
                Do<EventsRequest, EventsResponse>(new() { WatchedEventFamily = family, WatchedEvent = Any([.. names]), ClaimWatchedEventRewards = true },
                    null, static x => x.Payout);
                break;
            case 12:
                Do<StoryChatRequest, StoryChatResponse>(new() { Character = Any([.. Constants.MobNameShortToFull.Keys]), Reward = random.Next(1, 4) },
                    null, static x => x.Payout);
                break;
            case 13:
                var refills = random.Next(1, 3);
                Do<ArenaRequest, ArenaResponse>(new() { RefillArenaChallenges = refills },
                    Stones(Tables.ArenaRefillStonesCost(refills, rig.Player.ArenaStoneRefillsToday)));
                break;
        }
    }

    private static PackagePayout Stones(long amount) => new() { Currency = new() { [Constants.FSTONES] = amount } };

    private RES? Ask<REQ, RES>(REQ request) where REQ : GameRequest where RES : GameResponse, new() =>
        rig.Network.Await(rig.Network.Network.Do(request).ResponseHandling(ResponseHandling.None).FetchAsync<RES>());

    private void Do<REQ, RES>(REQ request, PackagePayout? price, params Func<RES, PackagePayout?>[] given)
        where REQ : GameRequest where RES : GameResponse, new()
    {
        var expected = Count();
        var answer = Ask<REQ, RES>(request)!;
        story.Add($"{CommonUtils.SerializeForLog(request)} {answer.ExpectedErrorKey}{answer.UnhandeledError}");
        if (!answer.IsErrored)
        {
            done.Add(typeof(RES).Name);
            Change(expected, price, -1);
            foreach (var part in given)
                Change(expected, part(answer), 1);
        }
        Books.AssertSame(expected, Count(), story);
        Compare();
    }

    /// <summary>Counts everything that the game says it has, by name; equipment by its kind.</summary>
    private Dictionary<string, long> Count()
    {
        var game = rig.Player;
        var worn = game.MonsterData.Values.SelectMany(static x => (object?[])[x.PostCard, x.MainAccessory, .. x.SubAccessories ?? [], .. x.Spirit ?? []]);
        IEnumerable<object?> things = [.. game.MonsterData.Values, .. game.PostCardData.Values, .. game.AccessoryData.Values,
            .. game.SubAccessoryData.Values, .. game.SpiritData.Values, .. worn];
        var all = things.OfType<object>()
            .CountBy(static x => x is MonsterInstance mob ? mob.ModelType : x is SpiritInstance spirit ? spirit.ModelType : ((CommonEquipable)x).ModelType)
            .ToDictionary(static x => x.Key, static x => (long)x.Value);
        Dictionary<string, long>[] tables = [game.Currencies, game.Tickets, game.ImproveItems, game.TotalGems, game.Recipes,
            game.CommonAccessoryData, game.CommonSubAccessoryData];
        foreach (var (name, amount) in tables.SelectMany(static x => x)
            .Concat(game.Chests.Select(static x => KeyValuePair.Create(x.Key, (long)x.Value.Quantity))))
        {
            all[name] = all.GetValueOrDefault(name) + amount;
        }
        foreach (var (name, amount) in game.AwkTokens.Concat(game.MaestroBrushTokens))
            all["for " + name] = all.GetValueOrDefault("for " + name) + amount;
        // Free and paid stones are counted together.
        all[Constants.FSTONES] = game.TotalStones;
        all.Remove(Constants.PSTONES);
        return all;
    }

    private static void Change(Dictionary<string, long> all, PackagePayout? package, int sign)
    {
        Dictionary<string, int>?[] tables = [package?.Tickets, package?.Gems, package?.Recipes, package?.Chests,
            package?.ImproveItems?.ToDictionary(static x => x.Key.ToString(), static x => x.Value)];
        foreach (var (name, amount) in package?.Currency ?? [])
            Add(name, amount);
        foreach (var (name, amount) in tables.SelectMany(static x => x ?? []))
            Add(name, amount);
        foreach (var (name, amount) in (package?.AwkTokens ?? []).Concat(package?.MaestroBrushTokens ?? []))
            Add("for " + name, amount);
        foreach (var name in (package?.Accessories ?? []).Concat(package?.SubAccessories ?? []).Concat(package?.Spirits ?? []))
            Add(name, 1);
        // A character or postcard that the player already has becomes a token.
        foreach (var name in (package?.Mobs ?? []).Concat(package?.PostCards ?? []))
            Add(all.GetValueOrDefault(name) > 0 ? "for " + name : name, 1);

        void Add(string name, long amount) => all[name] = all.GetValueOrDefault(name) + sign * amount;
    }

    private void Compare() => world.Open(rig.Player.Uid!, (stored, player) =>
    {
        var game = rig.Player;
        Books.AssertSame(stored, player, game, story);
        Assert.Equal((player.Record.VipPoints, player.Refills.Progress[RefillableCurrency.Arena].Amount),
            (game.VipPoints, game.Refillables[RefillableCurrency.Arena]));
        Assert.Equal(CommonUtils.Serialize(player.Profile), CommonUtils.Serialize(game.User!));
        // Otherwise a finished mission could not be claimed.
        if (missions is not null)
            Assert.Equal(player.Missions.Describe().LifetimeProgress!, missions.LifetimeProgress!);
        Assert.Equal(player.Record.ClientFlags.Order(), game.ClientFlags.Order());
    });

    private T Any<T>(IReadOnlyList<T> all) => all[random.Next(all.Count)];
}
