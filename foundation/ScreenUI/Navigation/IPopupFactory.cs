using Duskmere;

namespace Brindle;

/// <summary>
/// Opens, finds and closes every screen and popup. A change replaces the stack with one screen, showing on top puts a popup over it,
/// and a pinned popup stays above everything. Opening returns the view, or null when it was refused.
/// </summary>
public interface IPopupFactory : ITooltipFactory
{
    event Action OnStackChanged;
    event Action OnTransitionStarted;
    event Action OnTransitionCompleted;

    bool CanChangeToPopup<ImplementT>() where ImplementT : class, IVisualCanvasBase;
    Task<ImplementT?> ChangeToPopupAsync<ImplementT>(
        Action<ImplementT?>? OnTransitionCompletedOneshot = null, bool waitInit = false, params object?[]? userObjects)
        where ImplementT : class, IVisualCanvasView;
    bool CanShowPopupOnTop<ImplementT>() where ImplementT : class, IVisualCanvasBase;
    Task<ImplementT?> ShowPopupOnTopAsync<ImplementT>(params object?[]? userObjects) where ImplementT : class, IVisualComponentCanvasView;
    Task ClosePopupOnTopAsync();
    void ClosePopupOnTopImmediate();
    void SetNavBarActive(bool active);
    IVisualNavigationBar? GetVisualNavigationBar();
    bool CanPopupWithAddress(string address);
    bool CanPopup(Type implementType);
    int Depth { get; }
    bool CanClosePopupOnTop { get; }
    int HighestSortingOrder { get; set; }
    bool Restarting { get; }
    IVisualCanvasBase? GetCurrentPopup();
    bool IsCurrentPopup(IVisualViewModel viewModel);
    IPopupCreationSettings? GetCurrentPopupCreationSetting();
    bool TryGetPopupSettingByRoute(string routeName, out IPopupCreationSettings? popupSetting);
    bool TryGetPopupSettingByAddress(string address, out IPopupCreationSettings? popupSetting);

    /// <param name="popupKey">An address, a route, the full name of a view's class, or the class itself.</param>
    bool TryGetPopupSettingByAddressOrType(object popupKey, out IPopupCreationSettings? popupSetting);
    bool TryGetPopupSettingsByType(Type popupType, List<IPopupCreationSettings> popupSettings);
    Task<bool> ShowConfirmationPopupOnTopAsync(
        string? titlePath = null, string? messagePath = null, string? confirmPath = null, string? cancelPath = null,
        string? warningPath = null, IList<object>? args = null,
        QuestionKind kind = QuestionKind.Usual);
    Task<bool> ShowConfirmationPopupOnTopForKeyAsync(
        string? localizePath = null, string? confirmPath = null, string? cancelPath = null, IList<object>? args = null, QuestionKind kind = QuestionKind.Usual);

    /// <summary>Asks a question in which the negative answer also has a meaning of its own. Returns null when the player closed it without an answer.</summary>
    Task<bool?> ShowChoicePopupOnTopForKeyAsync(string localizePath, string confirmPath, string cancelPath);

    Task<bool> ShowWarningPopupOnTopAsync(
        string? titlePath = null, string? messagePath = null, string? confirmPath = null, IList<object>? args = null, bool waitForClose = false);
    Task<bool> ShowWarningPopupOnTopForKeyAsync(string? localizePath = null, string? confirmPath = null, IList<object>? args = null, bool waitForClose = false);
    Task<bool> ShowWarningResponseErrorKeyAsync(GameResponse response);
    Task<IVisualComponentCanvasView?> ShowPopupOnTopByAddressAsync(object addressOrType, params object?[]? userObjects);
    Task<ImplementT?> ShowPinnedPopupAsync<ImplementT>(params object?[]? userObjects) where ImplementT : class, IVisualBase;
    Task<ImplementT?> GetOrShowPinnedPopupAsync<ImplementT>(Func<ImplementT, bool>? predicate = null, params object?[]? userObjects)
        where ImplementT : class, IVisualBase;
    Task ShowConfirmationPopupOnTopAsync(
        Action<bool> onComplete, string? titlePath = null, string? messagePath = null, string? confirmPath = null,
        string? cancelPath = null, IList<object>? args = null);
    Task ShowConfirmationPopupOnTopForKeyAsync(
        Action<bool> onComplete, string? localizePath = null, string? confirmPath = null, string? cancelPath = null, IList<object>? args = null);

    Task<bool> ShowHelpPopupOnTopForKeyAsync(string localizePath, IList<object>? args = null);

    /// <summary>Returns the position from the bottom of the stack, or -1 for pinned and unknown views.</summary>
    int GetStackDepthForPopup(IVisualBase view);
    T? FindBottomPopup<T>(Func<T, bool>? predicate = null) where T : class;
    T? FindTopPopup<T>(Func<T, bool>? predicate = null) where T : class;
    void CloseThisPopup(IVisualBase view);
    Task CleanUpPopupsForRestartAsync();
    Task<ImplementT?> ShowPopupFromSettingsAsync<ImplementT>(IPopupCreationSettings settings, params object?[]? userObjects)
        where ImplementT : class, IVisualBase;
    ImplementT? GetVisiblePopup<ImplementT>(Func<ImplementT, bool>? predicate = null) where ImplementT : class;
    IPopupFactoryStackEntry? FindTopEntry(Func<IPopupFactoryStackEntry, bool> predicate);
    Task CloseThisPopupAsync(IVisualBase view);

    /// <param name="inView">Any object inside the view.</param>
    Task CloseThisPopupAsync(Nightlore.Engine.SceneObject inView);
    void HideBelowViews(IVisualCanvasBase popup, bool entering);
    List<(IVisualCanvasBase View, bool IsHidden)> SaveBelowViewStatus(IVisualCanvasBase popup, bool entering);
    void RestoreBelowViewStatus(List<(IVisualCanvasBase View, bool IsHidden)> savedStatus);

    /// <summary>Asks a question that the player can hide for some days.</summary>
    Task<bool> ShowSkippableConfirmationPopupOnTopAsync(
        Dictionary<string, long> utxList, string utxName, int daysToSkip = 1, string? titlePath = null, string? messagePath = null,
        string? confirmPath = null, string? cancelPath = null, string? warningPath = null, IList<object>? args = null, long nowUTX = 0,
        QuestionKind kind = QuestionKind.Usual);
}
