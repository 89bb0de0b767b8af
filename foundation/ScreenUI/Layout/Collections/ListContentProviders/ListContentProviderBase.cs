using System.Reflection;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The base of every provider of data: keeps the source list, shows it as it is or as a reversed, filtered and sorted copy,
/// and translates between rows and the source's indexes.
/// </summary>
public abstract class ListContentProviderBase<T> : Component, IContentProvider, IListContentProvider<T>
{
    /// <summary>If true, shows the source in reverse order.</summary>
    [Authored] private bool reverse;

    /// <summary>The first row to show. Earlier rows are shown elsewhere, such as the first three of a ranking.</summary>
    [Authored] private int m_From;

    /// <summary>The greatest number of rows to show; 0 for all.</summary>
    [Authored] private int m_Most;

    /// <summary>The object whose layout shows the rows.</summary>
    [Authored] private RectTransform? m_ContentLayoutTransform;

    /// <summary>Shown instead of the rows while there are none, even if only a filter hides them.</summary>
    [Authored] private SceneObject? m_WhenEmpty;

    private readonly HashSet<RectTransform> markedTemplates = [];
    private IList<T>? sourceList;
    private IList<T>? list;
    private List<(T Item, int Source)>? sortFiltered;
    private Dictionary<int, int>? sortFilterIndexes;
    private IContentLayout? contentLayout;
    private IVisualCanvasBase? rootCanvasView;
    private IVisualCanvasBase? awaitedView;
    private Type? cachedListElementDefaultType;

    public RectTransform? ContentLayoutTransform { get => m_ContentLayoutTransform; set => m_ContentLayoutTransform = value; }

    /// <summary>The shown list: the source itself unless something is reversed, filtered or sorted.</summary>
    public IList<T>? List => list;
    public object? ListObj => list;
    public int Count => list?.Count ?? 0;
    public bool IsListSortedOrFiltered => sortFiltered is not null;

    public IContentLayout? ContentLayout
    {
        get
        {
            if (contentLayout.Live() is null)
                InitializeContentLayoutAndProvider();
            return contentLayout.Live();
        }
    }

    public IVisualCanvasBase? RootCanvasView
    {
        get
        {
            if (rootCanvasView.Live() is null)
                rootCanvasView = Transform.TryGetInSelfOrAncestor<IVisualCanvasBase>(out var view) ? view : null;
            return rootCanvasView;
        }
    }

    protected IList<T>? SourceList => sourceList;
    protected InjectableInstantiator? InstantiateDI { get; set; }
    protected IAssetCatalogService? AssetCatalogService { get; private set; }
    protected ILogger? Logger { get; private set; }

    [Inject]
    public void Constructor(InjectableInstantiator instantiator, IAssetCatalogService assetCatalogService, ILogger logger) =>
        (InstantiateDI, AssetCatalogService, Logger) = (instantiator, assetCatalogService, logger);

    public void SetList(IList<T>? aList)
    {
        sourceList = aList;
        ApplySort();
        OnListChanged();
        if (aList is { Count: > 0 } && ContentLayout is null)
            Host.Part<TemplateMistakes>()
                .Tell(this, "has no layout to show its rows in: m_ContentLayoutTransform must name the scrolled content, as in @list/Content");
    }

    public void ApplySort()
    {
        ResetList();
        OnReverse();
        BeforeSortAndFilter();
        OnSortAndFilter();
        if (sourceList is not null && (m_From > 0 || m_Most > 0))
            sortFiltered = [.. Copy().Skip(m_From).Take(m_Most > 0 ? m_Most : int.MaxValue)];
        if (sortFiltered is not null)
        {
            list = sortFiltered.ConvertAll(static x => x.Item);
            sortFilterIndexes = new(sortFiltered.Count);
            for (var row = 0; row < sortFiltered.Count; row++)
                sortFilterIndexes[sortFiltered[row].Source] = row;
        }
        ShowWhetherEmpty();
        ContentLayout?.MarkForRebuild();
    }

    public void ResetList() => (list, sortFiltered, sortFilterIndexes) = (sourceList, null, null);

    /// <summary>Shows rows that are already in order, without notifying the layout.</summary>
    protected void ShowAsIs(IList<T>? rows)
    {
        sourceList = rows;
        ResetList();
        ShowWhetherEmpty();
    }

    public int ElementIndexToSourceIndex(int elementIndex) =>
        sortFiltered is null ? elementIndex : elementIndex >= 0 && elementIndex < sortFiltered.Count ? sortFiltered[elementIndex].Source : -1;

    public int SourceIndexToElementIndex(int sourceIndex) =>
        sortFilterIndexes is null ? sourceIndex : sortFilterIndexes.GetValueOrDefault(sourceIndex, -1);

    public virtual object? KeyAt(int row) => list is not null && row >= 0 && row < list.Count ? list[row] : null;

    public virtual int OnCount(IContentLayout layout) => Count;

    public abstract RectTransform OnInsert(IContentLayout layout, int rowAt);
    public abstract void OnUpdate(IContentLayout layout, RectTransform element, int rowAt);
    public abstract void OnDelete(IContentLayout layout, RectTransform content, int rowAt);

    /// <summary>A cell stays as long as its row exists and needs the same template.</summary>
    public virtual bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        rowAt = Fold(layout, rowAt);
        if (rowAt >= Count)
            return true;
        return content.GetComponent<IListElement>()?.Template is { } template && template != GetItemTemplate(rowAt, null);
    }

    /// <summary>The template of a row, or of the cell when one is given.</summary>
    protected abstract RectTransform? GetItemTemplate(int index, RectTransform? existingElement);

    protected virtual void OnUpdateItem(RectTransform element, int index, T item) { }

    protected virtual void OnRootViewInitialized() { }

    protected virtual void OnListChanged() { }

    protected virtual void BeforeSortAndFilter() { }

    /// <summary>Overrides can call <see cref="DoSortFilter(IComparer{T}?, Func{T, bool}?)"/> here.</summary>
    protected virtual void OnSortAndFilter() { }

    protected void OnReverse()
    {
        if (reverse && sourceList is not null)
            Copy().Reverse();
    }

    /// <summary>
    /// Several calls build on each other, and equal items keep their order. If a comparer or filter fails, the list stays as it was at that point.
    /// </summary>
    protected void DoSortFilter(IComparer<T>? sorter, Func<T, bool>? filterIncluded)
    {
        if (sourceList is null)
            return;
        var copy = Copy();
        try
        {
            if (filterIncluded is not null)
                copy.RemoveAll(x => !filterIncluded(x.Item));
            if (sorter is not null)
                sortFiltered = [.. copy.OrderBy(static x => x.Item, sorter)];
            ContentLayout?.MarkForRebuild();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Sorting and filtering the list of {this}");
        }
    }

    protected void DoSortFilter(Comparison<T>? sorter, Func<T, bool>? filterIncluded) =>
        DoSortFilter(sorter is null ? null : Comparer<T>.Create(sorter), filterIncluded);

    protected virtual void InitializeContentLayoutAndProvider()
    {
        if (m_ContentLayoutTransform == null || m_ContentLayoutTransform.GetComponent<IContentLayout>() is not { } found)
            return;
        contentLayout = found;
        found.ContentProvider = this;
    }

    /// <summary>Follows an observable source. A sorted or filtered copy is made again, because its rows differ from those of the source.</summary>
    protected internal void FollowCollection(System.Collections.Specialized.NotifyCollectionChangedEventArgs e)
    {
        if (IsListSortedOrFiltered)
            ApplySort();
        else if (ContentLayout is { } layout)
            ListChanges.Show(layout, e);
        ShowWhetherEmpty();
    }

    protected void OnUpdateListElementSelection(RectTransform element, int rowAt, IListElement? listElement)
    {
        if (listElement is IListElementSelectable selectable)
            GetComponent<IListSelectionUpdateHandler>()?.OnUpdateListElement(element, rowAt, selectable);
    }

    /// <summary>Adds the cell's component if its template has none, and links the cell to this provider.</summary>
    protected virtual IListElementT<T>? AddListElementComponent(RectTransform element, RectTransform template)
    {
        var found = element.GetComponent<IListElementT<T>>();
        if (found is null)
        {
            cachedListElementDefaultType ??= GetType().GetCustomAttribute<DefaultListElementAttribute>(inherit: true)?.Type;
            found = cachedListElementDefaultType is null ? null : element.GetOrAddComponent(cachedListElementDefaultType) as IListElementT<T>;
            if (found is null && !FillsCellsItself)
                Host.Part<TemplateMistakes>().Tell(this,
                    $"shows {BindingFaults.NameOf(typeof(T))}, and its cell '{template.Name}' has {WhatIsThere(element)}: give it a ListElementT<{BindingFaults.NameOf(typeof(T))}>, or the list a [DefaultListElement]");
        }
        if (found.Live() is not null)
            (found!.ContentProvider, found.Template) = (this, template);
        return found;
    }

    /// <summary>Gives a template its component. The link to this provider ends with the provider, because templates exist longer than screens.</summary>
    protected void MarkTemplate(RectTransform template)
    {
        AddListElementComponent(template, template);
        markedTemplates.Add(template);
    }

    /// <summary>
    /// Creates a cell below the layout. The template gets its component first, because widgets bind to the nearest source above them
    /// when the copy is activated, and that must be the cell.
    /// </summary>
    protected RectTransform MakeCell(RectTransform template, bool ownCanvas)
    {
        MarkTemplate(template);
        var cell = InstantiateDI is null
            ? ObjectCopier.Copy(template.SceneObject, m_ContentLayoutTransform).Rect
            : InstantiateDI.Builder(template).SetParent(m_ContentLayoutTransform).Instantiate();
        if (cell == null)
            throw new InvalidOperationException($"No cell could be made of '{template.Name}'.");
        if (ownCanvas)
            ContentLayoutUtility.ApplyCanvasOptimization(cell.SceneObject);
        ContentLayoutUtility.SetActiveOrEnableCanvasOptimization(cell);
        cell.SceneObject.SetActive(true);
        return cell;
    }

    /// <summary>Returns the row's place in the list, because endless layouts number their rows round after round.</summary>
    protected int Fold(IContentLayout layout, int rowAt) => layout is EndlessView ? EndlessView.Mod(rowAt, Count) : rowAt;

    protected override void OnCreated() => InitializeContentLayoutAndProvider();

    protected override void OnEnabled()
    {
        awaitedView = RootCanvasView;
        awaitedView?.WhenInitialized(OnRootViewInitialized);
    }

    protected override void OnDisabled()
    {
        awaitedView.Live()?.RemoveInitializeListener(OnRootViewInitialized);
        awaitedView = null;
    }

    protected override void OnDestroyed()
    {
        foreach (var template in markedTemplates)
        {
            // Another list may use the template by now.
            if (template.GetComponent<IListElementT<T>>() is { } element && (element.ContentProvider is not { } provider || ReferenceEquals(provider, this)))
                element.ContentProvider = null;
        }
        markedTemplates.Clear();
    }

    /// <summary>True when the subclass fills its cells by code instead of through a component.</summary>
    private bool FillsCellsItself =>
        GetType().GetMethod(nameof(OnUpdateItem), BindingFlags.Instance | BindingFlags.NonPublic)!.DeclaringType != typeof(ListContentProviderBase<T>);

    private static string WhatIsThere(RectTransform element) =>
        element.GetComponent<IListElement>() is { } other ? $"only {other.GetType().Name}, which is for other items" : "no component for them";

    /// <summary>Shows or hides the object for empty lists. A list that hasn't arrived yet doesn't count as empty.</summary>
    private void ShowWhetherEmpty()
    {
        if (m_WhenEmpty != null)
            m_WhenEmpty.SetActive(sourceList is not null && Count == 0);
    }

    private List<(T Item, int Source)> Copy()
    {
        if (sortFiltered is not null)
            return sortFiltered;
        sortFiltered = new(sourceList!.Count);
        for (var i = 0; i < sourceList.Count; i++)
            sortFiltered.Add((sourceList[i], i));
        return sortFiltered;
    }
}
