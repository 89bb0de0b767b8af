using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What the specials screen needs from every page.</summary>
public interface ISpecialDetailsController
{
    string ItemName { get; }

    /// <summary>The end of the special, in Unix seconds.</summary>
    long Stop { get; }

    void InitializeSpecialDetailViewModel(SpecialsDetailsViewModelBase special, SpecialViewModel screen);

    /// <summary>Called when a carousel has filled the page again.</summary>
    void OnUpdated();

    /// <summary>Called when the page has faded in.</summary>
    void OnShown();

    /// <summary>Called when the player returns from another popup.</summary>
    void OnReturn();

    /// <summary>The whole page.</summary>
    CanvasGroup? RootCanvas { get; set; }

    /// <summary>The part that grows while the page fades in.</summary>
    RectTransform? View { get; set; }
}

/// <summary>
/// Base of the component on the root of a page's template. Each page has a view model of its own, which ends with the page through <see
/// cref="VisualViewModelBase.OnExited"/>. Widgets bind to <c>ViewModel.Something</c>.
/// </summary>
public abstract class SpecialDetailsControllerBase<T> : ObservableComponent, ISpecialDetailsController where T : VisualViewModelBase
{
    /// <summary>Both are set by the frame that surrounds the page.</summary>
    [Authored] private CanvasGroup? m_RootCanvas;
    [Authored] private RectTransform? m_View;

    public T ViewModel { get; private set; } = null!;
    public SpecialsDetailsViewModelBase? SpecialsDetailsViewModel { get; private set; }
    public SpecialViewModel? SpecialViewModel { get; private set; }

    public virtual CanvasGroup? RootCanvas { get => m_RootCanvas ??= GetComponent<ViewFrame>()?.Content; set => m_RootCanvas = value; }
    public virtual RectTransform? View { get => m_View ??= GetComponent<ViewFrame>()?.Moved; set => m_View = value; }
    public virtual string ItemName => SpecialsDetailsViewModel?.Name ?? "";
    public virtual long Stop => SpecialsDetailsViewModel?.Stop ?? -1;

    /// <summary>Whether the special ends at a certain time.</summary>
    public bool HasEnd => Stop > 0;

    /// <summary>The page's element in a carousel, if it is in one.</summary>
    public CarouselDetailsElement? Element => GetComponent<CarouselDetailsElement>();
    public CarouselDetails? Details => Element?.Details;

    [Inject]
    public void Construct(T viewModel, InjectableInstantiator instantiator)
    {
        ViewModel = viewModel;
        instantiator.Inject(viewModel);
        viewModel.OnViewModelConstructorFinished();
    }

    public void InitializeSpecialDetailViewModel(SpecialsDetailsViewModelBase special, SpecialViewModel screen)
    {
        (SpecialsDetailsViewModel, SpecialViewModel) = (special, screen);
        OnPropertyChanged(nameof(SpecialsDetailsViewModel));
        OnPropertyChanged(nameof(Stop));
        OnPropertyChanged(nameof(HasEnd));
        OnSpecialDetailViewModelInitialized();
    }

    public virtual void OnUpdated() { }

    public virtual void OnShown() { }

    public virtual void OnReturn() { }

    /// <summary>Starts the page's own work, once its view model is ready.</summary>
    protected virtual void OnSpecialDetailViewModelInitialized() { }

    protected override void OnBindingDestroyed()
    {
        base.OnBindingDestroyed();
        ViewModel.OnExited();
        ViewModel.ReleaseAssetScope();
        ViewModel.OnViewModelDestroyed();
    }
}

/// <summary>A page that only shows texts and pictures.</summary>
public sealed class SpecialDetailEmptyController : SpecialDetailsControllerBase<EmptyViewModel>;
