using System.Numerics;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The result of one investigation.</summary>
/// <param name="Payout">What was found, without the gold, which the floor's row shows.</param>
public sealed record InvestigateRow(PackagePayout Payout, int Index, InvestigateFloorDetails Floor, long RankXp, long Gold)
{
    public int Attempt => Index + 1;
}

/// <remarks>User objects: the floor, and either the order or its result.</remarks>
public sealed class InvestigationView : UICanvasComponentView<InvestigationViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, InvestigateFloorDetails floor, ConquestInvestigate order) =>
        popupFactory.ShowPopupOnTopAsync<InvestigationView>(floor, order).Forget();

    [Wired]
    public void InvestigationFinished() => ViewModel.IsInvestigationFinished = true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        var floor = GetUserObjectOrDefault<InvestigateFloorDetails>(userObjects, 0);
        if (userObjects is [_, ConquestInvestigate order, ..])
            ViewModel.InitializeAsync(floor, order, this).Forget();
        else if (userObjects is [_, List<PackagePayout> payouts, ..])
            ViewModel.Initialize(floor, payouts);
    }
}

[DefaultListElement(typeof(InvestigateRowListElement))]
public sealed class InvestigateRowContentProvider : AutoScrollListContentProvider<InvestigateRow>
{
    /// <summary>A note below the last result. It appears when all are shown, at the foot of the list if there is room.</summary>
    [Authored] private RectTransform m_Footnote = null!;

    protected override async Task OnScrollFinishedAsync()
    {
        await base.OnScrollFinishedAsync();
        if (IsDestroyed || ContentLayout is not GridView grid)
            return;
        var free = grid.ViewportOrParent!.Height - grid.CurrentLayout.TotalSize.Y;
        if (m_Footnote.Height < free)
            m_Footnote.AnchoredPosition -= new Vector2(0, free);
        else
            grid.Padding = grid.Padding with { Bottom = m_Footnote.Height };
        m_Footnote.SceneObject.SetActive(true);
        await Scroll();
    }
}

public sealed class InvestigateRowListElement : ListElementT<InvestigateRow>;
