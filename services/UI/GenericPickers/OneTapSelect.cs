using Brindle;

namespace Nightlore;

/// <summary>A row that may have a reason not to be chosen.</summary>
public interface ISelectable
{
    /// <summary>The key of the reason; none when the row can be chosen.</summary>
    string? SelectionError { get; }
    List<object>? SelectionErrorArgs { get; }

    /// <summary>The player may choose it all the same, after a question.</summary>
    bool AllowErrorBypass { get; }
}

/// <summary>One press chooses a row and closes the popup, unless there is a reason against it.</summary>
internal static class OneTapSelect
{
    public static async Task ChooseAsync<T>(T? row, Action<T>? onSelect, Action onFinish, IPopupFactory popupFactory) where T : class, ISelectable
    {
        if (row is null)
            return;
        if (row.SelectionError is { } error)
        {
            if (!row.AllowErrorBypass)
            {
                await popupFactory.ShowWarningPopupOnTopForKeyAsync(error, args: row.SelectionErrorArgs);
                return;
            }
            if (!await popupFactory.ShowConfirmationPopupOnTopForKeyAsync(error, error + "Confirm", args: row.SelectionErrorArgs))
                return;
        }
        onSelect?.Invoke(row);
        onFinish();
    }

    /// <summary>An observable list is shown itself, so that it may still change; any other is copied.</summary>
    public static ListModel<T> RowsOf<T>(object? rows) => rows as ListModel<T> ?? (rows is IReadOnlyList<T> list ? new([.. list]) : []);
}
