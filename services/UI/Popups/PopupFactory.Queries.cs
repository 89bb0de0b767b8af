using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    public int Depth => stack.Entries.Count;

    /// <summary>The last screen is never closed, only replaced.</summary>
    public bool CanClosePopupOnTop => stack.Entries.Count > 1;

    public PopupStackEntry? GetCurrentEntry() => stack.Top;

    public IVisualCanvasBase? GetCurrentPopup() => GetCurrentEntry()?.Popup;

    public IPopupCreationSettings? GetCurrentPopupCreationSetting() => GetCurrentEntry()?.Setting;

    public bool IsCurrentPopup(IVisualViewModel viewModel) => GetCurrentPopup().Live() is { } view && ReferenceEquals(view.ViewModelHandle, viewModel);

    public bool IsCurrentPopupAddress(string address) => GetCurrentEntry()?.Setting.Address == address;

    /// <summary>False only when a view of exactly this class is on top.</summary>
    public bool CanPopup(Type implementType) => GetCurrentEntry() is not { } top || (top.Popup.Live()?.GetType() ?? top.Setting.ViewType) != implementType;

    public bool CanPopupWithAddress(string address) => TryGetPopupSettingByAddress(address, out var setting) && setting!.ViewType is { } type && CanPopup(type);

    public bool CanChangeToPopup<ImplementT>() where ImplementT : class, IVisualCanvasBase => IsNotOnTop<ImplementT>();

    public bool CanShowPopupOnTop<ImplementT>() where ImplementT : class, IVisualCanvasBase => IsNotOnTop<ImplementT>();

    public T? FindTopPopup<T>(Func<T, bool>? predicate = null) where T : class
    {
        foreach (var entry in stack.Pinned)
        {
            if (entry.Popup is T found && (predicate is null || predicate(found)))
                return found;
        }
        foreach (var entry in stack.Entries)
        {
            if (entry.Popup is T found && (predicate is null || predicate(found)))
                return found;
        }
        return null;
    }

    public T? FindBottomPopup<T>(Func<T, bool>? predicate = null) where T : class
    {
        T? last = null;
        foreach (var entry in stack.Entries)
        {
            if (entry.Popup is T found && (predicate is null || predicate(found)))
                last = found;
        }
        return last ?? stack.Pinned.Select(x => x.Popup).OfType<T>().LastOrDefault(x => predicate is null || predicate(x));
    }

    /// <exception cref="NullReferenceException">There is no predicate.</exception>
    public IPopupFactoryStackEntry? FindTopEntry(Func<IPopupFactoryStackEntry, bool> predicate)
    {
        if (predicate is null)
            throw new NullReferenceException("Predicate must be used to help search for the entry");
        return stack.Pinned.Find(x => predicate(x)) ?? stack.Entries.FirstOrDefault(x => predicate(x));
    }

    public ImplementT? GetVisiblePopup<ImplementT>(Func<ImplementT, bool>? predicate = null) where ImplementT : class
    {
        foreach (var entry in stack.Pinned)
        {
            if (entry.Popup is ImplementT pinned && (predicate is null || predicate(pinned)))
                return pinned;
        }
        return GetCurrentPopup() is ImplementT top && (predicate is null || predicate(top)) ? top : null;
    }

    /// <summary>Whether there is such a view; one that still loads doesn't count.</summary>
    public bool StackContainsPopupType<T>() where T : class => FindTopPopup<T>() is not null;

    public bool StackContainsOrWillContainPopupType<T>() where T : class =>
        stack.Entries.Any(static x => x.Setting.ViewType == typeof(T)) || stack.Pinned.Exists(static x => x.Setting.ViewType == typeof(T));

    public int GetStackDepthForPopup(IVisualBase view)
    {
        var above = 0;
        foreach (var entry in stack.Entries)
        {
            if (ReferenceEquals(entry.Popup, view))
                return stack.Entries.Count - 1 - above;
            above++;
        }
        return -1;
    }

    /// <summary>From the top; waits for each view that still loads.</summary>
    public async IAsyncEnumerable<IVisualCanvasBase?> GetPopupsAsyncEnumerable()
    {
        foreach (var entry in stack.Entries.ToArray())
        {
            if (!entry.PopupOperation.IsDone)
                await entry.PopupOperation.WaitAsync();
            yield return entry.Popup;
        }
    }

    private bool IsNotOnTop<T>() where T : class
    {
        if (GetCurrentEntry() is not { } top)
            return true;
        return top.Popup.Live() is { } view ? view is not T : top.Setting.ViewType != typeof(T);
    }

    private int IndexOfPinnedPopup(IVisualBase view) => stack.Pinned.FindIndex(x => ReferenceEquals(x.Popup, view));
}
