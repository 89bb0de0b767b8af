using System.Globalization;
using System.Text;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Puts a time into a localized text, as its variable "countdown".</summary>
public abstract class TimerText : Component
{
    private const string VariableName = "countdown";

    [Authored] private LocalizeTextEvent localizeText = null!;
    [Authored] private bool showDays;
    [Authored] private bool showHours;
    [Authored] private bool showMinutes;
    [Authored] private bool showSeconds;

    /// <summary>A leading field is left out while it and all before it are zero.</summary>
    [Authored] private bool hideDaysIfZero;
    [Authored] private bool hideHoursIfZero;
    [Authored] private bool hideMinutesIfZero;
    [Authored] private int maxFieldsToShow = 4;
    private readonly StringBuilder formatBuilder = new();
    private StringVariable countdownVariable = null!;
    private int fields;

    protected bool ShowsDays => showDays;
    protected bool ShowsHours => showHours;
    protected bool ShowsMinutes => showMinutes;
    protected bool ShowsSeconds => showSeconds;

    protected override void OnCreated()
    {
        var text = localizeText.StringReference;
        if (text.Get(VariableName) is not StringVariable variable)
            text.Set(VariableName, variable = new());
        countdownVariable = variable;
    }

    protected void Show(TimeSpan time)
    {
        formatBuilder.Clear();
        fields = 0;
        Write(time);
        while (formatBuilder is [.., ' '])
            formatBuilder.Length--;
        // The text is made anew by itself, and only when this really changes it.
        if (!formatBuilder.Equals(countdownVariable.Value.AsSpan()))
            countdownVariable.Value = formatBuilder.ToString();
    }

    protected virtual void Write(TimeSpan time)
    {
        if (showDays && (!hideDaysIfZero || time.Days > 0))
            WriteField(time.Days, 1, "CountdownDays");
        if (showHours && (!hideHoursIfZero || time.TotalHours >= 1))
            WriteField(time.Hours, 2, "CountdownHours");
        if (showMinutes && (!hideMinutesIfZero || time.TotalMinutes >= 1))
            WriteField(time.Minutes, 2, "CountdownMinutes");
        if (showSeconds)
            WriteField(time.Seconds, 2, "CountdownSeconds");
    }

    protected void WriteField(int value, int digits, string unit)
    {
        if (fields++ >= maxFieldsToShow)
            return;
        var divider = UnitText(unit);
        if (divider is null && formatBuilder.Length > 0)
            formatBuilder.Append(':');
        formatBuilder.Append(value.ToString(digits == 1 ? "D1" : "D2", CultureInfo.InvariantCulture)).Append(divider);
    }

    /// <summary>What follows a number, with the space before the next one; none where numbers are joined by colons.</summary>
    protected virtual string? UnitText(string unit) => null;
}
