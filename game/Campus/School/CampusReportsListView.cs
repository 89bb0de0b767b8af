/*
 * Turns each campus report and its level into a list row, and passes presses on to the view model.
 * A held recommended button must arrive as start, intervals, then stop: start takes a local copy,
 * each interval spends from it, and stop sends the count. A row's own button hands that row to the
 * command bound to its element.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <param name="UpgradeCost">Null at the highest level.</param>
public sealed record CampusReportViewModel(CampusReport Report, CampusReportData Data, string? UpgradeCost, bool CanLevelUp)
{
    /// <summary>
    /// The first level gets the base alone: a base of 0.05 with 0.01 per level gives 5 at level 1
    /// and 7 at level 3.
    /// </summary>
    public float ScalarPercent => MathF.Round((Report.BaseBoost + Report.PerLevelIncrease * (Data.Level - 1)) * 100, 1);

    /// <summary>A tenth of the boost is what it adds to the funds of all classrooms.</summary>
    public float FundsPercent => MathF.Round(ScalarPercent / 10, 2);

    public string NameKey => Report.Name;
    public string Picture => "TN_" + Report.Classroom;
    public int Level => Data.Level;
}

public sealed class CampusReportsListView : UICanvasComponentView<CampusReportsListViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoLevelRecommended() => ViewModel.LevelReport(ViewModel.RecommendedReport).Forget();

    [Wired]
    public void OnRecommendedHoldStart() => ViewModel.InitializeRecommendHold();

    [Wired]
    public void OnRecommendedHoldInterval() => ViewModel.AddRecommendedToBulk();

    [Wired]
    public void OnRecommendedHoldStop() => ViewModel.SendBulkUpgrade().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize();
}

[DefaultListElement(typeof(CampusReportDataListElement))]
public sealed class CampusReportDataContentProvider : ListModelContentProvider<CampusReportViewModel>;

public sealed class CampusReportDataListElement : ListElementT<CampusReportViewModel>
{
    [Authored] private PropertyBindingReference<IRelayCommand<CampusReportViewModel>> m_LevelCommand = new("");

    [Wired]
    public void LevelCommand()
    {
        // A row that can't level up ignores the press, as does one whose reference yields no
        // command.
        if (Item is { CanLevelUp: true } && m_LevelCommand.GetValueNoBinding(this) is { } command)
            command.Execute(Item);
    }
}
