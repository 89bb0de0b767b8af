using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One line in the log.</summary>
public sealed class DialogueLocalizedLineElement : ListElementT<DialogueLOG>
{
    private const float Dimmed = 0.5f;

    [Authored] private SceneObject? m_NameContent;
    [Authored] private Label? m_Name;
    [Authored] private Label? m_Text;
    [Authored] private Label? m_DebugLineID;
    [Authored] private StorySpeakerDisplay? m_Speaker;
    [Authored] public CanvasGroup? ReplayButtonGroup;
    [Authored] public CanvasGroup? VoiceButtonGroup;
    [Authored] public SizeFitter? TextContentSizeFitter;

    /// <summary>Narration without a voice shows no button for one.</summary>
    [Authored] private SceneObject? m_VoiceSlot;
    [Authored] private SceneObject? m_Chose;
    [Authored] private SceneObject? m_Here;
    [Authored] private SceneObject? m_ChosenLight;
    [Authored] private Image? m_VoiceProgress;
    [Authored] private SceneObject? m_PlayIcon;
    [Authored] private SceneObject? m_PauseIcon;

    private DialogueScriptPlaybackLogView? Log => ContentProvider as DialogueScriptPlaybackLogView;

    [Wired]
    public void DoReplay() => Log?.DoReplay(Index);

    [Wired]
    public void DoVoice() => Log?.DoVoice(Index);

    [Wired]
    public void DoChoose() => Log?.DoChoose(Index);

    public void ForceContentUpdateSize() => ForceImmediateUpdateSize();

    public void ForceImmediateUpdateSize() => Host.Part<CanvasScheduler>().RebuildNow((RectTransform)Transform);

    public IEnumerator DelayedForceUpdateSize()
    {
        yield return null;
        ForceImmediateUpdateSize();
    }

    internal void Show(DialogueScriptPlaybackLogView log, bool showsID)
    {
        var name = Item?.LocalizedActorDisplayName ?? "";
        m_NameContent?.SetActive(name.Length > 0);
        if (m_Name is { } nameLabel)
            nameLabel.Text = name;
        if (m_Text is { } text)
            (text.Text, text.Style) = (Item?.LocalizedText ?? "", name.Length > 0 || Item is { IsChoice: true } ? "backlog" : "backlog-quiet");
        m_Chose?.SetActive(Item is { IsChoice: true });
        m_DebugLineID?.SceneObject.SetActive(showsID);
        if (m_DebugLineID is { } id)
            id.Text = Item?.ID ?? "";
        m_Speaker?.Show(Item?.NameTag);
        if (VoiceButtonGroup is { } voice)
            (voice.Interactable, voice.Alpha) = Item?.Voice is null ? (false, Dimmed) : (true, 1);

        m_VoiceSlot?.SetActive(name.Length > 0 || Item?.Voice is not null);

        var isChosen = Item is { } line && log.IsChosen(line);
        ReplayButtonGroup?.SceneObject.SetActive(isChosen);
        m_ChosenLight?.SetActive(isChosen);
        m_Here?.SetActive(Item is { } here && log.IsCurrent(here));
        ShowVoice();
        ForceImmediateUpdateSize();
    }

    protected override void OnUpdate() => ShowVoice();

    private void ShowVoice()
    {
        var part = 0f;
        var isPlaying = Item is { } line && Log is { } log && log.IsPlaying(line, out part);
        m_PlayIcon?.SetActive(!isPlaying);
        m_PauseIcon?.SetActive(isPlaying);
        if (m_VoiceProgress is not { } progress)
            return;
        progress.FillAmount = part;
        progress.SceneObject.SetActive(isPlaying);
    }
}
