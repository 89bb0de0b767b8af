using Duskmere;

namespace Nightlore.Server;

/// <summary>Visits of cats. They come at their hours, more often where the tank holds their favourite fish, eat it, and leave gifts for all members.</summary>
internal static class Cats
{
    private const int HoursPerMeal = 3;
    private const int MostGifts = 50;

    /// <param name="cameAt">Gives the time at which a player moved in.</param>
    public static void PassHour(HouseBook book, string[] players, Func<string, long> cameAt, int hour, long time, Call call)
    {
        foreach (var cat in book.Cats.Where(x => !IsHere(x, time)).ToArray())
            Go(cat, book, [.. players.Where(x => cameAt(x) <= cat.FishUtx)], call);
        foreach (var cat in book.Cats.Where(x => time - x.FishUtx >= HoursPerMeal * 3600))
            Eat(cat, book, time, call);
        foreach (var kind in call.Content.Catalogues.GetAll<HouseCat>())
        {
            if (book.Cats.All(x => x.Name != kind.Name) && hour >= BeginOf(kind.Type) && hour < EndOf(kind.Type)
                && call.Chance.Next(100_000) < 100_000 * ChancePerHour(kind, book, HouseRules.Of(call.Content)))
            {
                Come(kind, book, players, cameAt, time, call);
            }
        }
    }

    /// <summary>Leaves out cats whose visit begins in the future: they came while the clock was ahead.</summary>
    public static bool IsHere(GuildCatClient cat, long time) => cat.ExitUtx > time && cat.FishUtx <= time + 3600;

    /// <summary>Pays the bounty for the first cat of a kind that the player has spotted.</summary>
    public static PackagePayout Spot(string name, HouseBook book, Call call)
    {
        var diary = CatDiary.Of(call.Player.Uid, call.World);
        if (book.Cats.All(x => x.Name != name || !IsHere(x, call.Now)))
            throw new Refusal(APIExceptionConstants.CAT_NOT_SPOTTED);
        if (!diary.Bounties.TryAdd(name, call.Now))
            throw new Refusal(APIExceptionConstants.CAT_ALREADY_SPOTTED);
        call.World.Store(call.Player.Uid, diary);
        return call.Give(call.Content.Catalogues.Get<HouseCat>(name)!.BountyReward!);
    }

    public static PackagePayout ClaimGifts(Call call)
    {
        var diary = CatDiary.Of(call.Player.Uid, call.World);
        var payout = new PackagePayout();
        foreach (var gift in diary.Gifts)
            payout.AddPayout(Open(gift, diary, call));
        diary.Gifts.Clear();
        call.World.Store(call.Player.Uid, diary);
        call.Player.Receive(payout);
        return payout;
    }

    private static void Come(HouseCat kind, HouseBook book, string[] players, Func<string, long> cameAt, long time, Call call)
    {
        var isRare = kind.Rarity >= HouseCat.RARE_CAT_RARITY;
        var free = Enumerable.Range(0, isRare ? HouseCat.RARE_CAT_SLOTS : HouseCat.COMMON_CAT_SLOTS)
            .Where(x => kind.DisallowedPositions?.Contains(x) != true
                && !book.Cats.Any(y => y.Slot == x && isRare == call.Content.Catalogues.Get<HouseCat>(y.Name!)?.Rarity >= HouseCat.RARE_CAT_RARITY))
            .ToArray();
        if (free.Length == 0)
            return;
        book.Cats.Add(new() { Name = kind.Name, Slot = free[call.Chance.Next(free.Length)], FishUtx = time, ExitUtx = time + kind.RetentionHours * 3600 });
        foreach (var uid in players)
        {
            var diary = CatDiary.Of(uid, call.World);
            var visits = diary.Visits.GetValueOrDefault(kind.Name)?.Visits + 1 ?? 1;
            diary.Visits[kind.Name] = new() { Visits = visits };
            if (kind.MilestoneRewards?.GetValueOrDefault(visits) is { } package)
                Leave(new() { Cat = kind.Name, Package = package, LocKey = "CatGiftMilestone", IsMilestoneGift = true }, diary, uid, call);
            call.World.Store(uid, diary);
            if (HouseHour.IsNews(time, call) && cameAt(uid) <= time)
                Notice.TellOne(call, uid,
                    diary.Bounties.ContainsKey(kind.Name) ? NotificationType.CatArrival : NotificationType.NewCatBountied, "CatVisit", kind.Name);
        }
    }

    private static void Eat(GuildCatClient cat, HouseBook book, long time, Call call)
    {
        var favorite = call.Content.Catalogues.Get<HouseCat>(cat.Name!)?.FavoriteFish;
        if (book.Fish.Find(x => x.Name == favorite) is not { } fish)
            return;
        book.Fish.Remove(fish);
        (cat.FishEaten, cat.FishUtx) = (cat.FishEaten + 1, time);
    }

    /// <param name="players">Members since before its last meal, who therefore have fed it.</param>
    private static void Go(GuildCatClient cat, HouseBook book, string[] players, Call call)
    {
        book.Cats.Remove(cat);
        if (cat.FishEaten == 0 || call.Content.Catalogues.Get<HouseCat>(cat.Name!)?.ThanksReward is not { } thanks)
            return;
        foreach (var uid in players)
        {
            var diary = CatDiary.Of(uid, call.World);
            Leave(new() { Cat = cat.Name, Package = thanks, LocKey = "CatGiftThanks" }, diary, uid, call);
            call.World.Store(uid, diary);
        }
    }

    /// <summary>Keeps only the latest gifts for a player who stays away for long. The player gets the others without a word.</summary>
    private static void Leave(CatGiftClient gift, CatDiary diary, string uid, Call call)
    {
        diary.Gifts.Add(gift);
        if (diary.Gifts.Count <= MostGifts)
            return;
        var old = Math.Max(0, diary.Gifts.FindIndex(x => !x.IsMilestoneGift));
        call.PlayerOf(uid).Receive(Open(diary.Gifts[old], diary, call));
        diary.Gifts.RemoveAt(old);
    }

    private static PackagePayout Open(CatGiftClient gift, CatDiary diary, Call call)
    {
        if (gift.IsMilestoneGift)
            diary.Claimed[gift.Cat!] = diary.Visits[gift.Cat!].Visits;
        return call.Content.Payout(gift.Package!);
    }

    private static double ChancePerHour(HouseCat kind, HouseBook book, HouseRules rules) =>
        rules.VisitsPerDayByRarity.GetValueOrDefault(kind.Rarity) / (EndOf(kind.Type) - BeginOf(kind.Type))
        * (book.Fish.Exists(x => x.Name == kind.FavoriteFish) ? 1 : rules.ShareWithoutFavorite);

    private static int BeginOf(CatType type) => type switch { CatType.Morning => 5, CatType.Noon => 11, CatType.Night => 17, _ => 0 };

    private static int EndOf(CatType type) => type switch { CatType.Morning => 11, CatType.Noon => 17, _ => 24 };
}
