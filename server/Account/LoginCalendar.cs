using Duskmere;

namespace Nightlore.Server;

/// <summary>One present a day for players who log in: first the beginners' week, then the other weeks in turn.</summary>
public sealed class LoginCalendar
{
    private const int Week = 7;

    private const string Present = "login present";

    /// <summary>Names of packages, seven for each week.</summary>
    public List<string> Beginners { get; set; } = [];
    public List<string> Everybody { get; set; } = [];

    /// <summary>Claims are stored by day, so setting the clock back brings no second present.</summary>
    public static bool IsClaimed(Player player) => player.Used(Present, Period.Day) > 0;

    public static void Claim(Player player) => player.Use(Present, 1, Period.Day, refusal: APIExceptionConstants.ALREADY_CLAIMED);

    /// <summary>The number of presents before today's, whether today's was claimed or not.</summary>
    public static int BeforeToday(Player player, PlayerRecord record) => Math.Max(0, record.LoginBonusesClaimed - (IsClaimed(player) ? 1 : 0));

    public bool IsForBeginners(int before) => before < Beginners.Count;

    /// <summary>The day within the week, from 0.</summary>
    public static int PositionOf(int before) => before % Week;

    public string PresentOf(int before) => WeekOf(before)[PositionOf(before)].Pkg;

    public List<LoginPackage> WeekOf(int before)
    {
        var beginner = IsForBeginners(before);
        var track = beginner ? Beginners : Everybody;
        var first = before - PositionOf(before) - (beginner ? 0 : Beginners.Count);
        return [.. Enumerable.Range(0, Week).Select(x => new LoginPackage(track[(first + x) % track.Count], beginner))];
    }
}
