/*
 * Turns a bound list of items into the pages of a carousel. Each new or changed list goes through
 * ShowAsync, which loads the templates still missing, drops the items without one, replaces the
 * shown items and marks the carousel for a rebuild. The layout then asks for the count, takes
 * pages with OnInsert, fills them with OnUpdate and hands them back with OnDelete.
 * CarouselIndexToArray turns their page numbers into item indexes. Idle pages wait in a pool under
 * a key of template and item, and loaded assets are held until the provider is destroyed.
 */
using System.Reflection;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Feeds a carousel from a list of the view model. Each item names the template of its page; a new list shows once all its templates are there,
/// without the items whose template can't be loaded.
/// </summary>
public class CarouselProvider : Component, IContentProvider
{
    [Authored] private Carousel carousel = null!;
    [Authored] private PropertyBindingReference<IReadOnlyList<CarouselDetails>> m_Binding = new();

    /// <summary>Each item keeps its page, with all that happened on it. Otherwise items of one template share a few.</summary>
    [Authored] private bool m_DontUsePool;

    /// <summary>Takes presses only while everything is there.</summary>
    [Authored] private CanvasGroup? m_LoadedCanvasGroup;

    /// <summary>
    /// A null value means that loading was tried and gave nothing; the key stays, so the address
    /// isn't asked for again.
    /// </summary>
    private readonly Dictionary<string, SceneObject?> templates = [];
    /// <summary>
    /// Two overlapping lists can load one address twice. Each handle is kept here, so both are
    /// released at the end.
    /// </summary>
    private readonly List<AssetHandle<SceneObject>> handles = [];
    /// <summary>
    /// Holds only idle pages. Item is the item's index if each keeps its page, otherwise 0: item 3
    /// of template "a" has the key ("a", 3) or ("a", 0).
    /// </summary>
    private readonly Dictionary<(string Template, int Item), Queue<CarouselDetailsElement>> pool = [];
    private List<CarouselDetails> items = [];
    private int lists;
    private bool loaded;
    private ILogger logger = null!;
    private InjectableInstantiator injectable = null!;
    private IAssetCatalogService assetCatalogService = null!;

    /// <summary>Another list of items is shown.</summary>
    public event Action? OnCarouselItemsChanged;

    public Carousel Carousel => carousel;
    public bool DontUsePool => m_DontUsePool;

    /// <summary>The items that are shown.</summary>
    public IReadOnlyList<CarouselDetails> CarouselDetailsList => items;

    /// <summary>The latest list is shown.</summary>
    public bool Loaded
    {
        get => loaded;
        private set
        {
            loaded = value;
            if (m_LoadedCanvasGroup != null)
                m_LoadedCanvasGroup.Interactable = value;
        }
    }

    [Inject]
    public void Constructor(ILogger log) => logger = log;

    [Inject]
    public void Constructor(InjectableInstantiator instantiator, IAssetCatalogService assets) => (injectable, assetCatalogService) = (instantiator, assets);

    public int OnCount(IContentLayout layout) => items.Count;

    /// <summary>
    /// The page may come from the pool with its former number and details, as OnUpdate is what
    /// fills it; an override of OnInserted sees it before that.
    /// </summary>
    public RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        var index = carousel.CarouselIndexToArray(rowAt);
        var element = TakeElement(items[index].Template!, m_DontUsePool ? index : 0);
        OnInserted(layout, element, rowAt);
        return element.SceneObject.Rect;
    }

    public void OnUpdate(IContentLayout layout, RectTransform element, int rowAt)
    {
        var page = element.GetComponent<CarouselDetailsElement>()!;
        page.CarouselIndex = rowAt;
        OnUpdateCarouselElement(page, items[carousel.CarouselIndexToArray(rowAt)]);
        // Only a page that stays with its item is initialized. Its flag goes with it through the
        // pool, so a later visit doesn't call OnInitialized again.
        if (!m_DontUsePool || page.IsInitialized)
            return;
        page.IsInitialized = true;
        OnInitialized(layout, page, rowAt);
    }

    public bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        // A page can stay only if the key it was made with fits the item now at its place. One
        // made for ("a", 0) has to go when that item names "b", as the key wanted is then ("b",
        // 0).
        var (element, index) = (content.GetComponent<CarouselDetailsElement>()!, carousel.CarouselIndexToArray(rowAt));
        return element.Pool != (items[index].Template!, m_DontUsePool ? index : 0) || OnElementNeedsDelete(layout, element, rowAt);
    }

    public void OnDelete(IContentLayout layout, RectTransform content, int rowAt) => ReturnToPool(content.GetComponent<CarouselDetailsElement>()!);

    /// <summary>Goes to the item of the same name, as soon as the latest list is shown. Nothing happens when there is none.</summary>
    public void GoToSelected(CarouselDetails? details, bool immediate)
    {
        if (details is not null)
            ProcessSelected(details, immediate).Forget();
    }

    /// <summary>The item at which the carousel last came to rest.</summary>
    public CarouselDetails? GetCurrentDetails() => items.Count == 0 ? null : items[carousel.CarouselIndexToArray(carousel.TargetCarouselIndex)];

    /// <summary>Shows the items anew after they changed inside.</summary>
    public void Refresh() => OnValueChanged([.. items]);

    public void MarkForRebuild() => carousel.MarkForRebuild();

    public bool IsElementPooled(CarouselDetails? details) =>
        details?.Template is { } template && pool.Any(x => x.Key.Template == template && x.Value.Count > 0);

    public CarouselDetailsElement GetPoolElementForDetails(CarouselDetails details) => GetPoolElementForTemplateName(details.Template!);

    public CarouselDetailsElement GetPoolElementForTemplateName(string template) => TakeElement(template, 0);

    /// <summary>
    /// Works only for pages from TakeElement, which sets up the queue of their key; an unknown key
    /// throws.
    /// </summary>
    public void ReturnToPool(CarouselDetailsElement element)
    {
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(element.SceneObject, false);
        pool[element.Pool].Enqueue(element);
    }

    /// <summary>Gives an object the component that this class of providers declares.</summary>
    public virtual CarouselDetailsElement? AddCarouselElementComponent(RectTransform element)
    {
        // An attribute on a base class counts too. Without one this throws, while MakeElement
        // falls back to CarouselDetailsElement.
        var type = GetType().GetCustomAttribute<DefaultCarouselElementAttribute>()?.Type
            ?? throw new InvalidOperationException("The attribute was not set up, so cannot find the carouseul element");
        if (element.SceneObject.GetOrAddComponent(type) is not CarouselDetailsElement found)
            return null;
        found.ContentProvider = this;
        return found;
    }

    protected virtual bool OnElementNeedsDelete(IContentLayout layout, CarouselDetailsElement element, int rowAt) => false;

    protected virtual void OnInserted(IContentLayout layout, CarouselDetailsElement element, int rowAt) { }

    /// <summary>Once for each page that an item keeps, after it was filled for the first time.</summary>
    protected virtual void OnInitialized(IContentLayout layout, CarouselDetailsElement element, int rowAt) { }

    protected virtual void OnUpdateCarouselElement(CarouselDetailsElement element, CarouselDetails details)
    {
        // Set before Details, so that OnDetailsChanged already finds it right. Page numbers are
        // compared, so another page that maps to the same item isn't selected.
        element.Selected = carousel.CurrentCarouselIndex == element.CarouselIndex;
        element.Details = details.Refresh();
        element.OnUpdated();
    }

    protected override void OnCreated()
    {
        carousel.ContentProvider = this;
        m_Binding.OnCollectionChanged += OnCollectionChanged;
        m_Binding.Bind(this, OnValueChanged);
    }

    protected override void OnDestroyed()
    {
        m_Binding.Unbind(OnValueChanged);
        handles.ForEach(x => assetCatalogService.Release(x));
    }

    private void OnCollectionChanged(System.Collections.Specialized.NotifyCollectionChangedEventArgs change) => OnValueChanged(m_Binding.GetValue());

    private void OnValueChanged(IReadOnlyList<CarouselDetails>? value) => ShowAsync(value).Forget();

    private async Task ShowAsync(IReadOnlyList<CarouselDetails>? value)
    {
        // If list 2 comes while list 1 still loads, the counter is 2 and list 1 gives up after its
        // wait. Its templates stay for later use.
        var list = ++lists;
        Loaded = false;
        // Copied before the wait, so items added to or removed from the source in the meantime
        // don't reach this run; null counts as empty.
        List<CarouselDetails> all = [.. value ?? []];
        // Asks only for what is new: with "a" already known, the templates "a", "b", "b" and null
        // leave just "b".
        await LoadTemplates(all.Select(static x => x.Template).OfType<string>().Where(x => !templates.ContainsKey(x)).Distinct().ToArray());
        if (list != lists)
            return;

        // OnInsert takes Template as present because of this filter. The items are replaced before
        // Loaded turns true, as ProcessSelected searches them once it does.
        items = all.FindAll(x => x.Template is { } template && templates.GetValueOrDefault(template) is not null);
        Loaded = value is not null;
        carousel.MarkForRebuild();
        OnCarouselItemsChanged?.Invoke();
    }

    private async Task LoadTemplates(string[] addresses)
    {
        var found = await Task.WhenAll(addresses.Select(x => assetCatalogService.LoadAssetAsync<SceneObject>(x, DestroyToken)));
        for (var i = 0; i < addresses.Length; i++)
        {
            templates[addresses[i]] = found[i].Asset;
            handles.Add(found[i].Handle);
            if (found[i].Asset is null)
                logger.LogError(nameof(CarouselProvider), $"The address '{addresses[i]}' names no template. Its items are left out of {this}.");
        }
    }

    private async Task ProcessSelected(CarouselDetails details, bool immediate)
    {
        // The name is looked up only after the wait, in the list then shown; with equal names the
        // first item wins.
        await Wait.Until(() => Loaded, DestroyToken);
        if (items.FindIndex(x => x.Name == details.Name) is >= 0 and var index)
            carousel.GoToIndex(index, immediate);
    }

    private CarouselDetailsElement TakeElement(string template, int item)
    {
        if (!pool.TryGetValue((template, item), out var idle))
            pool[(template, item)] = idle = [];
        if (!idle.TryDequeue(out var element))
            element = MakeElement(template, item);
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(element.SceneObject, true);
        return element;
    }

    private CarouselDetailsElement MakeElement(string address, int item)
    {
        var template = templates.GetValueOrDefault(address) ?? throw new InvalidOperationException($"{this} has no template '{address}'.");
        // On the template, not on the copy: the widgets of the copy bind to it as soon as they come alive.
        if (template.GetComponent<CarouselDetailsElement>() is null)
            template.GetOrAddComponent(GetType().GetCustomAttribute<DefaultCarouselElementAttribute>()?.Type ?? typeof(CarouselDetailsElement));
        var copy = injectable.Builder(template).SetParent(carousel.content).Instantiate()
            ?? throw new InvalidOperationException($"No page could be made of '{address}'.");
        // The Pool key set next is what ReturnToPool later reads, so the page goes back under the
        // template and item it was made for.
        var element = copy.GetComponent<CarouselDetailsElement>()!;
        (element.ContentProvider, element.Template, element.Pool) = (this, template.Rect, (address, item));
        if (!m_DontUsePool)
            ContentLayoutUtility.ApplyCanvasOptimization(copy);
        copy.SetActive(true);
        return element;
    }
}
