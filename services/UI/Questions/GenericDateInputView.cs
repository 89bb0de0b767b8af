using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Asks for a day and a month.</summary>
/// <remarks>User objects: title, placeholder and both buttons as keys of texts, then the cost.</remarks>
public sealed class GenericDateInputView : InputView<GenericDateInputViewModel, (int Day, int Month)>
{
    private const int LeapYear = 1996;

    [Authored] private Dropdown m_MonthsDropdown = null!;
    [Authored] private Dropdown m_DaysDropdown = null!;
    [Inject] private ILocalization localization = null!;

    private Task months = Task.CompletedTask;
    private int day = 1;
    private int month = 1;

    /// <summary>Day and month, both from 1. Ends when the popup is gone.</summary>
    public async Task<InputResult<(int Day, int Month)>> GetDateAsync(int birthDay = 1, int birthMonth = 1)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(birthMonth, 1);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(birthMonth, 12);
        // The list must stand before a month can be chosen in it.
        await months;
        if (IsDestroyed)
            return InputResult<(int, int)>.Failure();
        (day, month) = (birthDay, birthMonth);
        m_MonthsDropdown.SetValueWithoutNotify(month - 1);
        FillDays();
        return await AskAsync(() => (m_DaysDropdown.Value + 1, m_MonthsDropdown.Value + 1));
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        SetTexts(userObjects, m_Title, m_PlaceHolder, m_ConfirmButtonText, m_CancelButtonText);
        months = FillMonthsAsync();
        FillDays();
        m_DaysDropdown.OnValueChanged.AddListener(x => day = x + 1);
        ViewModel.Initialize(TryGetUserObject<long>(userObjects, 4, out var cost) ? cost : 0);
    }

    private async Task FillMonthsAsync()
    {
        var names = CultureInfo.GetCultureInfo("en-US").DateTimeFormat.MonthNames.Where(x => x.Length > 0);
        m_MonthsDropdown.SetOptions((await Task.WhenAll(names.Select(x => localization.GetLocalizedFormatAsync("UI/" + x)))).Select(x => x ?? ""));
        m_MonthsDropdown.OnValueChanged.AddListener(x =>
        {
            month = x + 1;
            FillDays();
        });
        m_MonthsDropdown.SetValueWithoutNotify(month - 1);
    }

    /// <summary>Birthdays may fall on the 29th of February.</summary>
    private void FillDays()
    {
        var count = DateTime.DaysInMonth(LeapYear, month);
        day = Math.Clamp(day, 1, count);
        m_DaysDropdown.SetOptions(Enumerable.Range(1, count).Select(x => x.ToString(CultureInfo.InvariantCulture)));
        m_DaysDropdown.SetValueWithoutNotify(day - 1);
    }
}
