using Duskmere;

namespace Nightlore.Server;

/// <summary>Sends by letter what a player has earned on past days and weeks, but not claimed.</summary>
internal static class MissionRest
{
    /// <summary>Days on which the player logged in.</summary>
    private const int DaysLookedAt = 7;

    public static void Send(Call call)
    {
        var player = call.Player;
        var days = player.DaysOf(Deed.LogIn).Where(x => x < player.Today).TakeLast(DaysLookedAt).ToArray();
        List<string> rewards = [.. days.SelectMany(x => TakeDay(PlayerOn(x, call), call.Content.Missions))];
        // After the days: their points count for the weeks.
        foreach (var week in days.Select(static x => Tally.FirstDayOf(Period.Week, x)).Distinct().Where(x => x + 7 <= player.Today))
            rewards.AddRange(TakeWeek(PlayerOn(week + 6, call), player.Done(Deed.LogIn) - player.DoneSince(Deed.LogIn, week + 7), call));
        if (rewards.Count == 0)
            return;

        call.World.Store(player.Uid, player.Missions.Claims);
        var rest = new PackagePayout();
        rewards.ForEach(x => rest.AddPayout(call.Content.Payout(x)));
        Mail.Send(call, player.Uid, "MissionRest", rest);
    }

    /// <summary>The player in the last second of that day.</summary>
    private static Player PlayerOn(long day, Call call) =>
        new(call.Player.Uid, call.World, call.Content, call.NextDay - (call.Player.Today - day) * Constants.SECONDS_IN_DAY - 1);

    private static IEnumerable<string> TakeDay(Player player, MissionRules rules)
    {
        var book = player.Missions;
        // All others bring the points that some are paid for.
        foreach (var mission in rules.Daily.Where(book.IsOpen).OrderBy(static x => x.Task == DailyMissionTask.MissionTask))
        {
            if (book.Count(mission.Task) < mission.Goal || !book.DailiesClaimed.Add(mission.Name))
                continue;
            player.Did(Deed.EarnActivity, mission.Points);
            yield return mission.Reward;
        }
    }

    private static IEnumerable<string> TakeWeek(Player player, long nights, Call call)
    {
        var (rules, book) = (call.Content.Missions, player.Missions);
        var claims = book.ClaimsOfWeek;
        var start = player.Now + 1 - 7 * Constants.SECONDS_IN_DAY;
        foreach (var page in rules.Pages
            .Where(x => SpecialsHandler.HasCome(x.Name, player.Record, nights, call.Content) && !SpecialsHandler.HasEnded(x.Name, start, call.Content)))
        {
            var last = call.Content.DayOn(player.ProfileSeen.Shard, SpecialsHandler.EndOfWeek(page.Name, player, call.Content) - 1);
            foreach (var mission in page.Missions.Values)
            {
                if (book.Count(mission.Task, last) >= mission.Goal && claims.Missions.Add(mission.Name))
                    yield return mission.Reward;
            }
        }
        while (claims.HighActivity < book.StepsReached)
            yield return rules.HighActivity[claims.HighActivity++];
    }
}
