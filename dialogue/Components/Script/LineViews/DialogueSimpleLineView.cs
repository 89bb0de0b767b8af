/*
 * Writes each line into one label and keeps it in currentLine, which decides whether a click may
 * move the story on. RunLine and InterruptLine both pass through Show, but only the interruption
 * reports back at once. DismissLine forgets the line and leaves its text standing until ClearText
 * or the next line.
 */
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows lines in one label, for screens that need no more. The story goes on when the reader says so.</summary>
public sealed class DialogueSimpleLineView : DialoguePlaybackBase
{
    [Authored] private CanvasGroup m_TextBubble = null!;
    [Authored] private Label m_Text = null!;
    [Authored] private Button? continueButton;
    private IMessenger? messenger;
    private DialogueLocalizedLine? currentLine;

    [Inject]
    public void Constructor(IMessenger messenger) => this.messenger = messenger;

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished) => Show(line);

    public override void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        Show(line);
        onDialogueLineFinished?.Invoke();
    }

    public override void DismissLine(Action? onDismissalComplete)
    {
        // From here on clicks are ignored, until Show sets a line again.
        currentLine = null;
        onDismissalComplete?.Invoke();
    }

    [Wired]
    public override void UserRequestedViewAdvancement()
    {
        if (currentLine is not null)
            Presenter.Live()?.UserRequestedViewAdvancement();
    }

    public void ClearText() => m_Text.Text = "";

    protected override void OnCreated() => continueButton?.OnClick.AddListener(UserRequestedViewAdvancement);

    private void Show(DialogueLocalizedLine line)
    {
        currentLine = line;
        m_TextBubble.Alpha = 1;
        // Sent before the text changes, while the message below follows it, so a receiver of that
        // one reads the new text from the label.
        messenger?.Send(new TextLabelChangedFallbackFontsMessage(m_Text));
        m_Text.Text = line.ParsedText;
        messenger?.Send(new TextLabelChangedStringMessage(m_Text));
    }
}
