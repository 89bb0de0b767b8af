using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The app's state at a moment of a story, to restore it.</summary>
public sealed record LampTokTold(string Name, bool Hearts, LampTokCount Likes, LampTokCount Commenters, LampTokCount Bookmarks, LampTokCount Followers);

/// <param name="Added">What is added to each counter and every how many seconds; 0 seconds adds nothing.</param>
public readonly record struct LampTokCount(float Value, float Added, int Seconds);

/// <summary>
/// The app for short films in stories: a film with its author's name, four counters, and comments that rise and fade.
/// It is driven by a story's command or by a comic's timeline.
/// </summary>
public sealed class LampTokFragment : Component, IDialogueViewFragment
{
    private const int MostComments = 10;
    private const float FadeSeconds = 0.2f;
    private const float CommentFadesPerSecond = 4;

    /// <summary>Smoothing time with which comments move to their places, about 0.2 s.</summary>
    private const float CommentHalflife = 0.14f;

    [Authored] private CanvasGroup RootCanvasGroup = null!;
    [Authored] private RectTransform? BackgroundLayer;
    [Authored] private StoryChatSubLineView ChatSubline = null!;
    [Authored] private LocalizeTextEvent? NameLabel;
    [Authored] private LocalizeTextEvent? LikesCount;
    [Authored] private LocalizeTextEvent? CommentersCount;
    [Authored] private LocalizeTextEvent? BookmarksCount;
    [Authored] private LocalizeTextEvent? FollowersCount;
    [Authored] private CanvasGroup? m_DescriptionBox;
    [Authored] private CanvasGroup? m_DialogueBox;
    [Authored] private CanvasGroup m_CommentsBox = null!;
    [Authored] private LampTokCommentElement m_CommentTemplate = null!;
    [Authored] private ParticleSystem? m_HeartsParticleSystem;
    [Authored] private float OffsetDescriptionBox = 357;
    private readonly List<LampTokCommentElement> comments = [];
    private readonly Stack<LampTokCommentElement> pool = new();
    private readonly Counter likes = new(), commenters = new(), bookmarks = new(), followers = new();
    private IVisualCanvasBase? host;
    private DialogueScriptPlaybackLogView? logView;
    private float originalDescriptionBoxY;
    private bool commentsActive;
    private string nameKey = "";
    private Routine? commentsFade;
    private Routine? descriptionMove;

    private sealed class Counter
    {
        public float Value;
        public float Added;
        public int Seconds;
        public Routine? Adding;

        public LampTokCount Told => new(Value, Added, Seconds);
    }

    public CanvasGroup Root => RootCanvasGroup;
    public StoryChatSubLineView Chat => ChatSubline;

    /// <summary>The shown comments, the newest first.</summary>
    public IReadOnlyList<LampTokCommentElement> Comments => comments;

    /// <summary>True if a timeline moves the comments. Otherwise they move every frame.</summary>
    public bool ControlledByPlayableGraph { get; set; }

    /// <summary>The story's log. Comments don't move while it is open.</summary>
    public DialogueScriptPlaybackLogView? LogView => logView.Live();

    public float Likes { get => likes.Value; set => Set(likes, LikesCount, value); }
    public float Commenters { get => commenters.Value; set => Set(commenters, CommentersCount, value); }
    public float Bookmarks { get => bookmarks.Value; set => Set(bookmarks, BookmarksCount, value); }
    public float Followers { get => followers.Value; set => Set(followers, FollowersCount, value); }

    public LampTokTold Told => new(nameKey, m_HeartsParticleSystem is { EmissionEnabled: true }, likes.Told, commenters.Told, bookmarks.Told, followers.Told);

    private DialogueScriptPlaybackLineView? LineView =>
        host.Live() is { } view ? view.SceneObject.GetComponentInChildren<DialogueScriptPlaybackLineView>() : null;

    public void SetPlayback(LampTokPlayback playback) => logView = playback.Presenter.Live()?.GetPlaybackView<DialogueScriptPlaybackLogView>();

    /// <summary>Moves the app's layers into those of a screen, and its text box to the text boxes of the screen's story.</summary>
    public void AttachToLayout(IVisualCanvasBase? view)
    {
        host = view;
        if (view.Live() is not null)
        {
            UICanvasFragmentLocations.AttachToForeground(Transform, view!.SceneObject);
            view.SceneObject.GetComponent<UICanvasFragmentLocations>()?.AttachToBackgroundLayout(BackgroundLayer);
            if (LineView?.SublineContent is { } themes)
                ChatSubline.Transform.SetParent(themes, worldPositionStays: false);
        }
        ChatSubline.ResetView();
    }

    void IDialogueViewFragment.AttachPlayback(DialoguePlaybackBase playback) => SetPlayback((LampTokPlayback)playback);

    void IDialogueViewFragment.AttachToView(IVisualCanvasBase view) => AttachToLayout(view);

    void IDialogueViewFragment.OnInstantiated() { }

    public void SetNameKey(string? key)
    {
        if (string.IsNullOrEmpty(key) || key == nameKey)
            return;
        nameKey = key;
        NameLabel?.SetTableAndEntryFromPath(key);
    }

    /// <summary>Does nothing: the template has the post's text.</summary>
    public void SetMessageKey(string? key) => _ = key;

    /// <summary>Starts or stops new hearts. Those in the air fly on.</summary>
    public void EnableHeartsParticles(bool on)
    {
        if (m_HeartsParticleSystem is { } hearts)
            hearts.EmissionEnabled = on;
    }

    public void ShowCommentsBox(bool on)
    {
        if (on == commentsActive)
            return;
        commentsActive = on;
        this.StartRoutine(RoutineAnimations.SimpleCanvasGroupFade(m_CommentsBox, m_CommentsBox.Alpha, on ? 1 : 0, FadeSeconds), ref commentsFade);
    }

    public IEnumerator ShowRoutine()
    {
        PlayFilm(true);
        yield return RoutineAnimations.SimpleCanvasGroupFade(RootCanvasGroup, RootCanvasGroup.Alpha, 1, FadeSeconds);
        LineView?.SetCurrentSubLine(ChatSubline, forceReset: true);
    }

    public IEnumerator HideRoutine()
    {
        yield return RoutineAnimations.SimpleCanvasGroupFade(RootCanvasGroup, RootCanvasGroup.Alpha, 0, FadeSeconds);
        PlayFilm(false);
        LineView?.SetCurrentSubLine(null, forceReset: true);
    }

    /// <summary>Restores an earlier state without animation.</summary>
    public void Restore(LampTokTold told)
    {
        SetNameKey(told.Name);
        EnableHeartsParticles(told.Hearts);
        RootCanvasGroup.Alpha = 1;
        PlayFilm(true);
        Restore(likes, x => Likes = x, told.Likes);
        Restore(commenters, x => Commenters = x, told.Commenters);
        Restore(bookmarks, x => Bookmarks = x, told.Bookmarks);
        Restore(followers, x => Followers = x, told.Followers);
    }

    /// <summary>Lifts the description to make room for a dialogue below it.</summary>
    [Wired]
    public void ShowDialogueBox(bool on)
    {
        this.StopAndNullRoutine(ref descriptionMove);
        if (m_DescriptionBox?.SceneObject.Rect is not { } box)
            return;
        var (from, to) = (box.AnchoredPosition.Y, originalDescriptionBoxY + (on ? OffsetDescriptionBox : 0));
        if (from != to)
            this.StartRoutine(RoutineAnimations.LinearTween(y => box.AnchoredPosition = box.AnchoredPosition with { Y = y }, from, to, FadeSeconds,
                x => Maths.Easing.InOutSine(x)), ref descriptionMove);
    }

    public void StartLikesCounter(float value, int time) => Count(likes, x => Likes += x, value, time);

    public void StartCommentersCounter(float value, int time) => Count(commenters, x => Commenters += x, value, time);

    public void StartBookmarksCounter(float value, int time) => Count(bookmarks, x => Bookmarks += x, value, time);

    public void StartFollowersCounter(float value, int time)
    {
        StopAdding(followers);
        Count(followers, x => Followers += x, value, time);
    }

    /// <summary>Adds a comment at the bottom. If there are too many, the oldest goes.</summary>
    /// <param name="text">Text with the markup of story lines.</param>
    public void AddComment(string text)
    {
        if (!pool.TryPop(out var row))
        {
            row = comments.Count < MostComments
                ? ObjectCopier.Copy(m_CommentTemplate.SceneObject, m_CommentsBox.Transform).GetComponent<LampTokCommentElement>()! : comments[^1];
            comments.Remove(row);
        }
        comments.Insert(0, row);
        row.Begin(text, ParseUserIconBGColor(text, null), m_CommentTemplate.TimeToLive);
        row.SceneObject.SetActive(true);
    }

    /// <summary>A colour that is always the same for the same user.</summary>
    public static Color ParseUserIconBGColor(string? user, string? userIconBGColor)
    {
        if (!string.IsNullOrEmpty(userIconBGColor) && DialogueUtility.TryParseColor(userIconBGColor, out var color))
            return color;
        var chance = new Random(string.IsNullOrEmpty(user) ? 0 : Animator.HashOf(user));
        float Pick(float from) => from + (1 - from) * chance.NextSingle();
        return StoryColors.FromHsv(Pick(0), Pick(0.5f), Pick(0.5f));
    }

    public void UpdateByPlayableGraph() => UpdateComments();

    protected override void OnCreated()
    {
        if (m_DialogueBox is { } dialogue)
            dialogue.Alpha = 0;
        originalDescriptionBoxY = m_DescriptionBox?.SceneObject.Rect.AnchoredPosition.Y ?? 0;
        m_CommentTemplate.SceneObject.SetActive(false);
        m_CommentsBox.Alpha = 0;
        foreach (var label in (LocalizeTextEvent?[])[LikesCount, CommentersCount, BookmarksCount, FollowersCount])
            label?.SetArg("variable", 0L);
    }

    protected override void OnUpdate()
    {
        if (!ControlledByPlayableGraph && LogView is not { IsLogActive: true })
            UpdateComments();
    }

    /// <summary>Also destroys the parts that were moved into the screen.</summary>
    protected override void OnDestroyed()
    {
        LineView?.ClearSubLineIfActive(ChatSubline, forceReset: true);
        foreach (var moved in (Component?[])[BackgroundLayer, ChatSubline])
        {
            if (moved is { IsDestroyed: false } && !moved.Transform.IsChildOf(Transform))
                moved.SceneObject.Destroy();
        }
    }

    /// <summary>Decoding a film is expensive, so a hidden one is stopped.</summary>
    private void PlayFilm(bool on)
    {
        foreach (var film in GetComponentsInChildren<TimelineDirector>())
            film.Enabled = on;
    }

    private static void Set(Counter counter, LocalizeTextEvent? label, float value)
    {
        if (counter.Value == value)
            return;
        counter.Value = value;
        label?.SetArg("variable", (long)value);
    }

    /// <param name="time">Seconds between two additions; 0 adds once and leaves a running addition as it is.</param>
    private void Count(Counter counter, Action<float> add, float value, int time)
    {
        add(value);
        if (time > 0)
            AddEvery(counter, add, value, time);
    }

    private void AddEvery(Counter counter, Action<float> add, float value, int time)
    {
        (counter.Added, counter.Seconds) = (value, time);
        this.StartRoutine(Add(), ref counter.Adding);

        IEnumerator Add()
        {
            while (true)
            {
                yield return Pause.Seconds(time);
                add(value);
            }
        }
    }

    private void StopAdding(Counter counter)
    {
        this.StopAndNullRoutine(ref counter.Adding);
        (counter.Added, counter.Seconds) = (0, 0);
    }

    private void Restore(Counter counter, Action<float> set, LampTokCount told)
    {
        StopAdding(counter);
        set(told.Value);
        if (told.Seconds > 0)
            AddEvery(counter, x => set(counter.Value + x), told.Added, told.Seconds);
    }

    private void UpdateComments()
    {
        var (height, delta) = (0f, Host.Time.Delta);
        for (var i = 0; i < comments.Count; i++)
        {
            var row = comments[i];
            if (row == null || row.IsGone)
            {
                comments.RemoveAt(i--);
                if (row == null)
                    continue;
                row!.SceneObject.SetActive(false);
                pool.Push(row);
                continue;
            }
            row!.Step(height, delta, CommentFadesPerSecond * delta, CommentHalflife);
            height += row.Height;
        }
    }
}
