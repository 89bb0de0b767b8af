/*
 * Shows a forum as two pages that fade into each other, for a story or for a screen of its own.
 * Load reads the content and builds the rows of the front page; posts can be opened only after it,
 * by their index in data.Posts. TurnAsync fades the old page out, has TurnTo swap the rows, starts
 * Follow for late comments and fades the new page in, while Load and Restore call TurnTo without
 * fading. The field story is null outside a story, and this decides who gets the touches and
 * whether long lists scroll by themselves.
 */
using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The school's forum: a front page with posts, and a page for the comments of one.</summary>
public sealed class LampHiveFragment : ObservableComponent, IDialogueViewFragment
{
    private const float FadeSeconds = 0.2f;
    /// <summary>
    /// Time from a comment's appearance as being typed to its message.
    /// </summary>
    private const float TypingSeconds = 1.6f;
    private const float SecondsForFirstAnswers = 1.5f;
    private const float ScrolledPerSecond = 100;

    [Authored] private CanvasGroup m_BackgroundLayout = null!;
    [Authored] private CanvasGroup m_FrontPage = null!;
    [Authored] private CanvasGroup m_CommentsViewportCanvasGroup = null!;
    [Authored] private LampHiveElement m_OriginalPostElement = null!;
    [Authored] private ScrollViewBase m_CommentsList = null!;
    [Inject] private IEngineLocalization localization = null!;
    [Inject] private ITimeService timeService = null!;

    /// <summary>Lets one change of pages finish before the next begins.</summary>
    private readonly FrameTaskSemaphoreSlim turning = new();
    private LampHiveData data = new();
    /// <summary>
    /// Taken once in Load, so that rows built later, as comments arrive, get their dates from the
    /// same moment.
    /// </summary>
    private DateTime now;
    private StoryEventResources? story;
    /// <summary>
    /// Runs Follow for the open post.
    /// </summary>
    private Routine? replies;
    /// <summary>
    /// Runs ReadDown, which starts only in a story.
    /// </summary>
    private Routine? reading;
    private List<LampHiveRow> posts = [];
    private List<LampHiveRow> comments = [];
    private string title = " ";

    public List<LampHiveRow> Posts { get => posts; private set => SetProperty(ref posts, value); }
    public List<LampHiveRow> Comments { get => comments; private set => SetProperty(ref comments, value); }
    public string Title { get => title; private set => SetProperty(ref title, value); }

    /// <summary>The post whose comments are shown.</summary>
    public LampHiveRow? OpenPost { get => m_OriginalPostElement.Item; private set => m_OriginalPostElement.Item = value; }

    /// <summary>Index of the post whose comments are shown; -1 on the front page.</summary>
    public int PostIndexShown { get; private set; } = -1;
    public string? Address { get; private set; }

    /// <summary>Opens a post after a press on its row.</summary>
    public IRelayCommand<int> OpenRowCommand => field ??= new RelayCommand<int>(row => TurnAsync(row).Forget());
    /// <summary>
    /// Also true during both fades, as it asks for more than zero alpha.
    /// </summary>
    public bool IsShown => m_BackgroundLayout.Alpha > 0;

    /// <summary>Stories open posts themselves, and a tap goes on with the story.</summary>
    public void AttachPlayback(DialoguePlaybackBase playback) => story = playback.Presenter?.Resources;

    public void AttachToView(IVisualCanvasBase view) =>
        UICanvasFragmentLocations.AttachToForeground(Transform, view.SceneObject);

    public void OnInstantiated() => Restore(isShown: false, post: -1);

    /// <summary>Loads a forum's content. If it can't be read, the present one stays.</summary>
    public async Task Load(string address, IAssetScope scope)
    {
        var text = await scope.LoadAddressAssetByLocaleAsync<TextAsset>(address, localization.GetSelectedLocaleCode())
            ?? throw new InvalidDataException($"There is no forum '{address}'.");
        data = CommonUtils.Deserialize<LampHiveData>(text.Text) ?? throw new InvalidDataException($"The forum '{address}' is empty.");
        (Address, now) = (address, timeService.Now);
        // Text and TimeOf read data and now, so both are set before any row or title is made. A
        // title without text becomes a single space.
        Title = Text(data.Title) is { Length: > 0 } name ? name : " ";
        Posts = [.. (data.Posts ?? []).Select((x, i) => RowOf(x, i + 1, withMessage: false))];
        // An index from the forum shown before would mean another post here, so the page goes back
        // to the front and the old routines stop.
        TurnTo(-1);
        (m_FrontPage.Alpha, m_CommentsViewportCanvasGroup.Alpha) = (1, 0);
    }

    public async Task Show(float seconds = FadeSeconds)
    {
        m_BackgroundLayout.BlocksRaycasts = story is null;
        // Starts from the present alpha, so a forum that is half faded doesn't jump.
        await Animations.FadeVisualElementAsync(m_BackgroundLayout, m_BackgroundLayout.Alpha, 1, seconds);
    }

    public async Task Hide(float seconds = FadeSeconds)
    {
        await Animations.FadeVisualElementAsync(m_BackgroundLayout, m_BackgroundLayout.Alpha, 0, seconds);
        // The object may have been destroyed during the fade.
        if (!IsDestroyed)
            m_BackgroundLayout.BlocksRaycasts = false;
    }

    /// <summary>Opens a post's comments. Does nothing for an unknown post.</summary>
    public async Task ShowPostCommentsAsync(string postId)
    {
        // Case is ignored and the first match wins. A forum without posts gives -1, just as an
        // unknown id does.
        var index = data.Posts?.FindIndex(x => string.Equals(x.Id, postId, StringComparison.OrdinalIgnoreCase)) ?? -1;
        if (index < 0)
            Log.Warning($"The forum has no post '{postId}'.");
        else
            await TurnAsync(index);
    }

    public Task HidePostCommentsAsync() => TurnAsync(-1);

    [Wired]
    public void GoBack()
    {
        // On the front page a press would only fade the same page out and in again.
        if (PostIndexShown >= 0)
            TurnAsync(-1).Forget();
    }

    /// <summary>Restores an earlier state without animation.</summary>
    public void Restore(bool isShown, int post)
    {
        (m_BackgroundLayout.Alpha, m_BackgroundLayout.BlocksRaycasts) = (isShown ? 1 : 0, isShown && story is null);
        // Follow isn't started here, so a restored post has its late comments at once instead of
        // waiting for them again.
        TurnTo(post);
        (m_FrontPage.Alpha, m_CommentsViewportCanvasGroup.Alpha) = (post < 0 ? 1 : 0, post < 0 ? 0 : 1);
    }

    private async Task TurnAsync(int post)
    {
        // Held until the method ends, both fades included. A second press waits here and then
        // reads the PostIndexShown that the first one left.
        using var held = await turning.EnterAsync();
        // Going from one post to another gives the same page twice: it fades out, gets new rows
        // and fades in.
        var (from, to) = (PageOf(PostIndexShown), PageOf(post));
        await Animations.FadeVisualElementAsync(from, from.Alpha, 0, FadeSeconds);
        if (IsDestroyed)
            return;
        // The old page is invisible now, so the change of rows isn't seen. This must come before
        // Follow starts, because TurnTo stops the routine in replies.
        TurnTo(post);
        // TurnTo has filled in the full list; Follow replaces it with the comments of second 0.
        // The index must exist in data.Posts, or the indexer throws.
        if (post >= 0)
            replies = StartRoutine(Follow(data.Posts![post]));
        await Animations.FadeVisualElementAsync(to, 0, 1, FadeSeconds);
    }

    private CanvasGroup PageOf(int post) => post < 0 ? m_FrontPage : m_CommentsViewportCanvasGroup;

    /// <summary>
    /// Sets rows, touches and routines for a page, but no alpha: callers do that, with or without a
    /// fade.
    /// </summary>
    private void TurnTo(int index)
    {
        // Left running, these would put the earlier post's comments into the new page or scroll
        // it.
        StopRoutine(replies);
        StopRoutine(reading);
        PostIndexShown = index;
        (m_FrontPage.BlocksRaycasts, m_CommentsViewportCanvasGroup.BlocksRaycasts) = (index < 0, index >= 0);
        // No list reaches int.MaxValue, so the front page takes the same way as an index that the
        // forum lacks: no open post and no comments.
        if (data.Posts?.ElementAtOrDefault(index < 0 ? int.MaxValue : index) is not { } post)
        {
            (OpenPost, Comments) = (null, []);
            return;
        }
        OpenPost = RowOf(post, 1, withMessage: true);
        // At infinite time each comment has arrived and finished typing, except late ones without
        // a message, which stay typing.
        Comments = CommentsOf(post, float.PositiveInfinity);
        if (story is not null)
            reading = StartRoutine(ReadDown());
    }

    /// <summary>In a story touches go on with the story, so a long list moves by itself, from the first answer to the newest.</summary>
    private IEnumerator ReadDown()
    {
        m_CommentsList.ScrollToStart();
        yield return Pause.Seconds(SecondsForFirstAnswers);
        while (true)
        {
            // The loop has no end of its own; TurnTo stops it. It goes on at the bottom too,
            // because an arriving comment can make the list longer.
            yield return null;
            m_CommentsList.GetContentAndView(out var content, out var view);
            // The position runs from 1 at the top to 0 at the bottom, so units are divided by the
            // hidden height. Content of 1500 in a view of 1000 moves 100 / 500 = 0.2 per second
            // and takes 5 s. The check also keeps the divisor above zero.
            if (content.Height > view.Height)
                m_CommentsList.verticalNormalizedPosition =
                    Math.Max(0, m_CommentsList.verticalNormalizedPosition - ScrolledPerSecond * Host.Time.Delta / (content.Height - view.Height));
        }
    }

    /// <summary>Adds comments that arrive while the post is open.</summary>
    private IEnumerator Follow(LampHivePostData post)
    {
        var passed = 0f;
        Comments = CommentsOf(post, passed);
        // Each late comment gives two moments: it appears, and its message does. Comments with
        // After 2 and 3 give 2, 3, 3.6 and 4.6, sorted because their typing may overlap.
        foreach (var moment in (post.Comments ?? []).Where(static x => x.After > 0)
            .SelectMany(static x => new[] { x.After, x.After + TypingSeconds }).Order().ToArray())
        {
            // Moments count from the opening, pauses from the moment before: 2, 1, 0.6 and 1 s in
            // that example.
            yield return Pause.Seconds(moment - passed);
            Comments = CommentsOf(post, passed = moment);
        }
    }

    /// <param name="seconds">Seconds since the post was opened.</param>
    private List<LampHiveRow> CommentsOf(LampHivePostData post, float seconds) =>
    [
        .. (post.Comments ?? []).Where(x => x.After <= seconds).Select((x, i) =>
        {
            // With After 2, typing lasts from 2 until just before 3.6. Follow passes the same sum
            // as seconds, so the strict comparison ends typing right at that moment. A comment
            // with After 0 is never typing, even without a message.
            var isTyping = x.After > 0 && (seconds < x.After + TypingSeconds || string.IsNullOrEmpty(x.Message));
            // The post is number 1, so comments start at 2. Only those that have arrived are
            // counted, so a late one in the middle of the list moves up the numbers behind it.
            return new LampHiveRow(i + 2, post.IncludeThreadTitleInComments ? Text(post.Thread) : "", Text(x.User), TimeOf(x.Time), "",
                isTyping ? "" : Text(x.Message), x.Depth, x, IsTyping: isTyping);
        }),
    ];

    /// <summary>
    /// The open post is numbered 1 too, so the number alone doesn't tell the front page's first
    /// row; withMessage does.
    /// </summary>
    private LampHiveRow RowOf(LampHivePostData post, int row, bool withMessage) =>
        new(row, Text(post.Thread), Text(post.User), TimeOf(post.Time), Text(post.Title), withMessage ? Text(post.Message) : "",
            0, post, CanJoin: !withMessage && row == 1);

    /// <summary>The text for a key; empty if no table has it.</summary>
    private string Text(string? key)
    {
        if (string.IsNullOrEmpty(key))
            return "";
        // The forum's own table goes first, and a key it lacks is looked up in the story's.
        // Outside a story there is no second table.
        if (data.Localization is { } table && localization.StringDatabase.Find(table, key) is { } own)
            return own;
        return story is not null && story.TryGetLocalizedEntry(key, out var entry) ? story.GetLocalizedString(entry) ?? "" : "";
    }

    private string TimeOf(string? time)
    {
        var locale = string.IsNullOrEmpty(data.DateFormatLocale) ? localization.GetSelectedLocale() : localization.GetLocale(data.DateFormatLocale);
        if (LampHiveTime.DateOf(time, data, now, locale?.Culture ?? System.Globalization.CultureInfo.InvariantCulture) is { } date)
            return date;
        // "1h 30m" is 5400 s, so the largest unit that fits is the hour and the count is 1. Ages
        // below 60 s have no key and show nothing.
        var (count, key) = LampHiveTime.TimeSpanToShortDate(LampHiveTime.ParseShortTimeStringToSeconds(time));
        return key is null ? "" : localization.StringDatabase.Get("UI", key, new Dictionary<string, object?> { ["variable"] = count });
    }
}

/// <summary>A screen that shows a forum outside of stories.</summary>
/// <remarks>User object: the address of the forum's content.</remarks>
public sealed class LampHiveView : UICanvasComponentView<EmptyViewModel>
{
    [Authored] private LampHiveFragment m_Fragment = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        // Hides the fragment before loading starts, so that Show has something to fade in from.
        m_Fragment.OnInstantiated();
        OpenAsync(userObjects?.ElementAtOrDefault(0) as string ?? throw new InvalidOperationException("Nobody has told which forum to open.")).Forget();
    }

    private async Task OpenAsync(string address)
    {
        // Show has to wait for the rows. If Load throws, the forum stays invisible.
        await m_Fragment.Load(address, ViewModel);
        await m_Fragment.Show();
    }
}

[Gallery("Forum", "Screens")]
public sealed class ForumPage() : ScreenPage("Forum", static _ => ["TheLanding"]);
