using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lists all relationships, those that are nearly complete first.</summary>
public sealed class RelationshipsView : UICanvasComponentView<RelationshipsViewModel>
{
    [Authored] private RelationshipContentProvider contentProvider = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void ShowFilter() => ViewModel.ShowFilter(Arrange);

    protected override void OnViewInitialize(object?[]? userObjects) => Arrange(new() { Order = RelationshipFilterOrder.IncompleteDescendingOrder });

    private void Arrange(RelationshipsFilterOptions options)
    {
        contentProvider.SetOptions(options);
        ViewModel.Arrange(options);
    }
}
