using Duskmere;

namespace Nightlore.Server;

/// <summary>A present for each day on which a player comes: first the beginners' week, then one week after the other, over and over.</summary>
public sealed class LoginCalendar
{
    private const int Week = 7;

    private const string Present = "login present";

    /// <summary>Names of packages, in whole weeks like the other track.</summary>
    public List<string> Beginners { get; set; } = [];
    public List<string> Everybody { get; set; } = [];

    /// <summary>Kept by day: one that comes back, because somebody sets the clock, brings nothing more.</summary>
    public static bool IsClaimed(Player player) => player.Used(Present, Period.Day) > 0;

    public static void Claim(Player player) => player.Use(Present, 1, Period.Day, refusal: APIExceptionConstants.ALREADY_CLAIMED);

    /// <summary>How many presents came before that of today, whether the player has it already or not.</summary>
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
