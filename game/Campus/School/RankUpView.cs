using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class RankUpViewModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    /// <summary>From the next one on, every rank lets characters grow further.</summary>
    private const int LastRankWithoutPotential = 60;

    [ObservableProperty] private int startRank;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(PotentialIncrease))] private int endRank;

    public bool PotentialIncrease => EndRank > LastRankWithoutPotential;

    public void Close(IVisualBase view) => popupFactory.CloseThisPopup(view);
}

/// <remarks>User objects: the rank before and after.</remarks>
public sealed class RankUpView : UICanvasComponentView<RankUpViewModel>, IVisualCanvasBackButtonOverride
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoClose() => ViewModel.Close(this);

    public void GoBack() => DoClose();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        (ViewModel.StartRank, ViewModel.EndRank) = (GetUserObjectOrDefault<int>(userObjects, 0), GetUserObjectOrDefault<int>(userObjects, 1));
}
