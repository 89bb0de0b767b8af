using Duskmere;

namespace Nightlore.Server;

/// <summary>Camps skip time: the campus pays at once what it would have earned.</summary>
internal sealed partial class CampusBook
{
    private const string TicketSkips = "CampTickets";
    private const string StoneSkips = "CampStones";

    public int TicketSkipsToday => player.Used(TicketSkips, Period.Day);
    public int StoneSkipsToday => player.Used(StoneSkips, Period.Day);

    public void ChooseCampers(List<string> mobs)
    {
        if (mobs.Count > CampusUtils.MAX_MOBS_FF || mobs.Select(CharacterOf).Distinct().Count() < mobs.Count)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        Data.LastFFMobs = mobs;
    }

    public CampusTimePayout CampWithTickets(List<string> tickets)
    {
        if (tickets.Count == 0)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var skips = tickets.ConvertAll(x => rules.FastForwardTickets.GetValueOrDefault(x) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND));
        player.Use(TicketSkips, CampusUtils.MaxFFTicketsForDay(Today), Period.Day, tickets.Count);
        player.Pay(new() { Tickets = tickets.GroupBy(x => x).ToDictionary(x => x.Key, x => x.Count()) });
        return Camp(skips.Sum(x => x.CapitalInspoMinutes), skips.Sum(x => x.ResourceHours), skips.Count, usingStones: false);
    }

    public CampusTimePayout CampWithStones(int times)
    {
        if (times < 1)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var price = Tables.FastForwardStonesCost(times, StoneSkipsToday);
        player.Use(StoneSkips, Tables.AllowedFastForwardStoneUsages(player.VipLevel), Period.Day, times);
        if (price > 0)
            player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = price } });
        return Camp(times * CampusUtils.STONE_SKIP_MINUTES, times * CampusUtils.STONE_SKIP_HOURS, times, usingStones: true);
    }

    private DayOfWeek Today => call.Content.WeekdayOn(player.ProfileSeen.Shard, call.Now);

    /// <summary>Capital and inspiration are computed for the minutes, everything else for the hours.</summary>
    private CampusTimePayout Camp(long minutes, long hours, int times, bool usingStones)
    {
        if (campus.ConquestLevel < CampusUtils.FIRST_CAMP_FLOOR)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        var campers = (Data.LastFFMobs ?? []).ConvertAll(Owned);
        var copy = CommonUtils.Copy(Data);
        var payout = ClientCampus.CalculateFastForwardPayout(
            rules, copy, campus.ConquestLevel, Seated(), campers, usingStones, [.. campus.Capital!], campus.CapitalIndex,
            [.. campus.Inspiration!], campus.InspirationIndex,
            ClientCampus.StepsOf(minutes), Today, player.VipLevel);

        var longer = hours * 60f / minutes;
        payout.CampusRankXp = (long)(payout.CampusRankXp * longer);
        payout.ConquestRankXp = (long)(payout.ConquestRankXp * longer);
        payout.TimePassed = hours * 3600;
        payout.Payout = Prolong(payout.Payout!, copy, longer);
        ClientCampus.AdvanceTimeAccessories(payout.TimePassed, campus.ConquestLevel, Data, rules, payout, AccessoryNames());
        Receive(payout);
        foreach (var camper in campers)
            player.Add(Stock.CharacterAffinity, camper.Monster!.CharacterName!, CampusUtils.CAMP_AFFINITY_PER_HOUR * hours);
        player.Did(Deed.Camp, times);
        return payout;
    }

    private PackagePayout Prolong(PackagePayout reckoned, CampusData copy, float longer)
    {
        var payout = new PackagePayout();
        if (reckoned.Currency?.GetValueOrDefault(Constants.GOLD) is { } gold and > 0)
            payout.AddCurrency(Constants.GOLD, (long)(gold * longer));

        Data.HistoryRemainder = AddItem(ImproveItemName.BottledHistoryLight, Data.HistoryRemainder, copy.HistoryRemainder);
        Data.PeculiarityRemainder = AddItem(ImproveItemName.RarePeculiarDust, Data.PeculiarityRemainder, copy.PeculiarityRemainder);
        Data.XpGemsRemainder = AddItem(ImproveItemName.ExpSeed, Data.XpGemsRemainder, copy.XpGemsRemainder);
        Data.ArcaneRemainder = AddTicket(Constants.ARCANE_LIGHT, Data.ArcaneRemainder, copy.ArcaneRemainder);
        Data.ArcadeRemainder = AddTicket(Constants.EGG_WARMING_TICKET, Data.ArcadeRemainder, copy.ArcadeRemainder);
        return payout;

        float AddItem(ImproveItemName item, float before, float after)
        {
            var (count, remainder) = ClientCampus.CalculateFastForwardImproveItemIntAndRemainder(reckoned, before, after, longer, item);
            if (count > 0)
                payout.AddImproveItems(item, count);
            return remainder;
        }

        float AddTicket(string ticket, float before, float after)
        {
            var (count, remainder) = ClientCampus.CalculateFastForwardTicketIntAndRemainder(reckoned, before, after, longer, ticket);
            if (count > 0)
                payout.AddTickets(ticket, count);
            return remainder;
        }
    }
}
