/*
 * The layout asks for cells by row, and this code supplies them from a pool, fills them and takes
 * them back. A bound list arrives through m_Binding and goes to SetList. For a row, OnInsert takes
 * a hidden cell or makes one, OnUpdate then writes the row number and the item into it, and
 * OnDelete hides it and stores it under its template. OnCreated must run before any of these,
 * because it creates the pool they share. The entrance animation starts in OnInsert and is ended
 * in OnDelete.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The provider for most lists: follows a list of the view model, creates cells from one template and reuses them.</summary>
public abstract class ListModelContentProvider<T> : ListContentProviderBase<T>
{
    private const string BaseTemplate = "Base";

    /// <summary>A delay just long enough for all cells of a pass to be in their places.</summary>
    private const float AnimationStart = 0.0001f;

    [Authored] private RectTransform m_ItemTemplate = null!;

    /// <summary>If true, cells are hidden by deactivating their objects instead of disabling a canvas of their own.</summary>
    [Authored] private bool dontUseCanvasOptimization;
    [Authored] private WiredEvent<IListElement?> m_OnUpdateEvent = new();
    [Authored] private WiredEvent<IListElement?> m_OnPoolCreatedEvent = new();
    [Authored] private WiredEvent<IListElement?> m_OnPoolDestroyedEvent = new();

    /// <summary>Returns the number of rows to show. Without a handler, all rows are shown.</summary>
    [Authored] private SerializedFuncEvent<IListContentEntryBase, int> m_OnCountEvent = new();
    [Authored] private bool m_AnimateElements;
    [Authored] private ListModelContentAnimation m_Animation = new();
    [Authored] private PropertyBindingReference<IList<T>> m_Binding = new();

    /// <summary>
    /// Set by the first delayed start in DoAnimationOnElement, not in OnInsert, so cells inserted
    /// before that moment still animate when initialOnly is true.
    /// </summary>
    protected bool initialAnimationsDone;
    /// <summary>
    /// Null until OnCreated, which is why the ItemTemplate setter and ClearPool check for it.
    /// </summary>
    private SimpleListContentProviderPool? pool;

    public RectTransform ItemTemplate
    {
        get => m_ItemTemplate;
        set
        {
            m_ItemTemplate = value;
            pool?.AddTemplateImmediate(BaseTemplate, value.SceneObject);
        }
    }

    protected bool DontUseCanvasOptimization { get => dontUseCanvasOptimization; set => dontUseCanvasOptimization = value; }

    /// <summary>
    /// Forgets the hidden cells without destroying their objects. Templates stay, so new cells can
    /// be made afterwards.
    /// </summary>
    public void ClearPool() => pool?.Clear();

    /// <summary>Limits the number to the length of the list, because further rows couldn't be filled.</summary>
    public override int OnCount(IContentLayout layout) =>
        m_OnCountEvent.Invokeable ? Math.Clamp(m_OnCountEvent.Invoke(new CountListContentEntry(this, ContentLayout)), 0, Count) : base.OnCount(layout);

    public override RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        var row = Fold(layout, rowAt);
        // The pool is searched by GetTemplateAt, but a released cell is stored under its own
        // Template. Overrides must make both agree, or released cells are never found again.
        var cell = GetPoolElement(row);
        if (cell is null)
        {
            var template = GetItemTemplate(row, null) ?? throw new InvalidOperationException($"{this} has no template for row {row}.");
            cell = MakeCell(template, !dontUseCanvasOptimization);
            var made = AddListElementComponent(cell, template);
            SetNameforIndex_Editor(cell, row, template.Name, null);
            // Raised for newly made cells, not for those that come from the pool.
            m_OnPoolCreatedEvent.Invoke(made);
        }

        if (m_AnimateElements && !(m_Animation.initialOnly && initialAnimationsDone) && cell.GetComponent<IListElementT<T>>() is { } element)
        {
            PrepareAnimationOnElement(element, row);
            DoAnimationOnElement(element, row);
        }
        return cell;
    }

    public override void OnUpdate(IContentLayout layout, RectTransform element, int rowAt)
    {
        var row = Fold(layout, rowAt);
        // A cell filled just before may have shortened the list; the next pass releases this cell.
        if (row >= Count)
            return;
        // The scope stays open until the method returns, so the handlers of m_OnUpdateEvent run
        // inside it too.
        using var texts = Host.Part<TextUpdates>().Begin();
        OnUpdateItem(element, row, List![row]);
        var listElement = element.GetComponent<IListElementT<T>>();
        SetNameforIndex_Editor(element, row, listElement?.Template?.Name, null);
        OnUpdateListElement(element, row, listElement);
        m_OnUpdateEvent.Invoke(listElement);
    }

    public override void OnDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        var row = Fold(layout, rowAt);
        var template = GetItemTemplate(row, content);
        // Handlers run before the cell is hidden and renamed, and the element still has its index
        // and item. They get null if the cell has no IListElementT<T>.
        m_OnPoolDestroyedEvent.Invoke(ClearLocalBindableDataContext(content, row));
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(content, false);
        // Without a template there is no stack to store the cell in, so it is only hidden.
        if (template == null)
            return;
        if (m_AnimateElements)
            EndAnimation(content, template);
        SetNameforIndex_Editor(content, row, template.Name, " removed");
        // A layout such as ListLayoutGroup overwrites the size and, on the next insert, measures
        // the cell starting from its SizeDelta. The template's size keeps the old row's length out
        // of that.
        content.SizeDelta = template.SizeDelta;
        pool!.Return(template, content);
    }

    /// <summary>
    /// The template recorded on a cell wins over m_ItemTemplate, so a cell goes back to the stack
    /// of its own template even after ItemTemplate was replaced.
    /// </summary>
    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement) =>
        existingElement?.GetComponent<IListElement>()?.Template ?? m_ItemTemplate;

    protected virtual SceneObject GetTemplateAt(int rowAt) => pool!.GetTemplate(BaseTemplate);

    /// <summary>Returns a cell that was used before, or null.</summary>
    protected RectTransform? GetPoolElement(int rowAt) => pool!.Get(GetTemplateAt(rowAt).Rect);

    /// <summary>
    /// Only stores the cell. Unlike OnDelete, it doesn't hide it, end its animation or restore its
    /// size.
    /// </summary>
    protected void ReturnToPool(RectTransform element, int rowAt)
    {
        if (element.GetComponent<IListElement>()?.Template is { } template)
            pool!.Return(template, element);
    }

    protected IListElementT<T>? ClearLocalBindableDataContext(RectTransform element, int rowAt) => element.GetComponent<IListElementT<T>>();

    /// <summary>Empties the cell first, so that its widgets are updated even if the row shows the same item with changed values.</summary>
    protected virtual void OnUpdateListElement(RectTransform element, int rowAt, IListElementT<T>? listElement)
    {
        if (listElement is null)
            return;
        // SetProperty reports only changes: a cell refilled for row 3 goes 3, -1, 3, so Row and
        // OddRow are announced again.
        listElement.Index = -1;
        listElement.ItemObject = null;
        // The index comes before the item, so that HandleAfterItemChanged can already read the new
        // row.
        listElement.Index = rowAt;
        listElement.ItemObject = List![rowAt];
        listElement.OnUpdated();
        OnUpdateListElementSelection(element, rowAt, listElement);
    }

    protected virtual void OnPropertyChanged(IList<T>? value) => SetList(value);

    protected virtual void AddListElementToTemplate()
    {
        if (m_ItemTemplate != null)
            MarkTemplate(m_ItemTemplate);
    }

    /// <summary>Names a cell after its row and its template.</summary>
    protected virtual void SetNameforIndex_Editor(RectTransform instanceRectTransform, int rowAt, string? baseName, string? suffix)
    {
        if (string.IsNullOrEmpty(baseName))
            baseName = GetItemTemplate(rowAt, instanceRectTransform)?.Name;
        // The suffix brings its own space: row 3 of template "Cell" becomes "3 Cell", and "3 Cell
        // removed" once released.
        instanceRectTransform.SceneObject.Name = $"{rowAt} {baseName}{suffix}";
    }

    protected virtual void PrepareAnimationOnElement(IListElementT<T>? element, int rowAt)
    {
        if (element?.Element is not { } cell || !m_AnimateElements)
            return;
        Tween.CancelAll(cell.SceneObject);
        // Hides the cell at once, since the fade itself starts only after the delay and the cell
        // would otherwise flash at full opacity.
        if (m_Animation.fadeDuration > 0)
            cell.GetOrAddComponent<CanvasGroup>().Alpha = 0;
    }

    protected virtual void DoAnimationOnElement(IListElementT<T>? element, int rowAt)
    {
        if (!m_AnimateElements)
            return;
        // The delay belongs to the cell's object, so the CancelAll on release also stops an
        // animation that hasn't begun.
        Tween.Delay(element?.Element?.SceneObject ?? SceneObject, AnimationStart, () =>
        {
            initialAnimationsDone = true;
            // With delayPerSet 0.1 and elementsInSet 3, row 7 is in set 7 / 3 = 2 and waits 0.2.
            if (element?.Element is { } cell)
                Animate(cell, m_Animation.DelayOf(rowAt));
        });
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        pool = new(SceneObject, AssetCatalogService);
        // m_ItemTemplate must be assigned by now, because its SceneObject is read here.
        pool.AddTemplateImmediate(BaseTemplate, m_ItemTemplate.SceneObject);
        m_Binding.OnCollectionChanged += FollowCollection;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ContentLayoutUtility.ApplyTemplateProperties(m_ItemTemplate, ContentLayoutTransform);
        AddListElementToTemplate();
        // Bound last, so that the template is already prepared when a list arrives.
        m_Binding.Bind(this, OnPropertyChanged);
    }

    protected override void OnDisabled()
    {
        m_Binding.Unbind(OnPropertyChanged);
        base.OnDisabled();
    }

    /// <summary>Ends the animation of a cell that is released while it still enters, and restores its scale and opacity.</summary>
    private void EndAnimation(RectTransform cell, RectTransform template)
    {
        // Cancelled before the values are restored, or a running tween could overwrite them.
        Tween.CancelAll(cell.SceneObject);
        cell.LocalScale = template.LocalScale;
        if (m_Animation.fadeDuration > 0)
            cell.GetOrAddComponent<CanvasGroup>().Alpha = 1;
    }

    private void Animate(RectTransform cell, float delay)
    {
        var animation = m_Animation;
        if (animation.moveDuration > 0)
        {
            // place is the target, and shown is the position this tween wrote last. A difference
            // between shown and the actual position reveals a move by other code.
            var (place, shown) = (cell.AnchoredPosition, cell.AnchoredPosition);
            Tween.Value(cell.SceneObject, 0, 1, animation.moveDuration, t =>
            {
                // The layout has moved the cell in the meantime.
                if (cell.AnchoredPosition != shown)
                    place = cell.AnchoredPosition;
                // With moveVector (100, 0) and a place at x = 50, the cell starts at -50, is at 0
                // when t is 0.5 and ends at 50.
                cell.AnchoredPosition = shown = place - animation.moveVector * (1 - t);
            }).After(delay).Ease(animation.moveCurve);
        }
        if (animation.scaleDuration > 0)
        {
            // Read before the offset is added, because it is the scale to return to. With scale 1
            // and scaleVector -0.2, the cell waits at 0.8 during the delay and then grows to 1.
            var scale = cell.LocalScale;
            cell.LocalScale += new Vector3(animation.scaleVector, 0);
            Tween.Scale(cell, scale, animation.scaleDuration).After(delay).Ease(animation.scaleCurve);
        }
        if (animation.fadeDuration > 0)
        {
            var group = cell.GetOrAddComponent<CanvasGroup>();
            group.Alpha = 0;
            Tween.Alpha(group, 1, animation.fadeDuration).After(delay).Ease(animation.fadeCurve);
        }
        if (animation.effect != null)
        {
            var effect = InstantiateDI is null
                ? ObjectCopier.Copy(animation.effect.SceneObject, cell)
                : InstantiateDI.Builder(animation.effect.SceneObject).SetParent(cell).Instantiate();
            effect?.SetActive(true);
        }
    }
}
