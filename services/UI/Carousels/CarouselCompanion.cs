/*
 * Feeds a GridView from the item list of a CarouselProvider and marks it for a rebuild when the
 * items change or the carousel has completed a move. OnCreated makes this object the grid's
 * content provider; the grid then asks it for the count and for cells, which come from a pool and
 * go back there. Subclasses supply the grid and say how a cell is filled and emptied: one fills
 * buttons, the other fills list cells and scrolls to the current item after a rebuild.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A second, smaller view of a carousel's items that follows it, in a grid.</summary>
public abstract class CarouselCompanion : Component, IContentProvider
{
    [Authored] private CarouselProvider m_CarouselProvider = null!;
    [Authored] private RectTransform m_ItemTemplate = null!;

    private SimpleListContentProviderPool? pool;
    private InjectableInstantiator instantiator = null!;
    private IAssetCatalogService assetCatalogService = null!;

    public CarouselProvider CarouselProvider => m_CarouselProvider;
    public Carousel Carousel => m_CarouselProvider.Carousel;
    public abstract GridView? ContentLayout { get; }

    protected int Count => m_CarouselProvider.CarouselDetailsList.Count;

    [Inject]
    public void Constructor(InjectableInstantiator makes, IAssetCatalogService assets) => (instantiator, assetCatalogService) = (makes, assets);

    public int OnCount(IContentLayout layout) => Count;

    public RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        if (pool!.Get(m_ItemTemplate) is { } idle)
            return idle;
        var made = instantiator.Builder(m_ItemTemplate).SetParent(layout.RectTransform).Instantiate()
            ?? throw new InvalidOperationException($"{this} can't copy its template.");
        made.SceneObject.Name = m_ItemTemplate.Name;
        return made;
    }

    public void OnUpdate(IContentLayout layout, RectTransform element, int rowAt)
    {
        // Mod brings the target index into the range of the rows: with 5 items, an index of 7
        // marks row 2.
        Fill(element, m_CarouselProvider.CarouselDetailsList[rowAt], rowAt, rowAt == EndlessView.Mod(Carousel.TargetCarouselIndex, Count));
        // Comes after Fill, so that a reused cell, which OnDelete switched off, doesn't appear
        // with its former content.
        element.SceneObject.SetActive(true);
    }

    public bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt) => false;

    public void OnDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        // Emptied before it is returned, so an idle cell doesn't hold on to the details it showed.
        Empty(content);
        pool!.Return(m_ItemTemplate, content);
        content.SceneObject.SetActive(false);
    }

    protected abstract void Fill(RectTransform element, CarouselDetails details, int item, bool isCurrent);

    protected abstract void Empty(RectTransform element);

    protected virtual void OnRebuilt() { }

    protected override void OnCreated()
    {
        if (ContentLayout is not { } grid)
            return;
        // The pool has to exist before the grid knows its provider, since OnInsert and OnDelete
        // use it without a null check.
        pool = new(SceneObject, assetCatalogService);
        ContentLayoutUtility.ApplyTemplateProperties(m_ItemTemplate, grid.RectTransform);
        grid.ContentProvider = this;
        grid.OnRebuildEnd += OnRebuilt;
        m_CarouselProvider.OnCarouselItemsChanged += grid.MarkForRebuild;
        Carousel.OnCarouselIndexCompleted.AddListener(OnPageChanged);
    }

    protected override void OnDestroyed()
    {
        // The grid is looked up again here, so ContentLayout must still give the one that
        // OnCreated subscribed to, or the handlers stay attached.
        if (ContentLayout is not { } grid)
            return;
        grid.OnRebuildEnd -= OnRebuilt;
        m_CarouselProvider.OnCarouselItemsChanged -= grid.MarkForRebuild;
        Carousel.OnCarouselIndexCompleted.RemoveListener(OnPageChanged);
    }

    /// <summary>
    /// The mark of the current item is set only through OnUpdate, so moving it from the former cell
    /// to the new one takes a rebuild.
    /// </summary>
    private void OnPageChanged(int item) => ContentLayout?.MarkForRebuild();
}

/// <summary>A button for each item; a press goes there.</summary>
public sealed class CarouselGridButtonsProvider : CarouselCompanion
{
    [Authored] private RectTransform m_GridButtonsContentLayout = null!;

    public override GridView? ContentLayout => m_GridButtonsContentLayout.GetComponent<GridView>();

    protected override void Fill(RectTransform element, CarouselDetails details, int item, bool isCurrent)
    {
        var button = element.GetComponent<CarouselDetailsElement>()!;
        (button.ContentProvider, button.CarouselIndex, button.Selected, button.Details) = (CarouselProvider, item, isCurrent, details);
        // Called last, when index, selection and details all belong to the same item.
        button.OnUpdated();
    }

    protected override void Empty(RectTransform element) => element.GetComponent<CarouselDetailsElement>()!.Details = null;
}

/// <summary>A strip of list cells that marks the present item and brings it to its middle.</summary>
public sealed class CarouselScrollableSelectionProvider : CarouselCompanion
{
    private const float SecondsToMiddle = 0.3f;

    [Authored] private RectTransform? m_ScrollableSelectionLayout;

    public override GridView? ContentLayout => m_ScrollableSelectionLayout?.GetComponent<GridView>();

    protected override void Fill(RectTransform element, CarouselDetails details, int item, bool isCurrent)
    {
        // The item template must carry an IListElement. Being selectable is optional, and cells
        // that aren't simply get no mark.
        var cell = element.GetComponent<IListElement>()!;
        (cell.ContentProvider, cell.Index, cell.ItemObject) = (this, item, details);
        if (cell is IListElementSelectable selectable)
            selectable.Selected = isCurrent;
        cell.OnUpdated();
    }

    protected override void Empty(RectTransform element) => element.GetComponent<IListElement>()!.ItemObject = null;

    protected override void OnRebuilt()
    {
        // An empty list has no row to go to, and Mod needs a Count above 0. The scroll follows the
        // current index, whereas the mark follows the target index.
        if (Count > 0)
            ContentLayout?.ScrollToAsync(EndlessView.Mod(Carousel.CurrentCarouselIndex, Count), 0.5f, 0.5f, SecondsToMiddle).Forget();
    }
}
