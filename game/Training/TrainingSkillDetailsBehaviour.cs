using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A skill as a card, with an icon and a row for each effect that it has. It opens when the skill is worth reading at once.</summary>
public sealed class TrainingSkillDetailsBehaviour : ObservableComponent
{
    [Authored] private bool doNotBuildBuffs;
    [Authored] private RectTransform? m_BuffsContent;
    [Authored] private RectTransform? m_BuffItemTemplate;
    [Authored] private RectTransform? m_BuffIconListContainer;
    [Authored] private RectTransform? m_BuffIconContent;
    [Authored] private SceneObject? m_BuffIconTemplate;
    [Authored] private float initialAutoExpandDelay = 0.3f;
    [Inject] private InjectableInstantiator instantiator = null!;
    private readonly List<BattleSkillBuffDetails> rows = [];
    private readonly List<BattleSkillBuffDetails> icons = [];
    private TrainingSkillDetailsModel? details;
    private bool autoExpand;

    public TrainingSkillDetailsModel? Details
    {
        get => details;
        set
        {
            if (SetProperty(ref details, value) && !doNotBuildBuffs)
                ShowBuffs();
        }
    }

    /// <summary>The card is open.</summary>
    public bool AutoExpand { get => autoExpand; set => SetProperty(ref autoExpand, value); }

    /// <summary>Something unfolds on a press.</summary>
    public bool HasBuffs => Details?.BuffDetails is { Length: > 0 };

    [Wired]
    public void Toggle() => AutoExpand = !AutoExpand;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_BuffItemTemplate?.SceneObject.SetActive(false);
        m_BuffIconTemplate?.SetActive(false);
    }

    private void ShowBuffs()
    {
        var buffs = details?.BuffDetails ?? [];
        OnPropertyChanged(nameof(HasBuffs));
        m_BuffIconListContainer?.SceneObject.SetActive(buffs.Length > 0);
        Fill(icons, m_BuffIconTemplate, m_BuffIconContent, buffs);
        Fill(rows, m_BuffItemTemplate?.SceneObject, m_BuffsContent, buffs);
        if (details is not null)
            ExpandAsync(details.AutoExpand).Forget();
    }

    /// <summary>What is too much for this skill waits, hidden, for the next one.</summary>
    private void Fill(List<BattleSkillBuffDetails> shown, SceneObject? template, RectTransform? parent, BattleSkillBuffDetailsModel[] buffs)
    {
        if (template is null || parent is null)
            return;
        while (shown.Count < buffs.Length)
            shown.Add(instantiator.Builder(template.GetComponent<BattleSkillBuffDetails>()!).SetParent(parent).Instantiate()!);
        for (var i = 0; i < shown.Count; i++)
        {
            shown[i].SceneObject.SetActive(i < buffs.Length);
            if (i < buffs.Length)
                shown[i].BattleSkillBuffDetailsModel = buffs[i];
        }
    }

    private async Task ExpandAsync(bool expand)
    {
        if (AutoExpand == expand)
            return;
        await Wait.Seconds(initialAutoExpandDelay, DestroyToken);
        AutoExpand = expand;
    }
}

/// <summary>Follows one skill and hands it to whatever the template names.</summary>
public sealed class SingleTrainingSkillDetailModelBindingEvent : BoundWidget<TrainingSkillDetailsModel>
{
    [Authored] private PropertyBindingReference<TrainingSkillDetailsModel> m_BindSkill = new();
    [Authored] private WiredEvent<TrainingSkillDetailsModel?> m_OnChanged = new();

    protected override PropertyBindingReference<TrainingSkillDetailsModel> Reference => m_BindSkill;

    protected override void OnValue(TrainingSkillDetailsModel? skill) => m_OnChanged.Invoke(skill);
}
