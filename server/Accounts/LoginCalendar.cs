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

    public bool IsForBeginners(PlayerRecord record) => record.LoginBonusesClaimed < Beginners.Count;

    /// <summary>The day within the week, from 0.</summary>
    public int PositionOf(PlayerRecord record) => record.LoginBonusesClaimed % Week;

    public string NextOf(PlayerRecord record) => WeekOf(record)[PositionOf(record)].Pkg;

    public List<LoginPackage> WeekOf(PlayerRecord record)
    {
        var beginner = IsForBeginners(record);
        var track = beginner ? Beginners : Everybody;
        var first = record.LoginBonusesClaimed - PositionOf(record) - (beginner ? 0 : Beginners.Count);
        return [.. Enumerable.Range(0, Week).Select(x => new LoginPackage(track[(first + x) % track.Count], beginner))];
    }
}
