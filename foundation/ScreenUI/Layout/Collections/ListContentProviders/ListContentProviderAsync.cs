/*
 * Turns a bound task into the rows of a list, then follows a second bound list. Enabling binds the
 * task, which OnListLoadingAsync awaits; Apply passes the result to SetList, and the layout calls
 * OnCount, OnInsert, OnUpdate and OnDelete, whose answers depend on LoadingState. Loads can
 * overlap, so startedLoads and appliedLoad decide whose result is shown. The update list is
 * unbound when a load starts, and bound again only once the newest load is applied or given up.
 */
using Nightlore.Engine;

namespace Brindle;

public enum ListContentProviderLoadingState
{
    /// <summary>
    /// The initial state, and the state after a load is given up while no list has been set yet.
    /// </summary>
    NotLoading = 0,

    /// <summary>Placeholders are shown.</summary>
    Running = 1,
    /// <summary>
    /// Reached through OnListChanged, even when the list set is null. Cells are replaced only in
    /// this state.
    /// </summary>
    Complete = 2,
}

public interface IListContentProviderAsync
{
    ListContentProviderLoadingState LoadingState { get; set; }
}

/// <summary>
/// Shows a list that a task of the view model loads. If that takes long, rows of placeholders pulse until the items fade in.
/// Later changes come from a second, plain list.
/// </summary>
public abstract partial class ListContentProviderAsync<T> : ListContentProviderBase<T>, IListContentProviderAsync
{
    private const string DefaultTemplateKey = "";

    /// <summary>The task that loads the list.</summary>
    [Authored] private PropertyBindingReference<Task> m_ListBindingAsync = new();

    /// <summary>The list whose changes are followed after a load.</summary>
    [Authored] private PropertyBindingReference<IList<T>> m_UpdateList = new();

    /// <summary>Addresses of further templates that the rows need.</summary>
    [Authored] private PropertyBindingReference<IList<string>> m_AssetTemplates = new();
    /// <summary>
    /// If true, MakeCell gives new cells no canvas optimization.
    /// </summary>
    [Authored] private bool m_DontApplyCanvasOptimization;
    [Authored] private bool dontResetSizeOnDelete;
    [Authored] private RectTransform m_ItemTemplate = null!;
    [Authored] private WiredEvent<IListElement?> m_OnUpdateEvent = new();

    private readonly HashSet<string> missingTemplates = [];
    private SimpleListContentProviderPool pool = null!;
    /// <summary>
    /// Number of the newest load. If loads 1 and 2 overlap and 2 ends first, appliedLoad becomes 2,
    /// and the result of 1 is dropped because 1 is not greater than 2.
    /// </summary>
    private int startedLoads;
    private int appliedLoad;
    /// <summary>
    /// Set only when a result is applied, so a task that failed or was overtaken is awaited again
    /// when it is bound again.
    /// </summary>
    private Task? appliedTask;
    /// <summary>
    /// Counts the lists set so far, null ones included. Above 0, there is an earlier list to return
    /// to when a load gives up.
    /// </summary>
    private int counter;
    private int lastCount;
    private bool isJoiningUpdates;

    /// <summary>What the update list held while the latest load was still on its way, and which is therefore older than the result.</summary>
    private IList<T>? formerUpdates;

    public ListContentProviderLoadingState LoadingState { get; set; }
    public bool DontApplyCanvasOptimization { get => m_DontApplyCanvasOptimization; set => m_DontApplyCanvasOptimization = value; }
    public RectTransform ItemTemplate { get => m_ItemTemplate; set => m_ItemTemplate = value; }

    public override int OnCount(IContentLayout layout) =>
        lastCount = LoadingState == ListContentProviderLoadingState.Running ? OnCountDuringLoading(layout) : base.OnCount(layout);

    public override RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        var row = Fold(layout, rowAt);
        var template = GetItemTemplate(row, null) ?? throw new InvalidOperationException($"{this} has no template for row {row}.");
        // A template without a skeleton part can't act as its own placeholder, so a shape stands
        // in for it. Shapes bypass the pool, and OnDelete has to tell them apart from cells.
        if (LoadingState == ListContentProviderLoadingState.Running && template.GetComponent<ListElementSkeletonLoading>() is null)
            return MakeShape(template);
        var cell = pool.Get(template);
        if (cell is null)
        {
            cell = MakeCell(template, !m_DontApplyCanvasOptimization);
            AddListElementComponent(cell, template);
        }
        if ((cell.GetComponent<ListElementSkeletonLoading>() ?? MakeFading(cell)) is { } part)
            OnFirstTimeSetupSkeletonCanvasGroups(part, LoadingState);
        return cell;
    }

    public override void OnUpdate(IContentLayout layout, RectTransform element, int rowAt)
    {
        // In an endless layout with 5 items, rowAt 7 becomes row 2. Items are looked up by row,
        // but Track and the animation take the unfolded rowAt, which differs for each round.
        var row = Fold(layout, rowAt);
        element.SceneObject.Name = $"{row} {GetItemTemplate(row, element)?.Name}";
        var listElement = element.GetComponent<IListElementT<T>>();
        // Clears the item first, so a reused cell doesn't keep its previous one when Fill is
        // skipped.
        if (listElement is not null)
            (listElement.Index, listElement.ItemObject) = (row, null);

        var part = element.GetComponent<ListElementSkeletonLoading>();
        Track(rowAt, part);
        // The finally block settles the cell's animation even if Fill throws.
        try
        {
            if (LoadingState != ListContentProviderLoadingState.Running && row >= 0 && row < Count)
                Fill(element, row, listElement);
        }
        finally
        {
            if (IsAnimating)
                ProcessAnimationForNewSkeleton(part, rowAt);
            else
                ResetSkeletonLoading(part);
        }
    }

    /// <summary>While placeholders are shown, no cell needs to be replaced.</summary>
    public override bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt) =>
        LoadingState == ListContentProviderLoadingState.Complete && (shapes.Contains(content) || base.OnElementNeedsDelete(layout, content, rowAt));

    public override void OnDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        var row = Fold(layout, rowAt);
        HandleOnDeleteOnListElement(content, row);
        Track(rowAt, null);
        // A shape was not taken from the pool, so it fades out and must not be returned there.
        if (shapes.Remove(content))
        {
            FadeOut(content);
            return;
        }
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(content, false);
        // The cell's own template comes first, because the row may by now be gone or need another
        // template, and the cell must go back under the one it was made from.
        if (GetItemTemplate(row, content) is not { } template)
            return;
        content.SceneObject.Name = $"{row} {template.Name} removed";
        if (!dontResetSizeOnDelete)
            content.SizeDelta = template.SizeDelta;
        pool.Return(template, content);
    }

    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement)
    {
        if (existingElement?.GetComponent<IListElement>()?.Template is { } own)
            return own;
        var key = index >= 0 && index < Count ? GetTemplateKeyAt(index) : DefaultTemplateKey;
        if (key.Length == 0 || key.Equals("Base", StringComparison.OrdinalIgnoreCase))
            return m_ItemTemplate;
        if (pool.TryGetTemplate(key)?.Transform is RectTransform template)
            return template;
        // Add returns true only the first time, so each missing key is logged once per provider,
        // not at every row update.
        if (missingTemplates.Add(key))
            Log.Error($"{this} has no template '{key}', which row {index} asks for; it takes '{m_ItemTemplate.Name}'.");
        return m_ItemTemplate;
    }

    /// <summary>Returns the address of a row's template; empty for the default template.</summary>
    protected virtual string GetTemplateKeyAt(int rowAt) => DefaultTemplateKey;

    /// <summary>Can change the addresses before their templates are loaded.</summary>
    protected virtual void OnFilterAssetTemplateNames(IList<string>? names) { }

    /// <summary>A list that is shown again receives the same task again. What that task loaded stays, with all later changes.</summary>
    protected virtual void OnPropertyChangedAsync(Task? task)
    {
        if (task is null || !ReferenceEquals(task, appliedTask))
            OnListLoadingAsync(task).Forget();
    }

    protected virtual void OnPropertyUpdateChanged(IList<T>? value)
    {
        // Set before SetList, because ApplySort marks the layout for rebuild before OnListChanged
        // sets the state.
        LoadingState = ListContentProviderLoadingState.Complete;
        SetList(value);
    }

    protected IListElementT<T>? HandleOnDeleteOnListElement(RectTransform element, int rowAt)
    {
        var listElement = element.GetComponent<IListElementT<T>>();
        listElement?.OnDeleted();
        return listElement;
    }

    protected override void OnListChanged()
    {
        LoadingState = ListContentProviderLoadingState.Complete;
        counter++;
    }

    /// <summary>Runs one load. Several may run at once; an older result never replaces a newer one.</summary>
    protected async Task OnListLoadingAsync(Task? task)
    {
        var load = ++startedLoads;
        var mayShowPlaceholders = MayShowPlaceholders;
        // With a task that has already completed, nothing counts as outdated, so a non-null update
        // list can replace the result as soon as it is bound.
        formerUpdates = task is { IsCompleted: true } ? null : m_UpdateList.GetValueNoBinding(this);
        m_UpdateList.Unbind();
        if (mayShowPlaceholders)
            InitSkeletonLoadingState();
        if (task is null)
        {
            // Without a task, the list becomes null at once if placeholders aren't allowed.
            // Otherwise an earlier list is restored, and if there is none, the provider keeps
            // waiting for a task.
            if (!mayShowPlaceholders)
                Apply(load, null);
            else if (counter > 0)
                GiveUpLoading();
            return;
        }

        using var indicator = CancellationTokenSource.CreateLinkedTokenSource(DestroyToken);
        try
        {
            if (mayShowPlaceholders && !task.IsCompleted)
                StartLoadedIndicatorAsync(load, indicator.Token).Forget();
            await task;
            // Cancelled before the templates load, so that the indicator can't start after the
            // task has ended.
            indicator.Cancel();
            await LoadAssetTemplatesAsync();
            // Checked after both awaits, during which the component may have been destroyed or a
            // newer load applied.
            if (!IsDestroyed && load > appliedLoad)
            {
                appliedTask = task;
                // Task<List<T>> can't be cast to Task<IList<T>>, so Result is read by reflection
                // and cast afterwards. A task without a fitting result gives null.
                Apply(load, task.GetType().GetProperty(nameof(Task<T>.Result))?.GetValue(task) as IList<T>);
            }
        }
        catch (Exception e)
        {
            indicator.Cancel();
            // If the screen was closed in the meantime, its services are disposed.
            if (e is not OperationCanceledException && !(IsDestroyed && e is ObjectDisposedException))
                Log.Exception(e, $"Loading the list of {this}");
            // A failed older load changes nothing, because the newer one still decides what is
            // shown. Cancellation isn't logged but also ends here.
            if (!IsDestroyed && load == startedLoads)
                GiveUpLoading();
        }
    }

    protected async Task LoadAssetTemplatesAsync()
    {
        // The filter runs even when no addresses are bound, and then receives null.
        var names = string.IsNullOrEmpty(m_AssetTemplates.Binding) ? null : m_AssetTemplates.GetValueNoBinding(this);
        OnFilterAssetTemplateNames(names);
        foreach (var name in names ?? [])
            await pool.SetTemplateAsync(name);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        pool = new(SceneObject, AssetCatalogService);
        m_UpdateList.OnValueChanged += x =>
        {
            // While FollowUpdates is binding, a value is ignored if it is null, predates the load
            // or is already shown; otherwise it would overwrite the fresh result. Later values are
            // all taken, null included.
            if (!isJoiningUpdates || x is not null && x != formerUpdates && x != SourceList)
                OnPropertyUpdateChanged(x);
        };
        m_UpdateList.OnCollectionChanged += FollowCollection;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ContentLayoutUtility.ApplyTemplateProperties(m_ItemTemplate, ContentLayoutTransform);
        m_ListBindingAsync.Bind(this, OnPropertyChangedAsync);
    }

    protected override void OnDisabled()
    {
        // Only the task is released here; m_UpdateList stays bound until the next load or
        // destruction.
        m_ListBindingAsync.Unbind(OnPropertyChangedAsync);
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_UpdateList.Unbind();
    }

    private void Fill(RectTransform element, int row, IListElementT<T>? listElement)
    {
        // OnUpdate has checked that row is below Count, so List isn't null here.
        var item = List![row];
        using var texts = Host.Part<TextUpdates>().Begin();
        // The item is set before OnUpdateItem, and OnUpdated follows it, so the component is
        // notified once the cell is filled.
        if (listElement is not null)
            listElement.ItemObject = item;
        OnUpdateItem(element, row, item);
        listElement?.OnUpdated();
        OnUpdateListElementSelection(element, row, listElement);
        m_OnUpdateEvent.Invoke(listElement);
    }

    private void Apply(int load, IList<T>? result)
    {
        appliedLoad = load;
        SetList(result);
        OnUpdateLoadingCompleteTime();
        // If a newer load is still running, it binds the updates itself when it ends.
        if (load == startedLoads)
            FollowUpdates();
    }

    /// <summary>Keeps the list that was shown before the load, and follows its updates again.</summary>
    private void GiveUpLoading()
    {
        EndPlaceholders();
        LoadingState = counter > 0 ? ListContentProviderLoadingState.Complete : ListContentProviderLoadingState.NotLoading;
        ContentLayout?.MarkForRebuild();
        FollowUpdates();
    }

    /// <summary>Follows updates from now on. The update list may have changed since the load ended, for example while the list was hidden.</summary>
    private void FollowUpdates()
    {
        isJoiningUpdates = true;
        m_UpdateList.Bind(this);
        isJoiningUpdates = false;
    }
}
