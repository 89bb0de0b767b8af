using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The time that is left until a moment, once a second, until none is left.</summary>
public abstract class CountdownText : TimerText
{
    private const float DurationSecond = 1;

    [Authored] private WiredEvent onCountdownEnd = new();

    /// <summary>Each number is followed by its unit in the player's language.</summary>
    [Authored] private bool useLocalizedDividers;
    [Inject] private ITimeService timeService = null!;
    [Inject] private ILocalization localization = null!;
    private float elapsedSecond = DurationSecond;

    public bool CountdownFinished { get; set; }

    /// <summary>In seconds since 1970, UTC.</summary>
    public long Timestamp { get; protected set; }

    public WiredEvent CountdownEnded => onCountdownEnd;

    protected void UpdateCountdown()
    {
        var left = Math.Clamp(Timestamp - timeService.NowUTX, 0, int.MaxValue);
        Show(TimeSpan.FromSeconds(left));
        if (left > 0)
            return;
        CountdownFinished = true;
        if (Timestamp != 0)
            onCountdownEnd.Invoke();
    }

    protected override string? UnitText(string unit) => useLocalizedDividers ? localization.GetLocalizedString(unit) : null;

    protected override void OnLateUpdate()
    {
        if (CountdownFinished)
            return;
        if (elapsedSecond < DurationSecond)
        {
            elapsedSecond += Host.Time.Delta;
            return;
        }
        elapsedSecond = 0;
        UpdateCountdown();
    }
}

/// <summary>Counts down to a moment that is set by code.</summary>
public sealed class CountdownComponent : CountdownText
{
    /// <summary>The next second shows it.</summary>
    public void SetTimestamp(long timestamp, bool dontStartCountdown = false) => (Timestamp, CountdownFinished) = (timestamp, dontStartCountdown);
}

/// <summary>Counts down to a moment of the view model.</summary>
public abstract class BoundCountdown : CountdownText
{
    [Authored] private PropertyBindingReference<long> m_Timestamp = new();

    protected override void OnEnabled() => m_Timestamp.Bind(this, OnTimestampChanged);

    protected override void OnDisabled() => m_Timestamp.Unbind(OnTimestampChanged);

    private void OnTimestampChanged(long timestamp)
    {
        (Timestamp, CountdownFinished) = (timestamp, false);
        UpdateCountdown();
    }
}

/// <summary>Days, hours, minutes and seconds.</summary>
public sealed class Countdown : BoundCountdown;

/// <summary>Shows only the largest unit that is left.</summary>
public sealed class CountdownSingleField : BoundCountdown
{
    /// <summary>A day and an hour are two days.</summary>
    [Authored] private bool roundUp = true;

    protected override void Write(TimeSpan time)
    {
        var more = roundUp ? 1 : 0;
        if (ShowsDays && time.Days > 0)
            WriteField(time.Days + more, 1, "CountdownDays");
        else if (ShowsHours && time.Hours > 0)
            WriteField(time.Hours + more, 2, "CountdownHours");
        else if (ShowsMinutes && time.Minutes > 0)
            WriteField(time.Minutes, 2, "CountdownMinutes");
        else if (ShowsSeconds)
            WriteField(time.Seconds, 2, "CountdownSeconds");
    }
}
