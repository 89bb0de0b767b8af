/*
 * Reveals a label's text with two asynchronous loops: one runs the styles over the characters of
 * the shown page, the other waits and turns the pages. With automatic play on, a text change
 * starts both, while a page turn made here restarts only the character loop. Each loop remembers
 * the token source it began with and marks itself as done only while that source is still the
 * current one. OnDone follows when both are done.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Types the text on its object whenever it changes, character by character. A text with several pages appears page by page.
/// If the effect is started again, only the latest run reports its end.
/// </summary>
[Requires(typeof(Label))]
public class RichTextTypewriterEffect : Component
{
    /// <summary>
    /// Lower limit for the time per character, which PlayEffectAsync uses as a divisor.
    /// </summary>
    private const float ShortestTime = 0.0001f;

    [Authored] private float characterFadeIn = 0.025f;
    [Authored] private float pauseBetweenPageLoad = 1;
    [Authored] private bool automaticOnAnyTextChange = true;

    /// <summary>Called with the index of the character that the effect has reached.</summary>
    public Action<int>? CharacterPositionChanged;

    /// <summary>
    /// Read anew in each frame of a run, so a style added halfway gets updates without a call to
    /// OnStartStyle.
    /// </summary>
    private readonly List<ITypewriterStyle> m_Styles = [];
    private ITypewriterStyle[] defaultStyles = [];
    private Label m_Text = null!;
    private CancellationTokenSource? cts;
    private CancellationTokenSource? page_cts;
    private AnimationState pageState;
    private AnimationState characterState;
    private long ownChange = -1;
    /// <summary>
    /// Time per character of the latest run. A page turn reuses it, because characterFadeIn would
    /// drop a custom speed.
    /// </summary>
    private float pace;

    public enum AnimationState
    {
        None = 0,
        Running = 1,
        Done = 2,
    }

    /// <summary>Called once the whole text is shown. The argument is true when the effect was stopped early.</summary>
    public Action<bool>? OnDone { get; set; }

    public float CharacterFadeIn { get => characterFadeIn; set => characterFadeIn = value; }

    /// <summary>
    /// Finished characters with paging still under way count as Running, as in the pause before the
    /// next page.
    /// </summary>
    public AnimationState DoneState =>
        characterState == AnimationState.Running ? AnimationState.Running
        : characterState == AnimationState.Done && pageState == AnimationState.Done ? AnimationState.Done
        : pageState == AnimationState.Running ? AnimationState.Running
        : AnimationState.None;

    public ITypewriterStyle DefaultStyle => defaultStyles[0];

    public IReadOnlyList<ITypewriterStyle> AllStyles => m_Styles.Count > 0 ? m_Styles : defaultStyles;

    public VertexDataUpdateFlags AllStylesFlags => AllStyles.Aggregate(VertexDataUpdateFlags.None, static (all, x) => all | x.VertexDataUpdateFlags);

    /// <summary>True when this component itself changed the text in this frame. Such a change only restarts the effect at the same pace.</summary>
    private bool notRealTextChangeEvent => Host.Time.Frame == ownChange;

    /// <summary>Adds a style. Styles that are added replace the default fade.</summary>
    public void AddStyle(ITypewriterStyle style) => m_Styles.Add(style);

    public void ClearStyles() => m_Styles.Clear();

    [Wired]
    public void PlayEffect() => PlayEffectWithCustomCharacterFadeIn(characterFadeIn);

    /// <summary>Plays the effect so that the whole text takes the given time.</summary>
    [Wired]
    public void PlayEffectDuration(float duration)
    {
        // A duration of 2 seconds for 40 characters gives 0.05 seconds each. An empty text has
        // nothing to divide by and plays at the usual pace.
        var count = m_Text.Layout.CharacterCount;
        if (duration > 0 && count > 0)
            PlayEffectWithCustomCharacterFadeIn(duration / count);
        else
            PlayEffect();
    }

    [Wired]
    public void PlayEffectWithCustomCharacterFadeIn(float characterTime)
    {
        // Must be read before BlockTextChangeEventForOneFrame, which makes the property true for
        // the rest of the frame.
        var isOwnChange = notRealTextChangeEvent;
        pace = characterTime = Math.Max(characterTime, ShortestTime);
        if (!isOwnChange)
        {
            // An empty text finishes the character loop within the call below. If pageState were
            // still Done from an earlier run, OnDone would come before the paging had started.
            pageState = AnimationState.Running;
            BlockTextChangeEventForOneFrame();
            m_Text.Settle();
        }

        cts?.Cancel();
        // The new source has to be in the field before the call, because PlayEffectAsync takes it
        // from there as its own.
        cts = new();
        PlayEffectAsync(characterTime, cts.Token).Forget();
        // A page turn comes from the paging loop, which is still under way; starting that again
        // would lead back to page 1.
        if (!isOwnChange)
            StartPagingTextProcess(characterTime);
    }

    /// <summary>Shows the rest of the text in the next frame.</summary>
    [Wired]
    public void StopEffect()
    {
        // The sources stay in their fields, so both loops still count as the latest and report
        // their end, with true as the argument.
        cts?.Cancel();
        page_cts?.Cancel();
    }

    protected override void OnCreated()
    {
        m_Text = GetComponent<Label>()!;
        defaultStyles = [new SimpleAlphaFadeStyle(m_Text)];
        Host.Part<Labels>().TextChanged += OnTextChanged;
    }

    protected override void OnDestroyed()
    {
        Host.Part<Labels>().TextChanged -= OnTextChanged;
        // Read before StopEffect, since cancelling can already change the states. Once both fields
        // are null, a loop that ends later no longer recognises its source and stays silent.
        var isRunning = DoneState == AnimationState.Running;
        StopEffect();
        (cts, page_cts) = (null, null);
        // Code that waits for the end of the text would otherwise wait for ever.
        if (isRunning)
            OnDone.Tell(true, "the end of a typed text");
    }

    protected void BlockTextChangeEventForOneFrame() => ownChange = Host.Time.Frame;

    protected virtual async Task PagingEffectAsync(float characterTime, CancellationToken token)
    {
        var own = page_cts;
        try
        {
            if (m_Text.Page != 1)
                ShowPage(1);
            if (m_Text.Overflow != TextOverflow.Page)
                return;
            // Pages are indexed from 0 but Page counts from 1, so i + 2 is the page after i. A
            // page of 40 characters at 0.025 seconds with a pause of 1 second stays for 2 seconds.
            // The last page needs no wait here, as the character loop reports its end.
            for (var i = 0; m_Text != null && i < m_Text.Layout.Pages.Count - 1; i++)
            {
                var page = m_Text.Layout.Pages[i];
                await Wait.UnscaledSeconds(characterTime * (page.End - page.First) + pauseBetweenPageLoad, token);
                if (m_Text != null)
                    ShowPage(i + 2);
            }
        }
        catch (OperationCanceledException)
        {
        }
        finally
        {
            // A replaced loop must not mark the paging of its successor as done.
            if (ReferenceEquals(own, page_cts))
            {
                pageState = AnimationState.Done;
                NotifyDone();
            }
        }
    }

    protected void NotifyDone()
    {
        // Both loops call this when they end, and only the later one gets past the check.
        if (pageState == AnimationState.Done && characterState == AnimationState.Done)
            OnDone?.Invoke(page_cts is { IsCancellationRequested: true } || cts is { IsCancellationRequested: true });
    }

    private void OnTextChanged(Label changed)
    {
        // The event also reports other labels, so they are filtered out here.
        if (ReferenceEquals(changed, m_Text) && automaticOnAnyTextChange)
            PlayEffectWithCustomCharacterFadeIn(notRealTextChangeEvent ? pace : characterFadeIn);
    }

    private void StartPagingTextProcess(float characterTime)
    {
        page_cts?.Cancel();
        page_cts = new();
        PagingEffectAsync(characterTime, page_cts.Token).Forget();
    }

    private void ShowPage(int page)
    {
        BlockTextChangeEventForOneFrame();
        m_Text.Page = page;
    }

    private async Task PlayEffectAsync(float characterTime, CancellationToken token)
    {
        var own = cts;
        var layout = m_Text.Layout;
        var (first, length) = ShownRange(layout);
        var total = characterTime * layout.CharacterCount;
        // Starting at 0 means that index 0 itself isn't reported, because Report passes on only
        // changes.
        var reached = 0;
        characterState = AnimationState.Running;
        try
        {
            m_Text.Restore();
            var inputs = new TypeWriterStyleInputs(first, length, 0, characterTime);
            foreach (var style in AllStyles)
                style.OnStartStyle(inputs);

            // Cancelling is noticed after the next frame, when the loop ends normally and the
            // finally block decides whether to complete.
            for (var elapsed = 0f; m_Text != null && elapsed < total && !token.IsCancellationRequested; elapsed += Host.Time.Delta)
            {
                inputs = inputs with { Elapsed = elapsed };
                foreach (var style in AllStyles)
                    style.OnUpdateStyle(inputs);
                // With 0.025 seconds per character, 0.06 seconds lead to character 2. A long frame
                // skips indices, and listeners hear only of the one reached.
                Report(first + Math.Min((int)(elapsed / characterTime), length), ref reached);
                await Wait.NextFrame();
            }
        }
        finally
        {
            // A run that was replaced leaves the styles and the state to the newer one. Elapsed
            // equals Duration in the inputs, which marks the effect as finished.
            if (ReferenceEquals(own, cts))
                Complete(new(first, length, characterTime, characterTime), reached);
        }
    }

    private void Complete(TypeWriterStyleInputs inputs, int reached)
    {
        if (m_Text != null)
        {
            foreach (var style in AllStyles)
                style.OnCompleteStyle(inputs);
            // Without characters the last index would be -1.
            if (inputs.CharLength > 0)
                Report(inputs.CharStartIndex + inputs.CharLength - 1, ref reached);
        }
        // Set even when the label is gone, so that the end is still reported.
        characterState = AnimationState.Done;
        NotifyDone();
    }

    private void Report(int character, ref int reached)
    {
        if (character == reached)
            return;
        reached = character;
        CharacterPositionChanged?.Invoke(character);
    }

    private (int First, int Length) ShownRange(TextLayout layout)
    {
        if (m_Text.Overflow != TextOverflow.Page || layout.Pages.Count < 2)
            return (0, layout.CharacterCount);
        // Page counts from 1 and End is exclusive: a page from 40 to 75 gives (40, 35). The check
        // above ensures at least two pages, so the clamp has a valid range.
        var page = layout.Pages[Math.Clamp(m_Text.Page, 1, layout.Pages.Count) - 1];
        return (page.First, page.End - page.First);
    }
}
