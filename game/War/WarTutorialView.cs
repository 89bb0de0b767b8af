using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public enum WarTutorialStatus
{
    None = 0,

    /// <summary>Everything was read.</summary>
    Explanation = 100,
}

/// <summary>The war's day in four pages. Whoever has seen the last one is not shown them again unasked.</summary>
public sealed partial class WarTutorialViewModel(AccountVariables variables) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(NextKey))] private bool isAtEnd;

    public string NextKey => IsAtEnd ? "Close" : "WarTutorialNext";

    public static bool IsKnownTo(AccountVariables variables) =>
        Enum.TryParse<WarTutorialStatus>(variables.Get(ClientVariable.WarTutorialStatus, "0"), out var status) && status >= WarTutorialStatus.Explanation;

    public Task SaveAsync() => IsKnownTo(variables)
        ? Task.CompletedTask
        : variables.SetAsync(ClientVariable.WarTutorialStatus, ((int)WarTutorialStatus.Explanation).ToString(CultureInfo.InvariantCulture), forceSaveLocal: true, ResponseHandling.ShowError);
}

public sealed class WarTutorialView : UICanvasComponentView<WarTutorialViewModel>
{
    [Authored] private TabsGroup tabs = null!;
    [Authored] private Tab lastTab = null!;
    [Inject] private PopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void OnTabChanged(Tab tab)
    {
        ViewModel.IsAtEnd = tab == lastTab;
        if (ViewModel.IsAtEnd)
            ViewModel.SaveAsync().Forget();
    }

    [Wired]
    public void Next()
    {
        if (ViewModel.IsAtEnd)
            popups.ClosePopupOnTopAsync().Forget();
        else
            tabs.NextTab();
    }
}
