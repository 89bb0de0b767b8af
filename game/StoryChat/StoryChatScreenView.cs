using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A story chat on the phone, with messages above and answers that slide in below.</summary>
public abstract class StoryChatScreenView<T> : UICanvasComponentView<T> where T : StoryChatScreenViewModel
{
    private const float SlideSeconds = 0.5f;

    /// <summary>Seconds in which Enter still belongs to the messages and chooses no answer.</summary>
    private const double CalmSeconds = 0.6;

    /// <summary>A key that read on so shortly before doesn't choose: the player hasn't seen the answers yet.</summary>
    private const double SecondsToSee = 0.8;

    [Authored] private ListLayoutGroup thread = null!;
    [Authored] private LayoutElement selectionBox = null!;

    /// <summary>Height of the empty answer box, and of each answer.</summary>
    [Authored] private float boxHeight = 140;
    [Authored] private float answerHeight = 132;
    [Authored] private List<StoryChatSelectionView> chatSelections = [];
    [Authored] private LocalizeTextEvent answersTitle = null!;
    private Routine? slide;
    private bool isEndWanted;
    private double? leadsOnAt;
    private double readOnAt = double.MinValue;
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoPickChoice(int choice)
    {
        if (chatSelections[choice].IsOpen)
            Mark(choice);
        else
            return;
        ViewModel.PickChoice(choice);
    }

    [Wired]
    public void DoShowProfile()
    {
        if (ViewModel.ActiveChatData?.Character is { } character)
            ViewModel.ShowProfile(character);
    }

    /// <summary>Opens the character's affinity rewards.</summary>
    [Wired]
    public void DoShowRewards()
    {
        if (ViewModel.ActiveChatData?.Character is { } character)
            InfoPopups.ShowProfile(character, popups, showsRewards: true);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.ChoiceShown += ShowChoices;
        ViewModel.ChoiceMade += Mark;
        ViewModel.ChapterEnded += HideChoices;
        ViewModel.Thread.Messages.CollectionChanged += ShowEnd;
        Host.Part<EventSystem>().KeyPressed += Walk;
        chatSelections.ForEach(x => x.NoteKey = NoteKey);
        HideChoices();
    }

    protected override void OnDestroyed()
    {
        ViewModel.ChoiceShown -= ShowChoices;
        ViewModel.ChoiceMade -= Mark;
        ViewModel.ChapterEnded -= HideChoices;
        ViewModel.Thread.Messages.CollectionChanged -= ShowEnd;
        Host.Part<EventSystem>().KeyPressed -= Walk;
        base.OnDestroyed();
    }

    /// <summary>Scrolls a frame later, when the list knows the new message's height.</summary>
    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (Host.Time.UnscaledSeconds >= leadsOnAt)
            LeadOn();
        if (!isEndWanted || !thread.IsActiveAndEnabled)
            return;
        isEndWanted = false;
        thread.JumpNormalized(1);
    }

    protected bool HasOpenAnswers => chatSelections.Exists(static x => x.SceneObject.ActiveInHierarchy && x.IsOpen);

    /// <summary>For each key that reads on. Returns whether another one came just before.</summary>
    protected bool NoteKey()
    {
        var isInHurry = Host.Time.UnscaledSeconds < readOnAt + SecondsToSee;
        readOnAt = Host.Time.UnscaledSeconds;
        return isInHurry;
    }

    protected void HideChoices()
    {
        this.StopAndNullRoutine(ref slide);
        selectionBox.PreferredHeight = 0;
        selectionBox.SceneObject.SetActive(false);
    }

    private void ShowChoices(IReadOnlyList<string> answers)
    {
        for (var i = 0; i < chatSelections.Count; i++)
        {
            chatSelections[i].SceneObject.SetActive(i < answers.Count);
            if (i < answers.Count)
                chatSelections[i].Initialize(answers[i]);
        }
        answersTitle.SetTableAndEntryFromPath("StoryChatAnswer");
        // The answers were hidden and shown again: a key meant for the messages chooses nothing.
        selectionBox.SceneObject.SetActive(false);
        selectionBox.SceneObject.SetActive(true);
        if (Host.Part<EventSystem>() is { ShowsFocus: true } events && ReferenceEquals(popups.GetCurrentPopup(), this))
        {
            // Whoever has skipped a voice message by Enter may still be pressing it.
            NoteKey();
            events.Selected = chatSelections[0].SceneObject;
        }
        var height = boxHeight + answerHeight * Math.Min(answers.Count, chatSelections.Count);
        this.StartRoutine(RoutineAnimations.LinearTween(Grow, selectionBox.PreferredHeight, height, SlideSeconds, static x => Maths.Easing.OutCubic(x)),
            ref slide);

        void Grow(float to)
        {
            selectionBox.PreferredHeight = to;
            ShowEnd(null, null);
        }
    }

    private void Mark(int choice)
    {
        // Clears the keyboard's selection, so that the next Enter chooses nothing.
        Host.Part<EventSystem>().Focus.Forget(selectionBox.SceneObject);
        for (var i = 0; i < chatSelections.Count; i++)
            chatSelections[i].SetSelected(i == choice);
        answersTitle.SetTableAndEntryFromPath("StoryChatAnswered");
    }

    private void Walk(KeyInput key)
    {
        var open = chatSelections.FindAll(static x => x.SceneObject.ActiveInHierarchy && x.IsOpen);
        if (open.Count > 0 && key.Key is (Key.Up or Key.Down) && ReferenceEquals(popups.GetCurrentPopup(), this))
            Host.Part<EventSystem>().Focus.WalkRound(open.ConvertAll(static x => x.SceneObject), key.Key);
    }

    private void ShowEnd(object? sender, object? change)
    {
        isEndWanted = true;
        leadsOnAt = ViewModel.Thread.Messages is [.., { IsAwaited: true }] ? Host.Time.UnscaledSeconds + CalmSeconds : null;
    }

    /// <summary>Selects the message for which the chat waits, so that keys can open it.</summary>
    private void LeadOn()
    {
        leadsOnAt = null;
        var events = Host.Part<EventSystem>();
        if (events.Selected is not null || !ReferenceEquals(popups.GetCurrentPopup(), this))
            return;
        events.Focus.Forget(thread.SceneObject);
        events.Focus.LookForPlace();
    }
}
