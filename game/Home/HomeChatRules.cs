using System.Globalization;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A line that the character may say now. The smallest priority wins.</summary>
public readonly record struct HomeScreenScheduleItemResult(int Priority, string Node, HomeScreenChatType Type);

/// <summary>What decides which lines may be said at a moment.</summary>
public sealed record HomeChatMoment(long NowUTX, HomeData State)
{
    public string Character { get; init; } = "";
    public string Script { get; init; } = "";
    public int AffinityLevel { get; init; }
    public bool HasMail { get; init; }

    /// <summary>Months and days from 1 on; 0 if the player has set none.</summary>
    public (int Month, int Day) PlayerBirthday { get; init; }

    public DateTime Local => LocalTimeOf(NowUTX);

    public static DateTime LocalTimeOf(long utx) => CommonUtils.DateTimeFromUTX(utx).ToLocalTime();
}

/// <summary>Decides which lines a character may say, by the schedule. Times of day, months and days are those of the player's clock.</summary>
public sealed class HomeChatRules
{
    private const string CharBirthday = nameof(CharBirthday);
    private const string PlayerBirthday = nameof(PlayerBirthday);
    private const string Linden = "lin";
    private const long Hour = 3_600;
    private const long Day = 24 * Hour;

    private readonly ILookup<HomeScreenChatType, HomeScreenChatSchedule> entries;
    private readonly HashSet<string> oncePerDay;
    private readonly Dictionary<string, (DateOnly Start, DateOnly End)> specialDays = new(StringComparer.OrdinalIgnoreCase);

    /// <param name="report">Called for dates that can't be read. All others still count.</param>
    public HomeChatRules(HomeScreenChat chat, Action<string> report)
    {
        entries = (chat.Schedule ?? []).ToLookup(x => x.Type);
        oncePerDay = [.. (chat.Schedule ?? []).Where(x => x.OncePerDay).Select(x => x.Title ?? "")];
        foreach (var special in chat.SpecialSched ?? [])
        {
            if (TryReadDate(special.Start, out var start) && TryReadDate(special.End, out var end))
                specialDays[special.Name ?? ""] = (start, end);
            else
                report($"Error parsing special schedule {special.Name} start:{special.Start} end:{special.End}; a month and a day are expected, such as 12/31");
        }
    }

    public List<HomeScreenScheduleItemResult> Find(IEnumerable<HomeScreenChatType> types, HomeChatMoment moment) =>
        [.. types.SelectMany(
            type => entries[type].Where(x => MayBeSaid(x, type, moment)).Select(x => new HomeScreenScheduleItemResult(x.Priority, x.Title ?? "", type)))];

    public static void FilterByPriority(List<HomeScreenScheduleItemResult> items)
    {
        if (items.Count > 0 && items.Min(x => x.Priority) is var best)
            items.RemoveAll(x => x.Priority > best);
    }

    /// <summary>Records that a line was said.</summary>
    /// <returns>Whether there is something to save.</returns>
    public bool Record(HomeData state, HomeScreenChatType type, string script, string title, long now)
    {
        var isTimed = type is HomeScreenChatType.Set or HomeScreenChatType.Inbox or HomeScreenChatType.FirstHomeToday or HomeScreenChatType.FirstHome2Days;
        if (isTimed)
            state.First2DaysUtx = now;
        if (type == HomeScreenChatType.Set)
            state.SetUtx = now;
        else if (type == HomeScreenChatType.Inbox)
            state.InboxUtx = now;
        else if (type == HomeScreenChatType.FirstHomeToday)
            state.FirstTodayUtx = now;
        if (!oncePerDay.Contains(title))
            return isTimed;
        (state.OncePerDay ??= [])[KeyOf(script, title)] = now;
        return true;
    }

    /// <summary>Makes lines of this type due again, including those that are said once a day.</summary>
    public void Forget(HomeData state, HomeScreenChatType type)
    {
        foreach (var key in (state.OncePerDay ?? []).Keys.Where(key => entries[type].Any(x => key.EndsWith("-" + x.Title, StringComparison.Ordinal))).ToArray())
            state.OncePerDay!.Remove(key);
        if (type == HomeScreenChatType.Set)
            state.SetUtx = null;
        else if (type == HomeScreenChatType.Inbox)
            state.InboxUtx = null;
        else if (type == HomeScreenChatType.FirstHomeToday)
            state.FirstTodayUtx = null;
        else if (type == HomeScreenChatType.FirstHome2Days)
            state.First2DaysUtx = null;
    }

    private bool MayBeSaid(HomeScreenChatSchedule entry, HomeScreenChatType type, HomeChatMoment moment)
    {
        var (local, state) = (moment.Local, moment.State);
        var isSpecial = TryFindSpecialDays(entry, moment, out var isToday);
        var isDue = type switch
        {
            HomeScreenChatType.Set => state.SetUtx is not { } last || Math.Abs(moment.NowUTX - last) >= 3 * Hour,
            HomeScreenChatType.Inbox => moment.HasMail && (state.InboxUtx is not { } last || Math.Abs(moment.NowUTX - last) > Day),
            HomeScreenChatType.FirstHomeToday => isSpecial || state.FirstTodayUtx is not { } last || Math.Abs(moment.NowUTX - last) > Day,
            HomeScreenChatType.FirstHome2Days => state.First2DaysUtx is { } last && Math.Abs(moment.NowUTX - last) > 2 * Day,
            _ => true,
        };
        return isDue
            && (entry.AffinityMin == 0 || moment.AffinityLevel >= entry.AffinityMin)
            && (entry.AffinityMax == 0 || moment.AffinityLevel <= entry.AffinityMax)
            && (!entry.OncePerDay || !WasSaidToday(state, KeyOf(moment.Script, entry.Title ?? ""), local))
            && (entry.SeasonStart < 1 || entry.SeasonEnd < 1 || local.Month >= entry.SeasonStart && local.Month <= entry.SeasonEnd)
            && (!isSpecial || isToday)
            && IsTime(entry, moment.Character.StartsWith(Linden, StringComparison.OrdinalIgnoreCase), local.TimeOfDay);
    }

    /// <summary>Finds the days of a birthday or holiday. A name that the schedule doesn't list restricts nothing.</summary>
    private bool TryFindSpecialDays(HomeScreenChatSchedule entry, HomeChatMoment moment, out bool isToday)
    {
        var today = DateOnly.FromDateTime(moment.Local);
        isToday = false;
        if (string.IsNullOrEmpty(entry.SpecialSched))
            return false;
        if (entry.SpecialSched == PlayerBirthday)
        {
            var (month, day) = moment.PlayerBirthday;
            // Who was born on the 29th of February celebrates on the 28th in other years.
            isToday = month == today.Month && today.Day == Math.Min(day, DateTime.DaysInMonth(today.Year, today.Month));
            return true;
        }
        var isBirthday = entry.SpecialSched.Equals(CharBirthday, StringComparison.OrdinalIgnoreCase);
        if (specialDays.TryGetValue(isBirthday ? moment.Character : entry.SpecialSched, out var days))
            isToday = today >= InYear(days.Start, today.Year) && today <= InYear(days.End, today.Year);
        else if (!isBirthday)
            return false;
        return true;
    }

    private static bool WasSaidToday(HomeData state, string key, DateTime local) =>
        state.OncePerDay?.TryGetValue(key, out var last) == true && HomeChatMoment.LocalTimeOf(last).Date == local.Date;

    private static bool IsTime(HomeScreenChatSchedule entry, bool isLinden, TimeSpan time)
    {
        var (start, end, start2, end2) = isLinden
            ? (entry.StartLinden, entry.EndLinden, entry.StartLinden2, entry.EndLinden2)
            : (entry.Start, entry.End, entry.Start2, entry.End2);
        return string.IsNullOrEmpty(start) && string.IsNullOrEmpty(start2) || IsWithin(start, end) || IsWithin(start2, end2);

        bool IsWithin(string? from, string? to) =>
            !string.IsNullOrEmpty(from) && !string.IsNullOrEmpty(to) && time >= ReadTime(from) && time < ReadTime(to) + TimeSpan.FromSeconds(1);
    }

    private static TimeSpan ReadTime(string text)
    {
        var parts = text.Split(':', StringSplitOptions.RemoveEmptyEntries);
        return new(Read(0), Read(1), 0);

        int Read(int index) => index < parts.Length && int.TryParse(parts[index], CultureInfo.InvariantCulture, out var value) ? value : 0;
    }

    private static bool TryReadDate(string? text, out DateOnly date) =>
        DateOnly.TryParseExact($"2024/{text}", "yyyy/M/d", CultureInfo.InvariantCulture, DateTimeStyles.None, out date);

    /// <summary>In years without a 29th of February it counts as the 1st of March.</summary>
    private static DateOnly InYear(DateOnly date, int year) => new DateOnly(year, date.Month, 1).AddDays(date.Day - 1);

    private static string KeyOf(string script, string title) => $"{Path.GetFileNameWithoutExtension(script)}-{title}";
}
