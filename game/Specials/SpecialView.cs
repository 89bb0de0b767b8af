using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Everything that is offered for a limited time: a row of buttons, and a page for each.</summary>
/// <remarks>User object: the name of the special to open first.</remarks>
public sealed class SpecialView : UICanvasComponentView<SpecialViewModel>
{
    [Authored] private RectTransform ShopContainer = null!;
    [Authored] private GridView buttonGrid = null!;
    [Authored] private ScrollViewBase scrollView = null!;

    /// <summary>Used by layouts whose pages are swiped.</summary>
    [Authored] private CarouselProvider? CarouselProvider;
    [Inject] private SoughtThing search = null!;
    [Inject] private PopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(IPopupFactory popupFactory, params object?[] userObjects) => popupFactory.ShowPopupOnTopAsync<SpecialView>(userObjects).Forget();

    [Wired]
    public void JumpToNext() => JumpBy(1);

    [Wired]
    public void JumpToPrev() => JumpBy(-1);

    /// <summary>Updates the arrows at both ends of the row. A vertical row measures its position from the bottom.</summary>
    [Wired]
    public void OnScroll()
    {
        ViewModel.Seen = buttonGrid.ViewIndexRange;
        var axis = scrollView.horizontal ? 0 : 1;
        if (scrollView.ContentBounds.Size[axis] <= scrollView.ViewBounds.Size[axis])
            (ViewModel.AtScrollStart, ViewModel.AtScrollEnd) = (true, true);
        else
            ViewModel.Scrolled(axis == 0 ? scrollView.horizontalNormalizedPosition : 1 - scrollView.verticalNormalizedPosition);
    }

    /// <param name="name">The name of the special or of its template.</param>
    [Wired]
    public void GotoCarouselDetail(string name)
    {
        if (CarouselProvider != null)
            CarouselProvider.GoToSelected(CarouselProvider.CarouselDetailsList.FirstOrDefault(x => x.Name == name || x.Template == name), immediate: true);
    }

    /// <summary>For another special, and for another tab of its page.</summary>
    public void CloseTradeBeside() => popups.CloseTradeBeside(this);

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.PageOpened += RevealButton;
        ViewModel.PageOpened += CloseTradeBeside;
        ViewModel.FreeSpinLeft += WalkOn;
        ViewModel.Initialize(ShopContainer);
        Open(userObjects);
    }

    /// <summary>Sets the arrows once, since the row only reports changes.</summary>
    protected override void OnViewEnter(object?[]? userObjects) => OnScroll();

    /// <summary>Opens another special while this screen is already open.</summary>
    protected override void OnViewReload(object?[]? userObjects) => Open(userObjects);

    /// <summary>Whoever is sent here for a thing brings more than the name.</summary>
    private void Open(object?[]? userObjects)
    {
        ViewModel.Sought = userObjects?.OfType<bool>().FirstOrDefault() == true ? search.Take() : null;
        ViewModel.OpenShop(userObjects?.OfType<string>().FirstOrDefault());
    }

    /// <summary>Scrolls to the button of the open special.</summary>
    private void RevealButton()
    {
        if (ViewModel.Specials.ElementAtOrDefault(ViewModel.SelectedIndex) is { } special && buttonGrid.FindCell(special) is { } cell)
            scrollView.Reveal(cell);
    }

    /// <summary>
    /// Moves the keyboard's focus to the next special with something to collect, or back to this one's button, since everything else on the page costs
    /// something.
    /// </summary>
    private void WalkOn()
    {
        var others = ViewModel.Specials.Skip(ViewModel.SelectedIndex + 1).Concat(ViewModel.Specials.Take(ViewModel.SelectedIndex))
            .Where(static x => x.HasNotification);
        if (Host.Part<EventSystem>() is { ShowsFocus: true } events && others.Append(ViewModel.Specials.ElementAtOrDefault(ViewModel.SelectedIndex))
                .Select(x => x is null ? null : buttonGrid.FindCell(x)).FirstOrDefault(static x => x is not null) is { } cell)
            events.WalkTo(cell.SceneObject);
    }

    private void JumpBy(int cells) => buttonGrid.JumpTo(Math.Clamp(buttonGrid.ViewIndexRange.First + cells, 0, ViewModel.Specials.Count - 1), 0, 0);
}

/// <summary>The row of buttons, one for each special.</summary>
[DefaultListElement(typeof(SpecialDetailViewModelElement))]
public sealed class SpecialDetailViewModelContentProvider : ListModelContentProvider<SpecialsDetailsViewModelBase>
{
    [Authored] private PropertyBindingReference<IRelayCommand<SpecialsDetailsViewModelBase>> OpenShopCommandBinding = new("");
    [Inject] private PopupNavigation navigation = null!;

    /// <summary>Opens a special on this screen.</summary>
    public void Open(SpecialsDetailsViewModelBase? special) => OpenShopCommandBinding.GetValueNoBinding(this)?.Execute(special);

    /// <summary>Opens a special from any other screen.</summary>
    public void GoToSpecial(SpecialsDetailsViewModelBase special) => navigation.Navigate("Specials?" + special.Name);
}

public sealed class SpecialDetailViewModelElement : ListElementT<SpecialsDetailsViewModelBase>
{
    private SpecialDetailViewModelContentProvider? Specials => ContentProvider as SpecialDetailViewModelContentProvider;

    [Wired]
    public void Open() => Specials?.Open(Item);

    [Wired]
    public void GoToSpecial()
    {
        if (Item is not null)
            Specials?.GoToSpecial(Item);
    }
}
