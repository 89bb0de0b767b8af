using System.Text.Json;
using System.Text.RegularExpressions;
using Brindle.Battle;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Buying and selling brings no profit, no offer is a trap, and there is a use for everything.</summary>
public sealed partial class EconomyTests
{
    /// <summary>What one of each is worth in stones.</summary>
    private static readonly Dictionary<string, double> worth = new()
    {
        ["FStones"] = 1, ["PStones"] = 1, ["Gold"] = .001, ["ExpSeed"] = .01, ["PotentialDrinkC"] = .25, ["PotentialDrinkB"] = 4, ["PotentialDrinkA"] = 12,
        ["LimBreakFruit"] = 5, ["PeculiarDust"] = .5, ["RarePeculiarDust"] = 12, ["GemFragment"] = .5, ["BottledHistoryLight"] = 2.5, ["ArcaneLight"] = .002,
        ["EmptyBottle"] = .02, ["MaestroBrush"] = 10, ["HammerR"] = 12, ["HammerSR"] = 120, ["HammerSSR"] = 125, ["SuitCaseSR"] = 100, ["SuitCaseSSR"] = 600,
        ["Chest"] = 20, ["MainGachaTicket"] = 120, ["EggPurchaseTicket"] = 120, ["EggWarmingTicket"] = 8, ["InvestigationTicket"] = 40, ["CampTicket2"] = 30,
        ["CampTicket5"] = 75, ["CampTicket10"] = 150, ["Flower"] = 6, ["SuperRareFlower"] = 600,
        ["AccGachaTicket"] = 40, ["PrizeMoney"] = 1, ["HouseMedal"] = 1.5,
        ["ChampionTrophy"] = .5, ["DragonEvoOrb"] = 600, ["DivineEvoOrb"] = 300,
    };

    /// <summary>What a player earns in a day after two weeks with fifteen minutes of play a day.</summary>
    private static readonly Dictionary<string, double> income = new()
    {
        ["FStones"] = 140, ["Gold"] = 1_500_000, ["PrizeMoney"] = 125, ["HouseMedal"] = 60, ["ChampionTrophy"] = 220, ["Flower"] = 2, ["SuperRareFlower"] = .1,
        ["EggWarmingTicket"] = 17, ["GemFragment"] = 250, ["HammerR"] = 4, ["HammerSR"] = 1.2, ["HammerSSR"] = 1, ["SelectPostCardPackA"] = .03,
    };

    /// <summary>The campus, the cluster arena and sales give these; no package does.</summary>
    private static readonly string[] earned =
    [
        "Gold", "FStones", "ExpSeed", "BottledHistoryLight", "ArcaneLight", "EggWarmingTicket", "RarePeculiarDust", "ChampionTrophy",
        "HammerRingSSR", "HammerNeckSSR", "HammerEarSSR", "HammerPerfSSR", "HammerBrocSSR",
    ];

    /// <summary>Training, invitations, eggs, the tower, the campus and spins take these; no shop does.</summary>
    private static readonly string[] used =
    [
        "FStones", "Gold", "ExpSeed", "PotentialDrinkC", "PotentialDrinkB", "PotentialDrinkA",
        "LimBreakFruit", "PeculiarDust", "RarePeculiarDust", "GemFragment",
        "BottledHistoryLight", "ArcaneLight", "EmptyBottle", "MaestroBrush", "HammerR", "HammerSR",
        "HammerSSR", "DragonEvoOrb", "DivineEvoOrb", "MainGachaTicket",
        "EggPurchaseTicket", "EggWarmingTicket", "InvestigationTicket", "CampTicket2", "CampTicket5", "CampTicket10", "AccGachaTicket",
    ];

    private static readonly WorldContent content = new(WorldContent.FindFolder());

    private static readonly Trade[] trades =
    [
        .. from shop in content.ReadAll<ShopClient>("Shops*.json")
           from trade in shop.Value.Trades ?? []
           where trade.Value is { Cost: not null, Item: not null }
           select new Trade($"{shop.Key}/{trade.Key}", Parts(content.Payout(trade.Value.Cost!)), Parts(content.Payout(trade.Value.Item!))),
    ];

    private sealed record Trade(string Name, Dictionary<string, double> Cost, Dictionary<string, double> Goods);

    [Fact]
    public void What_a_trade_gives_is_worth_its_price()
    {
        var known = trades.Where(x => x.Cost.Keys.Concat(x.Goods.Keys).All(worth.ContainsKey)).ToArray();
        Assert.NotEmpty(known);
        None(from trade in known
             let share = Worth(trade.Goods) / Worth(trade.Cost)
             where share is < .7 or > 1.4
             select $"{trade.Name} gives {share:0.00} of its price");
    }

    /// <summary>
    /// Deals for regular players give more than they cost, and a spin returns at least half of its price on average, without the rare things.
    /// </summary>
    [Fact]
    public void Regulars_and_those_who_try_their_luck_are_not_fooled()
    {
        var deals = content.Read<List<List<VIPDealServer>>>("Server/VIPDeals.json").SelectMany(static x => x).ToArray();
        Assert.NotEmpty(deals);
        None(from deal in deals let given = Worth(Parts(content.Payout(deal.Pkg!))) where given < deal.Cost select $"{deal.Pkg} gives {given} for {deal.Cost}");

        var spins = content.Catalogues.Read<Dictionary<string, TimedCumulativeBonusPackage>>("TimedCumulativeBonusPackage.json");
        None(from spin in spins.Values
             let odds = content.Read<Dictionary<string, PackageOdds>>("Server/TimedSpins.json")[spin.BasePackage!].Payouts!
             let turn = odds.Sum(x => x.Odds * Known(x.Payout!)) / odds.Sum(static x => x.Odds)
             let round = spin.CumulativeBonuses!.Sum(x => Known(content.Payout(x.Value))) / spin.CumulativeBonuses!.Keys.Max()
             where turn + round < spin.Spin1Cost / 2.0
             select $"{spin.BasePackage} gives {turn + round:0.0} for {spin.Spin1Cost}");

        static double Known(PackagePayout payout) => Parts(payout).Sum(x => worth.GetValueOrDefault(x.Key) * x.Value);
    }

    [Fact]
    public void A_rarer_piece_sells_for_more_and_none_for_over_half_its_price()
    {
        var jewels = content.Catalogues.GetAll<Accessory>().Select(x => (x.Name, x.Rarity, x.PresetTrack))
            .Concat(content.Catalogues.GetAll<SubAccessory>().Select(x => (x.Name, x.Rarity, x.PresetTrack)));
        var pieces = jewels.Select(x => (x.Name, x.Rarity, Sale: Sale(content.Catalogues.BattleStatsProvider.GetEquipablePreset(x.PresetTrack, 0)))).ToArray();
        var prices = trades.Where(x => x.Goods.Count == 1 && x.Cost.Keys.All(worth.ContainsKey))
            .ToLookup(x => x.Goods.Keys.Single(), x => Worth(x.Cost) / x.Goods.Values.Single());
        None(from piece in pieces from price in prices[piece.Name] where piece.Sale > price / 2 select $"{piece.Name} costs {price}, sells for {piece.Sale}");

        var grades = pieces.GroupBy(x => x.Rarity).OrderBy(x => x.Key).ToArray();
        None(from step in grades.Zip(grades.Skip(1))
             where step.First.Max(x => x.Sale) >= step.Second.Min(x => x.Sale)
             select $"{step.Second.Key} sells for no more than {step.First.Key}");
    }

    [Fact]
    public void Everything_comes_from_somewhere_and_is_good_for_something()
    {
        var given = earned.ToHashSet();
        foreach (var file in Directory.GetFiles(Path.Combine(WorldContent.FindFolder(), "Server"), "*.json")
            .Where(x => !x.EndsWith("SamplePlayer.json", StringComparison.Ordinal)))
        {
            using var json = JsonDocument.Parse(File.ReadAllText(file));
            Collect(json.RootElement, given);
        }
        var spent = trades.SelectMany(x => x.Cost.Keys).Concat(used).Concat(content.Chests.Keys).ToHashSet();
        None(given.Except(spent).Select(x => $"{x} is good for nothing"));
        None(spent.Except(given).Select(x => $"{x} comes from nowhere"));

        var asked = content.Catalogues.Read<BattleStatPresets>("BattleStatPresets.json").EquipablePresets.Values.SelectMany(x => x)
            .Select(x => x.Level).ToHashSet();
        None(from floor in content.Catalogues.Read<List<InvestigateFloor>>("MainConquestInvestigateFloors.json")
             where floor.RecipeLevel > 0 && !asked.Contains(floor.RecipeLevel)
             select $"no step asks for recipes of level {floor.RecipeLevel}");
    }

    [Fact]
    public void No_price_takes_longer_than_sixty_days()
    {
        None(from trade in trades
             where !DearGem().IsMatch(trade.Name)
             from part in trade.Cost
             let days = part.Value
                 / income.GetValueOrDefault(part.Key.StartsWith("Hammer", StringComparison.Ordinal) && !income.ContainsKey(part.Key) ? "HammerSSR" : part.Key)
             where days > 60
             select $"{trade.Name}: {part.Value} {part.Key} take {days:0} days");
    }

    [Fact]
    public void A_new_gem_costs_no_less_than_an_old_one_and_its_raising()
    {
        for (var level = 2; level <= Tables.GemGoldCosts.Length; level++)
            Assert.InRange(GoldFor(level), Tables.GemGoldCosts[level - 1] + GoldFor(level - 1), 2.1 * Tables.GemGoldCosts[level - 1]);

        long GoldFor(int level) => content.Payout($"PriceGem{level}").Currency!["Gold"];
    }

    private static void None(IEnumerable<string> faults) => Assert.Empty(faults);

    private static double Worth(Dictionary<string, double> parts) => parts.Sum(x => worth[x.Key] * x.Value);

    private static double Sale(EquipablePreset step) =>
        step.SellGold * worth["Gold"] + step.SellArcaneLight * worth["ArcaneLight"] + step.SellVariable * worth["HammerSSR"]
            + step.SellDivineEvoOrb * worth["DivineEvoOrb"];

    private static Dictionary<string, double> Parts(PackagePayout payout)
    {
        var lists = new[] { payout.Mobs, payout.PostCards, payout.Accessories, payout.SubAccessories, payout.Spirits }.SelectMany(x => x ?? [])
            .Select(x => (Name: x, Count: 1.0));
        var counts = new[] { payout.Tickets, payout.Chests, payout.Gems, payout.Recipes, payout.AwkTokens }.SelectMany(x => x ?? [])
            .Select(x => (Name: x.Key, Count: (double)x.Value));
        var items = (payout.ImproveItems ?? []).Select(x => (Name: x.Key.ToString(), Count: (double)x.Value));
        var currency = (payout.Currency ?? []).Select(x => (Name: x.Key, Count: (double)x.Value));
        return lists.Concat(counts).Concat(items).Concat(currency).GroupBy(x => x.Name).ToDictionary(x => x.Key, x => x.Sum(part => part.Count));
    }

    /// <summary>The names of all things that a file gives to players. Prices give nothing.</summary>
    private static void Collect(JsonElement json, HashSet<string> names)
    {
        if (json.ValueKind == JsonValueKind.Array)
        {
            foreach (var item in json.EnumerateArray())
                Collect(item, names);
            return;
        }
        if (json.ValueKind != JsonValueKind.Object)
            return;
        foreach (var part in json.EnumerateObject().Where(x => !x.Name.StartsWith("Price", StringComparison.Ordinal)))
        {
            if (part.Name is "Tickets" or "ImproveItems" or "Chests" && part.Value.ValueKind == JsonValueKind.Object)
                names.UnionWith(part.Value.EnumerateObject().Select(x => x.Name));
            else
                Collect(part.Value, names);
        }
    }

    [GeneratedRegex("Gem.*1[1-5]Name")]
    private static partial Regex DearGem();
}
