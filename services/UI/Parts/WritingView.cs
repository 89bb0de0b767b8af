using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A screen with a bar in which the player writes. It grows with the text, rides on a keyboard that covers the screen, and makes who posts in a hurry wait
/// longer each time.
/// </summary>
public abstract class WritingView<ViewModelT> : UICanvasComponentView<ViewModelT>, IRecipient<ApplicationPauseChangedMessage>
    where ViewModelT : VisualViewModelBase
{
    private const float FirstCooldown = 0.5f;
    private const float CooldownGrowth = 0.1f;
    private const float SecondsToForget = 15;
    private const int FramesUntilPinned = 5;

    [Authored] private TextField input = null!;
    [Authored] private RectTransform inputBarParent = null!;

    /// <summary>The bar. It grows with the number of lines.</summary>
    [Authored] private LayoutElement inputTextArea = null!;
    [Authored] private int mostInputLines = 6;

    /// <summary>Lies below everything, and is as high as what the keyboard covers.</summary>
    [Authored] private LayoutElement keyboardSizeElement = null!;
    [Authored] private CanvasGroup sendButtonCanvas = null!;

    private float inputTextAreaInitialHeight;
    private float spamPreventionBuffer;
    private float cooldown;
    private bool wasFocused;
    private float keyboardOffsetStartY;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
    protected TextField Input => input;
    protected RectTransform Bar => inputBarParent;
    protected bool IsCoolingDown => cooldown > 0;

    /// <summary>Whether the screen takes a text now.</summary>
    protected abstract bool IsReady { get; }

    /// <summary>What is seen counts, although its last syllable may still be composed: the press on the button finishes it.</summary>
    private bool CanSend => !string.IsNullOrWhiteSpace(input.Label.Text) && !IsCoolingDown;

    [Wired]
    public void DoSendMessage()
    {
        if (CanSend && IsReady)
            SendAsync(input.Text).Forget();
    }

    /// <summary>A player who has just posted must wait before the next text.</summary>
    public void DoDisableSend(float seconds)
    {
        cooldown = seconds;
        sendButtonCanvas.Interactable = false;
    }

    public void DeselectMessageInput()
    {
        input.KeepsSelection = false;
        input.Unfocus();
    }

    public void Receive(ApplicationPauseChangedMessage message) => DeselectMessageInput();

    public override async Task OnShowingPinnedViewAsync()
    {
        await base.OnShowingPinnedViewAsync();
        DeselectMessageInput();
        for (var i = 0; i < FramesUntilPinned; i++)
            await Wait.NextFrame();
    }

    /// <returns>False when the text could not be posted: it comes back, unless something else has been typed meanwhile.</returns>
    protected abstract Task<bool> PostAsync(string text);

    /// <summary>The pause grows with each text, and is short again after a while.</summary>
    protected void CoolDown()
    {
        DoDisableSend(spamPreventionBuffer + FirstCooldown);
        spamPreventionBuffer += CooldownGrowth;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        inputTextAreaInitialHeight = inputTextArea.PreferredHeight;
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        cooldown = Math.Max(cooldown - Host.Time.Delta, 0);
        sendButtonCanvas.Interactable = CanSend;
        spamPreventionBuffer = Math.Max(spamPreventionBuffer - Host.Time.Delta / SecondsToForget, 0);
        // The number of lines depends on the bar's width.
        inputTextArea.PreferredHeight = inputTextAreaInitialHeight * Math.Clamp(input.LineCount, 1, mostInputLines);

        if (wasFocused && IsPressedOutside(inputBarParent))
            DeselectMessageInput();
        if (!input.IsFocused)
        {
            (wasFocused, keyboardSizeElement.PreferredHeight) = (false, 0);
            return;
        }
        if (!wasFocused)
        {
            var view = RectTransform;
            keyboardOffsetStartY = view.InverseTransformPoint(keyboardSizeElement.Transform.Position).Y - view.Rect.YMin;
            // Other presses in the bar leave the keyboard open.
            input.KeepsSelection = wasFocused = true;
            OnWritingStarted();
        }
        keyboardSizeElement.PreferredHeight = Math.Max(Host.Part<TextEntry>().CoveredPart * RectTransform.Height - keyboardOffsetStartY, 0);
    }

    protected virtual void OnWritingStarted() { }

    protected override void OnBackgroundView()
    {
        base.OnBackgroundView();
        DeselectMessageInput();
    }

    protected override void OnDestroyed()
    {
        DeselectMessageInput();
        base.OnDestroyed();
    }

    /// <summary>Whether a press outside the area began in this frame.</summary>
    protected bool IsPressedOutside(RectTransform area)
    {
        var pointer = Host.Part<EventSystem>().PointerOf(0);
        return pointer.PressTime == Host.Time.UnscaledSeconds
            && ScreenMapping.TryToLocal(area, ScreenMapping.CameraOf(area), pointer.PressPosition, out var at)
            && !area.Rect.Contains(at);
    }

    private async Task SendAsync(string text)
    {
        var sending = PostAsync(text);
        input.Text = "";
        CoolDown();
        if (!await sending && !IsDestroyed && input.Text.Length == 0)
            (input.Text, input.CaretPosition) = (text, text.Length);
    }
}
