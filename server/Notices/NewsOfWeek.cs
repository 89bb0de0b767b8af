using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A notice at home, as "Server/News.json" has it. Its texts are "UI/News{Name}", "…Short" and "…Text".</summary>
public sealed class NewsOfWeek
{
    private const int LastWeek = 52;

    /// <summary>The week of the year. A 53rd counts as the 52nd.</summary>
    public int[] Weeks { get; set; } = [];
    public string? BannerImage { get; set; }

    /// <summary>The notices of this week, by the shard's clock.</summary>
    public static Dictionary<string, NewsClient> On(int shard, long now, WorldContent content)
    {
        var today = content.DayOn(shard, now);
        var monday = Tally.FirstDayOf(Period.Week, today);
        var week = Math.Min(LastWeek, ISOWeek.GetWeekOfYear(DateTime.UnixEpoch.AddDays(monday)));
        var start = content.NextDayOn(shard, now) - (today - monday + 1) * Constants.SECONDS_IN_DAY;
        return content.News.Where(x => x.Value.Weeks.Contains(week)).Select((x, i) => (x.Key, News: x.Value.Describe(x.Key, start, -i)))
            .ToDictionary(static x => x.Key, static x => x.News);
    }

    private NewsClient Describe(string name, long start, int arrange) => new()
    {
        Template = "Home/NewsRow",
        Title = $"UI/News{name}",
        Textshort = $"UI/News{name}Short",
        Textlong = $"UI/News{name}Text",
        BannerImage = BannerImage,
        Start = start,
        Arrange = arrange,
    };
}
