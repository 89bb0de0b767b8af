using Duskmere;

namespace Nightlore.Server;

/// <summary>Spins a wheel by published odds. The number of spins earns bonuses, some of them repeatedly.</summary>
internal sealed class TimedCumulativeBonusPackageHandler : RequestHandler<TimedCumulativeBonusPackageRequest, TimedCumulativeBonusPackageResponse>
{
    public override TimedCumulativeBonusPackageResponse Answer(TimedCumulativeBonusPackageRequest request, Call call)
    {
        var specials = Packages(call);
        if (request.Name is not { } name || !specials.TryGetValue(name, out var special) || call.Now < special.Start || call.Now >= special.Stop)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);

        var player = call.Player;
        var odds = call.Content.Read<Dictionary<string, PackageOdds>>("Server/TimedSpins.json")[special.BasePackage];
        var (tuesday, friday) = (Next(DayOfWeek.Tuesday, call), Next(DayOfWeek.Friday, call));
        var book = call.World.Get<SpinBook>(player.Uid, name);
        book.BringUpTo(call.Now, Math.Min(tuesday, friday));

        var spins = Pay(request, special, name, player);
        return new()
        {
            Payout = spins == 0 ? null : Spin(spins, special, name, odds, book, call),
            Spin1Cost = special.Spin1Cost,
            Spin10Cost = special.Spin10Cost,
            FreeSpinsUsed = player.Used(FreeSpinsOf(name), Period.Day),
            Level = book.Level,
            ResettingLevel = book.ResettingLevel,
            PackageOdds = odds,
            NextTuesdayTicks = CommonUtils.DateTimeFromUTX(tuesday).Ticks,
            NextFridayTicks = CommonUtils.DateTimeFromUTX(friday).Ticks,
        };
    }

    public static Dictionary<string, TimedCumulativeBonusPackage> Packages(Call call) =>
        call.Content.Once(static x => x.Catalogues.Read<Dictionary<string, TimedCumulativeBonusPackage>>("TimedCumulativeBonusPackage.json"));

    public static bool HasFreeSpin(string name, Call call) => call.Player.Used(FreeSpinsOf(name), Period.Day) < Packages(call)[name].FreePerDay;

    /// <returns>How many spins are paid.</returns>
    private static int Pay(TimedCumulativeBonusPackageRequest request, TimedCumulativeBonusPackage special, string name, Player player)
    {
        if (request.FreeSpin)
        {
            player.Use(FreeSpinsOf(name), special.FreePerDay, Period.Day, refusal: APIExceptionConstants.ALREADY_CLAIMED);
            return 1;
        }
        var spins = request.Buy10 ? 10 : request.Buy1 ? 1 : 0;
        var stones = request.Buy10 ? special.Spin10Cost : special.Spin1Cost;
        if (spins == 0)
            return 0;
        if (request.UseTickets)
        {
            player.Pay(new() { Tickets = new() { [Constants.TIMED_CUMULATIVE_BONUS_Ticket] = spins } });
            return spins;
        }
        player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = stones } });
        player.Did(Deed.SpendStonesOnSpins, stones);
        return spins;
    }

    private static PackagePayout Spin(int spins, TimedCumulativeBonusPackage special, string name, PackageOdds odds, SpinBook book, Call call)
    {
        var payout = new PackagePayout();
        var highest = special.CumulativeBonuses?.Keys.DefaultIfEmpty().Max() ?? 0;
        for (var spin = 0; spin < spins; spin++)
        {
            payout.AddPayout(call.Chance.Draw(odds));
            book.Level++;
            book.ResettingLevel++;
            if (special.OneTimeCumulativeBonuses?.GetValueOrDefault(book.Level) is { } once)
                payout.AddPayout(call.Content.Payout(once));
            if (special.CumulativeBonuses?.GetValueOrDefault(book.ResettingLevel) is { } bonus)
                payout.AddPayout(call.Content.Payout(bonus));
            if (book.ResettingLevel == highest)
                book.ResettingLevel = 0;
        }
        call.World.Store(call.Player.Uid, book, name);
        call.Player.Receive(payout);
        return payout;
    }

    /// <summary>The beginning of that day on the player's shard.</summary>
    private static long Next(DayOfWeek day, Call call)
    {
        // Day 0 was a Thursday.
        var tomorrow = (int)((call.Player.Today + 1 + (int)DayOfWeek.Thursday) % 7);
        return call.NextDay + ((int)day - tomorrow + 7) % 7 * Constants.SECONDS_IN_DAY;
    }

    private static string FreeSpinsOf(string name) => $"free spins of {name}";
}
