using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public enum WarTutorialStatus
{
    None = 0,

    /// <summary>The player has reached the last page.</summary>
    Explanation = 100,
}

/// <summary>The pages that explain a war. They turn both ways.</summary>
public sealed partial class WarTutorialViewModel(AccountVariables variables) : VisualViewModelBase
{
    [ObservableProperty] private bool canGoLeft;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(NextKey))] private bool canGoRight = true;

    public string NextKey => CanGoRight ? "WarTutorialNext" : "Close";

    public static bool IsKnownTo(AccountVariables variables) =>
        Enum.TryParse<WarTutorialStatus>(variables.Get(ClientVariable.WarTutorialStatus, "0"), out var status) && status >= WarTutorialStatus.Explanation;

    public Task SaveAsync() => IsKnownTo(variables)
        ? Task.CompletedTask
        : variables.SetAsync(ClientVariable.WarTutorialStatus, ((int)WarTutorialStatus.Explanation).ToString(CultureInfo.InvariantCulture),
            forceSaveLocal: true, ResponseHandling.ShowError);
}

public sealed class WarTutorialView : UICanvasComponentView<WarTutorialViewModel>
{
    [Authored] private TabsGroup tabs = null!;
    [Authored] private Tab lastTab = null!;

    /// <summary>After its last page was seen, this explanation no longer opens by itself.</summary>
    [Authored] private bool isRemembered;
    [Inject] private PopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void OnTabChanged(Tab tab)
    {
        (ViewModel.CanGoLeft, ViewModel.CanGoRight) = (!tabs.IsFirstTabSelected(), tab != lastTab);
        if (isRemembered && !ViewModel.CanGoRight)
            ViewModel.SaveAsync().Forget();
    }

    [Wired]
    public void Next()
    {
        if (ViewModel.CanGoRight)
            tabs.NextTab();
        else
            popups.ClosePopupOnTopAsync().Forget();
    }
}
