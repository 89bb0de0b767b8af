using Duskmere;

namespace Nightlore;

public interface ITimeService
{
    /// <summary>Seconds since 1970 in UTC.</summary>
    long NowUTX { get; }
    DateTime Now { get; }
}

/// <summary>The game's clock, in whole seconds.</summary>
[GameService]
public sealed class TimeService : ITimeService
{
    private const long SecondsPutOff = 5;

    public long NowUTX => CommonUtils.UnixTimeSeconds();
    public DateTime Now => CommonUtils.DateTimeFromUTX(NowUTX);
    public DateTime LocalNow => Now.ToLocalTime();
    public DayOfWeek DayofWeek => Now.DayOfWeek;

    /// <summary>
    /// A moment that the server names as still to come. Where this device's clock is ahead, it may have passed here. Then it is put off, so that a countdown
    /// ends again and the server is asked once more, ever more rarely.
    /// </summary>
    public static long StillToCome(long moment)
    {
        var now = CommonUtils.UnixTimeSeconds();
        return moment == 0 || moment > now ? moment : now + Math.Max(SecondsPutOff, now - moment);
    }
}

/// <summary>Both in seconds since 1970.</summary>
public sealed record TimeChangedMessage(long OldTime, long NewTime);
