using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows lines in one label, for screens that need no more. The story goes on when the reader presses on.</summary>
public sealed class DialogueSimpleLineView : DialoguePlaybackBase
{
    internal const string PressTag = "press";

    [Authored] private CanvasGroup m_TextBubble = null!;
    [Authored] private Label m_Text = null!;
    [Authored] private Button? continueButton;
    [Authored] private Label? m_Name;
    [Authored] private StorySpeakerDisplay? m_Speaker;
    private IMessenger? messenger;
    private DialogueLocalizedLine? currentLine;

    /// <summary>True when the line stays until the reader goes on.</summary>
    public bool WaitsForReader => currentLine is { } line && !line.Metadata.Contains(PressTag);

    [Inject]
    public void Constructor(IMessenger messenger) => this.messenger = messenger;

    /// <summary>A line with the tag #press asks for something that is done elsewhere: it stays, and the story goes on at once.</summary>
    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        Show(line);
        if (line.Metadata.Contains(PressTag))
            onDialogueLineFinished?.Invoke();
    }

    public override void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        Show(line);
        onDialogueLineFinished?.Invoke();
    }

    public override void DismissLine(Action? onDismissalComplete)
    {
        currentLine = null;
        onDismissalComplete?.Invoke();
    }

    [Wired]
    public override void UserRequestedViewAdvancement()
    {
        if (currentLine is not null)
            Presenter.Live()?.UserRequestedViewAdvancement();
    }

    /// <summary>Without words there is no bubble.</summary>
    public void ClearText()
    {
        m_Text.Text = "";
        m_TextBubble.Alpha = 0;
    }

    protected override void OnCreated() => continueButton?.OnClick.AddListener(UserRequestedViewAdvancement);

    private void Show(DialogueLocalizedLine line)
    {
        currentLine = line;
        m_TextBubble.Alpha = 1;
        m_Speaker?.Show(line.NameTag);
        line.TrySetVisibleActorNameToText(m_Name);
        messenger?.Send(new TextLabelChangedFallbackFontsMessage(m_Text));
        m_Text.Text = line.ParsedText;
        messenger?.Send(new TextLabelChangedStringMessage(m_Text));
    }
}
