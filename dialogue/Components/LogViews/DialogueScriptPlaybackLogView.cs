using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The lines so far, with their voices. The story can be replayed from any of them; while the log is open, the story waits.
/// </summary>
public sealed class DialogueScriptPlaybackLogView : DialoguePlaybackBase, IContentProvider, IOnStoryRemembered
{
    private const float PanelFade = 0.3f;
    private const float CoverFade = 0.2f;
    private const float RewindTime = 0.3f;

    [Authored] private bool DontShowAtStart = true;
    [Authored] private CanvasGroup m_LogContainer = null!;
    [Authored] private Component m_ContentLayoutTransform = null!;
    [Authored] private RectTransform m_ItemTemplate = null!;
    [Authored] private ScrollViewBase m_ScrollView = null!;

    /// <summary>Where the keyboard's focus begins.</summary>
    [Authored] private Button? m_ReadOn;
    private readonly List<DialogueLOG> logs = [];
    private readonly Stack<RectTransform> spares = new();
    private InjectableInstantiator instantiator = null!;
    private IAudioManager audioManager = null!;
    private IContentLayout layout = null!;
    private Routine? showRoutine;
    private Routine? jumpRoutine;
    private DialogueOptionPlaybackState? openChoice;
    private DialogueLOG? chosen;
    private string? currentID;
    private (DialogueLOG Line, AudioUnit Unit)? playing;

    public IReadOnlyList<DialogueLOG> Logs => logs;
    public bool IsLogActive { get; private set; }

    /// <summary>The log stays shut while this is 1 or more.</summary>
    public int LogBlocked { get; set; }

    /// <summary>The newest line is the first row, at the lower end.</summary>
    public bool StartLogAtBottom { get; private set; }

    [Inject]
    public void Constructor(InjectableInstantiator instantiator, IAudioManager audioManager) =>
        (this.instantiator, this.audioManager) = (instantiator, audioManager);

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        Record(line);
        currentID = line.GetDialogueLOG()?.ID ?? currentID;
        onDialogueLineFinished?.Invoke();
    }

    /// <summary>The choice is known once the story has gone on.</summary>
    public override void RunOptions(DialogueOptionPlaybackState options, Action<int> onOptionSelected)
    {
        RecordChoice();
        openChoice = options.IsPlayback ? null : options;
    }

    public void OnLineRemembered(DialogueLocalizedLine line) => RunLine(line, null);

    public void OnChoiceRemembered(DialogueOptionPlaybackState options) => RunOptions(options, static _ => { });

    /// <summary>The player stays and reads on.</summary>
    [Wired]
    public void DoLeaveStory()
    {
        Presenter.Live()?.UserRequestedLeave();
        DoLogClose();
    }

    [Wired]
    public void DoToggleLog()
    {
        if (IsLogActive)
            DoLogClose();
        else if (LogBlocked < 1)
            Open();
    }

    [Wired]
    public void DoLogClose()
    {
        if (!IsLogActive)
            return;
        IsLogActive = false;
        if (Host.Part<EventSystem>() is { Selected: { } selected } events && selected.Transform.IsChildOf(m_LogContainer.Transform))
            events.Selected = null;
        StopVoice();
        this.StartRoutine(ShowOrHide(false), ref showRoutine);
        Presenter.Live()?.UnBlockContinue(this);
    }

    public void DoReplay(int row) => ReplayAsync(row).Forget();

    /// <summary>Plays the line's voice again, or stops it if it is playing.</summary>
    public void DoVoice(int row)
    {
        if (GetItemAt(row) is not { Voice: { } voice } line)
            return;
        var wasPlaying = IsPlaying(line, out _);
        StopVoice();
        if (wasPlaying)
            return;
        var settings = new AudioUnitSettings { stopExistingAudio = true, delay = line.VoiceDelay, overrideVolume = line.VoiceVolume };
        if (audioManager.PlayAudioUnit(voice, AudioChannelType.Voice, settings, audioManager.GetScope(SceneObject)) is { } unit)
            playing = (line, unit);
    }

    /// <summary>Lights a row, which then offers to go back there; a second time puts it out.</summary>
    public void DoChoose(int row)
    {
        var line = GetItemAt(row);
        chosen = line == chosen ? null : line;
        layout.MarkAllVisibleIndexesForUpdate();
        if (chosen is not null)
            this.StartRoutine(RevealChosen(), ref jumpRoutine);
    }

    public DialogueLOG? GetItemAt(int row)
    {
        var index = StartLogAtBottom ? logs.Count - 1 - row : row;
        return index >= 0 && index < logs.Count ? logs[index] : null;
    }

    public bool IsChosen(DialogueLOG line) => ReferenceEquals(line, chosen);

    /// <summary>Whether the story is at this line.</summary>
    public bool IsCurrent(DialogueLOG line) => line.ID == currentID;

    /// <param name="part">How much of the voice has been played.</param>
    public bool IsPlaying(DialogueLOG line, out float part)
    {
        part = 0;
        if (playing is not { Unit: { IsValid: true, IsActive: true } unit } || !ReferenceEquals(playing.Value.Line, line))
            return false;
        part = Math.Clamp(unit.GetLocalTime() / Math.Max((float)line.Voice!.Length, 0.01f), 0, 1);
        return true;
    }

    int IContentProvider.OnCount(IContentLayout layout) => logs.Count;

    RectTransform IContentProvider.OnInsert(IContentLayout layout, int rowAt)
    {
        if (!spares.TryPop(out var row) || row == null)
        {
            row = instantiator.Builder(m_ItemTemplate).SetParent(layout.RectTransform).Instantiate()!;
            var cell = row.SceneObject.GetOrAddComponent<DialogueLocalizedLineElement>();
            (cell.ContentProvider, cell.Template) = (this, m_ItemTemplate);
        }
        row.SceneObject.SetActive(true);
        return row;
    }

    void IContentProvider.OnUpdate(IContentLayout layout, RectTransform element, int rowAt)
    {
        var cell = element.SceneObject.GetComponent<DialogueLocalizedLineElement>()!;
        (cell.ContentProvider, cell.Index, cell.Item) = (this, rowAt, null);
        cell.Item = GetItemAt(rowAt);
        element.SceneObject.Name = $"{rowAt} {m_ItemTemplate.Name}";
        cell.Show(this, showsID: Presenter.Live()?.Headers?.Logging == true);
    }

    bool IContentProvider.OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt) => false;

    void IContentProvider.OnDelete(IContentLayout layout, RectTransform content, int rowAt)
    {
        content.SceneObject.GetComponent<DialogueLocalizedLineElement>()!.Item = null;
        content.SceneObject.SetActive(false);
        content.SizeDelta = m_ItemTemplate.SizeDelta;
        spares.Push(content);
    }

    protected override void OnCreated()
    {
        layout = m_ContentLayoutTransform.GetComponent<IContentLayout>()
            ?? throw new InvalidOperationException(
                $"'{m_ContentLayoutTransform.SceneObject.Path}' holds no list; the log needs a {nameof(ListLayoutGroup)} there.");
        layout.ContentProvider = this;
        ContentLayoutUtility.ApplyTemplateProperties(m_ItemTemplate, layout.RectTransform);
        HideAtStart();
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        HideAtStart();
    }

    /// <summary>The panel opens and closes whatever becomes of the story: half closed, it would lie over the screen for ever.</summary>
    protected override void OnPlaybackProcessStopped() { }

    private void HideAtStart()
    {
        if (!DontShowAtStart)
            return;
        IsLogActive = false;
        (m_LogContainer.Alpha, m_LogContainer.BlocksRaycasts, m_LogContainer.Interactable) = (0, false, false);
        m_LogContainer.SceneObject.SetActive(false);
    }

    /// <summary>Lines of a replay are in the log already.</summary>
    private void Record(DialogueLocalizedLine line)
    {
        if (Presenter.Live() is not { IsLive: true })
            return;
        RecordChoice();
        if (line.GetDialogueLOG() is not { } log || logs.Exists(x => x.ID == log.ID))
            return;
        logs.Add(log);
        if (IsLogActive)
            layout.MarkForRebuild();
    }

    /// <summary>Shows the chosen option first and keeps the others visible.</summary>
    private void RecordChoice()
    {
        if (openChoice is not { SelectedOption: >= 0 } choice)
            return;
        openChoice = null;
        var taken = choice.Options.Where(x => x.DialogueOptionID == choice.SelectedOption);
        var others = choice.Options.Where(x => x.IsAvailable && x.DialogueOptionID != choice.SelectedOption);
        logs.Add(new()
        {
            ID = choice.Options[0].TextID,
            IsChoice = true,
            LocalizedText = string.Join("<br>",
                taken.Select(x => x.Line.Text.WithoutCharacterName).Concat(others.Select(x => $"<alpha=#80>{x.Line.Text.WithoutCharacterName}</alpha>"))),
        });
    }

    private void Open()
    {
        Presenter.Live()?.BlockContinue(this);
        IsLogActive = true;
        chosen = null;
        this.StartRoutine(ShowOrHide(true), ref showRoutine);
        UpdateDirection();
        layout.MarkForRebuild();
        this.StartRoutine(JumpToNewest(), ref jumpRoutine);
        if (m_ReadOn is not null && Host.Part<EventSystem>() is { ShowsFocus: true } events)
            events.Selected = m_ReadOn.SceneObject;
    }

    private void UpdateDirection()
    {
        StartLogAtBottom = layout.RectTransform.Size.Y >= (m_ScrollView.viewport?.Size.Y ?? 0);
        if (layout is ListLayoutGroup list)
            list.Reverse = StartLogAtBottom;
    }

    /// <summary>Jumps twice, because only rows that came into view have their height.</summary>
    private IEnumerator JumpToNewest()
    {
        for (var i = 0; i < 2; i++)
        {
            yield return null;
            (layout as ListLayoutGroup)?.JumpNormalized(1);
        }
    }

    /// <summary>With its button the row is taller, and could end below the log's edge.</summary>
    private IEnumerator RevealChosen()
    {
        yield return null;
        yield return null;
        if (layout.RectTransform.GetComponentsInChildren<DialogueLocalizedLineElement>().Find(x => x.Item is { } line && IsChosen(line)) is { } row)
            m_ScrollView.Reveal(row.SceneObject.Rect);
    }

    private IEnumerator ShowOrHide(bool show)
    {
        m_LogContainer.BlocksRaycasts = m_LogContainer.Interactable = true;
        m_LogContainer.SceneObject.SetActive(true);
        yield return RoutineAnimations.SimpleCanvasGroupFade(m_LogContainer, m_LogContainer.Alpha, show ? 1 : 0, PanelFade);
        if (show)
            yield break;
        m_LogContainer.BlocksRaycasts = m_LogContainer.Interactable = false;
        m_LogContainer.SceneObject.SetActive(false);
    }

    private async Task ReplayAsync(int row)
    {
        if (Presenter.Live() is not { } presenter || GetItemAt(row) is not { } line)
            return;
        // Going back to a choice goes back to the line before it.
        if (line.IsChoice)
            line = logs.Take(logs.IndexOf(line)).LastOrDefault(static x => !x.IsChoice) ?? logs.Find(static x => !x.IsChoice) ?? line;
        var lineView = presenter.GetPlaybackView<DialogueScriptPlaybackLineView>();
        await CoverAsync(lineView, true);
        try
        {
            if (presenter != null && presenter.StartReplayAtLine(line.ID))
                DoLogClose();
            await Animations.Delay(RewindTime);
        }
        finally
        {
            await CoverAsync(lineView, false);
        }
    }

    private static Task CoverAsync(DialogueScriptPlaybackLineView? lineView, bool cover) =>
        lineView.Live()?.CoverAsync(cover, CoverFade) ?? Task.CompletedTask;

    private void StopVoice()
    {
        if (playing is { Unit: { IsValid: true } unit })
            unit.Stop();
        playing = null;
    }
}
