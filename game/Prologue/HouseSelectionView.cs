using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The choice of a house: a page for each banner, or all of them side by side. It leads on to the companions of one house.</summary>
public sealed class HouseSelectionView : UICanvasComponentView<HouseSelectionViewModel>
{
    public const string TemplateNameSuffix = "HouseBanner";

    [Authored] private InitialHouseCarouselProvider provider = null!;

    /// <summary>Shows all banners side by side in a wide window.</summary>
    [Authored] private GridView row = null!;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    public override bool PreventGlobalBackInput() => true;

    [Wired]
    public void DoPickHouse()
    {
        if (ViewModel.Chosen is { } house)
            ViewModel.DoPickHouse(house.Name!, 0);
    }

    [Wired]
    public void OnHouseChanged(int index) => ViewModel.Chosen = ViewModel.Houses.ElementAtOrDefault(index);

    [Wired]
    public void ChooseServer() => popups.ShowPopupOnTopAsync<ServerSelectionView>().Forget();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        row.ContentProvider = provider;
        provider.OnCarouselItemsChanged += row.MarkForRebuild;
        ViewModel.Initialize(TemplateNameSuffix);
    }
}
