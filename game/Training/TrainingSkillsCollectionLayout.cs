using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A card for each of the bound skills. Where the content is a list that scrolls, only the skills in view have one.</summary>
public sealed class TrainingSkillsCollectionLayout : BoundWidget<TrainingSkillDetailsModel[]>, IContentProvider
{
    [Authored] private PropertyBindingReference<TrainingSkillDetailsModel[]> m_SkillsBinding = new();
    [Authored] private RectTransform m_SkillContent = null!;
    [Authored] private RectTransform m_SkillTemplate = null!;
    [Inject] private InjectableInstantiator instantiator = null!;
    private readonly List<TrainingSkillDetailsBehaviour> cards = [];
    private readonly Queue<RectTransform> idle = [];
    private ListLayoutGroup? list;
    private TrainingSkillDetailsModel[] skills = [];

    protected override PropertyBindingReference<TrainingSkillDetailsModel[]> Reference => m_SkillsBinding;

    public int OnCount(IContentLayout layout) => skills.Length;

    public RectTransform OnInsert(IContentLayout layout, int rowAt)
    {
        if (!idle.TryDequeue(out var cell))
        {
            cell = MakeCard().SceneObject.Rect;
            ContentLayoutUtility.ApplyCanvasOptimization(cell.SceneObject);
        }
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(cell, true);
        return cell;
    }

    public void OnUpdate(IContentLayout layout, RectTransform element, int rowAt) =>
        element.GetComponent<TrainingSkillDetailsBehaviour>()!.Details = skills[rowAt];

    public bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt) => false;

    public void OnDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(content, false);
        idle.Enqueue(content);
    }

    protected override void OnCreated()
    {
        ContentLayoutUtility.ApplyTemplateProperties(m_SkillTemplate, m_SkillContent);
        list = m_SkillContent.GetComponent<ListLayoutGroup>();
        if (list is not null)
            list.ContentProvider = this;
        base.OnCreated();
    }

    protected override void OnValue(TrainingSkillDetailsModel[]? value)
    {
        skills = value ?? [];
        if (list is not null)
        {
            list.MarkForRebuild();
            return;
        }
        while (cards.Count < skills.Length)
            cards.Add(MakeCard());
        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].SceneObject.SetActive(i < skills.Length);
            if (i < skills.Length)
                cards[i].Details = skills[i];
        }
    }

    private TrainingSkillDetailsBehaviour MakeCard() =>
        instantiator.Builder(m_SkillTemplate.SceneObject.GetComponent<TrainingSkillDetailsBehaviour>()!).SetParent(m_SkillContent).Instantiate()!;
}
