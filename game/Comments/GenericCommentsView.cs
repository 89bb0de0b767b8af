using System.Numerics;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The lower part of a thread's screen: the bar in which the player writes. It grows with the text, rides on a keyboard that covers the screen,
/// and makes who posts in a hurry wait longer each time.
/// </summary>
public abstract class GenericCommentsView<ViewModelT> : UICanvasComponentView<ViewModelT>, IRecipient<ApplicationPauseChangedMessage>
    where ViewModelT : CommentsViewModel
{
    private const float FirstCooldown = 0.5f;
    private const float CooldownGrowth = 0.1f;
    private const float SecondsToForget = 15;
    private const float PagingInterval = 0.5f;
    private const float PagingStart = 0.2f;
    private const int FramesUntilPinned = 5;

    [Authored] private TextField input = null!;
    [Authored] private RectTransform inputBarParent = null!;

    /// <summary>As high as one line; more lines make it higher.</summary>
    [Authored] private LayoutElement inputTextArea = null!;
    [Authored] private int mostInputLines = 6;

    /// <summary>Lies below everything, and is as high as what the keyboard covers.</summary>
    [Authored] private LayoutElement keyboardSizeElement = null!;
    [Authored] private CanvasGroup sendButtonCanvas = null!;
    [Authored] private CommentsContentProvider contentsProvider = null!;

    /// <summary>Shows how much of the text's room is used.</summary>
    [Authored] private Label? counter;

    private float inputTextAreaInitialHeight;
    private int inputLimit;
    private float spamPreventionBuffer;
    private float cooldown;
    private bool wasFocused;
    private float keyboardOffsetStartY;
    private float timeSinceLastRefresh;

    /// <summary>Until the next page is asked for: who has jumped to the end scrolls no more.</summary>
    private bool isNearEnd;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
    protected CommentsContentProvider ContentsProvider => contentsProvider;
    protected TextField Input => input;
    private bool CanSend => !string.IsNullOrWhiteSpace(input.Text) && cooldown <= 0;

    [Wired]
    public void DoSendMessage()
    {
        if (CanSend && ViewModel.CanSubmitComment)
            SendAsync(input.Text).Forget();
    }

    /// <summary>Who has just posted can't at once again.</summary>
    public void DoDisableSend(float seconds)
    {
        cooldown = seconds;
        sendButtonCanvas.Interactable = false;
    }

    /// <summary>Characters that say more than a letter take the room of two.</summary>
    [Wired]
    public void SetTextLimit()
    {
        var text = input.Text;
        var allowed = CommentLimit.LengthFor(text, inputLimit);
        if (text.Length > allowed)
        {
            var caret = input.CaretPosition;
            input.Text = text[..CommentLimit.CutBefore(text, allowed)];
            input.CaretPosition = Math.Min(caret, input.Text.Length);
        }
        if (counter is not null)
            counter.Text = $"{input.Text.Length + CommonUtils.CountCJKCharacters(input.Text)} / {inputLimit}";
    }

    /// <summary>The next page is on its way before the last one ends.</summary>
    [Wired]
    public virtual void OnScrollChange(Vector2 position)
    {
        isNearEnd = position.Y < PagingStart && contentsProvider.ContentLayoutTransform is { Parent: RectTransform view } posts && posts.Height > view.Height;
        if (!isNearEnd)
            timeSinceLastRefresh += Host.Time.Delta;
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

    protected void ResetPaging() => (timeSinceLastRefresh, isNearEnd) = (0, false);

    protected override void OnCreated()
    {
        base.OnCreated();
        inputTextAreaInitialHeight = inputTextArea.PreferredHeight;
        inputLimit = CommentLimit.Of(input);
        SetTextLimit();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        cooldown = Math.Max(cooldown - Host.Time.Delta, 0);
        sendButtonCanvas.Interactable = CanSend;
        spamPreventionBuffer = Math.Max(spamPreventionBuffer - Host.Time.Delta / SecondsToForget, 0);
        SetTextAreaHeight();
        LoadNearEnd();

        if (wasFocused && IsPressedOutside())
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
            // What else is pressed in the bar leaves the keyboard open.
            input.KeepsSelection = wasFocused = true;
        }
        keyboardSizeElement.PreferredHeight = Math.Max(Host.Part<TextEntry>().CoveredPart * RectTransform.Height - keyboardOffsetStartY, 0);
    }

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

    /// <summary>How many lines a text has, nobody knows before the bar has its width.</summary>
    private void SetTextAreaHeight() => inputTextArea.PreferredHeight = inputTextAreaInitialHeight * Math.Clamp(input.LineCount, 1, mostInputLines);

    /// <summary>What could not be posted comes back, unless something else has been typed meanwhile.</summary>
    private async Task SendAsync(string text)
    {
        var sending = ViewModel.SendMessage(text);
        input.Text = "";
        DoDisableSend(spamPreventionBuffer + FirstCooldown);
        spamPreventionBuffer += CooldownGrowth;
        if (!await sending && !IsDestroyed && input.Text.Length == 0)
            input.Text = text;
    }

    private void LoadNearEnd()
    {
        if (!isNearEnd)
            return;
        timeSinceLastRefresh += Host.Time.Delta;
        if (timeSinceLastRefresh < PagingInterval || ViewModel.IsLoadingPage)
            return;
        ResetPaging();
        ViewModel.LoadNextPage();
    }

    private bool IsPressedOutside()
    {
        var pointer = Host.Part<EventSystem>().PointerOf(0);
        return pointer.PressTime == Host.Time.UnscaledSeconds
            && ScreenMapping.TryToLocal(inputBarParent, ScreenMapping.CameraOf(inputBarParent), pointer.PressPosition, out var at)
            && !inputBarParent.Rect.Contains(at);
    }
}

/// <summary>How long a post may be.</summary>
public static class CommentLimit
{
    private const int Default = 500;

    public static int Of(TextField field) => field.CharacterLimit > 0 ? field.CharacterLimit : Default;

    /// <summary>Chinese and Japanese characters count twice.</summary>
    public static int LengthFor(string text, int limit) => Math.Max(limit / 2, limit - CommonUtils.CountCJKCharacters(text));

    /// <summary>No character is cut in two.</summary>
    public static int CutBefore(string text, int length) => length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length;
}
