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
    public long NowUTX => CommonUtils.UnixTimeSeconds();
    public DateTime Now => CommonUtils.DateTimeFromUTX(NowUTX);
    public DateTime LocalNow => Now.ToLocalTime();
    public DayOfWeek DayofWeek => Now.DayOfWeek;
}

/// <summary>Both in seconds since 1970.</summary>
public sealed record TimeChangedMessage(long OldTime, long NewTime);
