using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One answer to a question of a sequence.</summary>
public sealed class ChoiceSequence : Component
{
    [Authored] private Button m_Button = null!;
    [Authored] private Label m_Text = null!;

    /// <summary>The question that it answers now; empty while it isn't used.</summary>
    public string MarkerId { get; internal set; } = "";
    public Button Button => m_Button;
    public Label Text => m_Text;
    public int Index { get; internal set; }
    public ChoiceSequencesView? ChoiceSequenceView { get; internal set; }

    /// <summary>The answer was dealt with; the sequence goes on.</summary>
    public void Accept() => ChoiceSequenceView.Live()?.OnChoiceAccepted(this);
}

/// <summary>
/// Shows the answers to a question and remembers which was taken: readers who leaf back to it can only answer the same again.
/// What an answer changes is up to the listeners; one of them accepts it.
/// </summary>
public sealed class ChoiceSequencesView : Component
{
    private const float FadeSeconds = 0.5f;

    [Authored] private SceneObject? m_ChoiceViewport;
    [Authored] private ChoiceSequence? m_ChoiceTemplate;
    [Authored] private RectTransform? m_ChoiceContainer;
    [Authored] private CanvasGroup? m_ChoicesCanvasGroup;
    private readonly List<ChoiceSequence> m_Choices = [];
    private readonly Dictionary<string, int> m_SelectedChoice = [];
    private IEngineLocalization localization = null!;
    private ILogger logger = null!;
    private ITimelineSequenceView? timelineSequenceView;
    private Routine? choicesRoutine;

    public IReadOnlyList<ChoiceSequence> Choices => m_Choices;

    /// <summary>The sequence waits for the answer to a question.</summary>
    public bool IsAsking { get; private set; }
    public ControlSequenceDirector? ControlSequenceDirector { get; set; }
    public WiredEvent<ChoiceSequence> OnChoiceSequenceSelected { get; } = new();

    [Inject]
    public void Construct(IEngineLocalization localization, ILogger logger) => (this.localization, this.logger) = (localization, logger);

    public void OnChoiceSignal(ShowChoiceMarker choiceMarker)
    {
        var texts = choiceMarker.LocalizedChoiceTexts;
        while (m_Choices.Count < texts.Count && m_ChoiceTemplate is { } template)
            AddChoice(template);
        for (var i = 0; i < m_Choices.Count; i++)
        {
            var choice = m_Choices[i];
            choice.MarkerId = i < texts.Count ? choiceMarker.Id : "";
            choice.SceneObject.SetActive(i < texts.Count);
            if (i >= texts.Count)
                continue;
            (choice.ChoiceSequenceView, choice.Index) = (this, i);
            choice.Button.Interactable = !m_SelectedChoice.TryGetValue(choiceMarker.Id, out var taken) || taken == i;
            choice.Text.Text = localization.GetLocalizedString(texts[i]) ?? "";
        }

        IsAsking = true;
        m_ChoiceViewport?.SetActive(true);
        ControlSequenceDirector.Live()?.PauseTimeline(false);
        StopRoutine(choicesRoutine);
        if (m_ChoicesCanvasGroup is { } group)
            choicesRoutine = StartRoutine(RoutineAnimations.SimpleCanvasGroupFade(group, 0, 1, FadeSeconds));
    }

    public void OnChoiceAccepted(ChoiceSequence choiceSequence)
    {
        IsAsking = false;
        foreach (var choice in m_Choices)
            choice.Button.Interactable = false;
        timelineSequenceView?.RequestContinue();
        StopRoutine(choicesRoutine);
        choicesRoutine = StartRoutine(Hide());
    }

    protected override void OnCreated()
    {
        timelineSequenceView = GetComponent<ITimelineSequenceView>();
        m_ChoiceTemplate?.SceneObject.SetActive(false);
        m_ChoiceViewport?.SetActive(false);
    }

    private void AddChoice(ChoiceSequence template)
    {
        var choice = ObjectCopier.Copy(template, m_ChoiceContainer);
        choice.Button.OnClick.AddListener(() => OnSelectedChoice(choice));
        m_Choices.Add(choice);
    }

    private void OnSelectedChoice(ChoiceSequence choice)
    {
        if (m_SelectedChoice.TryGetValue(choice.MarkerId, out var taken))
        {
            logger.Log(nameof(ChoiceSequencesView), $"Choice using previously selected: {taken}");
            OnChoiceSequenceSelected.Invoke(m_Choices[taken]);
            return;
        }
        logger.Log(nameof(ChoiceSequencesView), $"Choice selected: {choice.Index}");
        m_SelectedChoice[choice.MarkerId] = choice.Index;
        OnChoiceSequenceSelected.Invoke(choice);
    }

    private System.Collections.IEnumerator Hide()
    {
        if (m_ChoicesCanvasGroup is { } group)
            yield return RoutineAnimations.SimpleCanvasGroupFade(group, group.Alpha, 0, FadeSeconds);
        m_ChoiceViewport?.SetActive(false);
    }
}
