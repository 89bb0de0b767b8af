/*
 * Runs the short film app from one dialogue command. Run reads the command, opens the fragment
 * through StoryApp, shows or hides it, switches comment mode and last starts the counters. Two
 * flags steer the story's lines: lampTokActive decides whether a line is led into the app at all,
 * GatherComments whether it becomes a comment there. OnInitialized has to run first, since it
 * creates the app and the log block that the rest uses. Snapshots keep the template and what the
 * fragment has told, so a replay can rebuild the app without running the commands again.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the app for short films over a story. While it is open, the story's lines appear in it, as text or as comments.</summary>
public sealed class LampTokPlayback : DialoguePlaybackBase, IOnBeforeModifyLocalizedDialogueLine, IOnStoryRemembered
{
    [Inject] private InjectableInstantiator instantiator = null!;
    private StoryApp<LampTokFragment> app = null!;
    private LogBlock logBlock = null!;
    private bool lampTokActive;

    /// <summary>Null while the app is closed.</summary>
    private readonly PlaybackValue<ShownApp?> shown = new("shown", null);

    /// <summary>
    /// Null until a fragment is open and again after it is destroyed, so the routines look at it
    /// anew after opening.
    /// </summary>
    public LampTokFragment? Fragment => app.Fragment;

    /// <summary>True while the story's lines become comments.</summary>
    public bool GatherComments { get; private set; }
    public float CommentsDelay { get; private set; } = 1;
    public float CommentsDelayMax { get; private set; } = 1;

    public IEnumerator InitializeFragment(string? templateKey) => app.OpenRoutine(templateKey);

    /// <summary>
    /// When opening yields no fragment, this ends before lampTokActive is set, and lines keep their
    /// usual view.
    /// </summary>
    public IEnumerator ShowLampTok(string? templateKey, string? name)
    {
        yield return InitializeFragment(templateKey);
        if (Fragment is not { } open)
            yield break;
        // Set before the transition is awaited, so a line or snapshot that comes during it already
        // counts the app as shown. HideLampTok clears the flag just as early.
        lampTokActive = true;
        open.SetNameKey(Resources.GetLocalizedEntryPath(name));
        yield return open.ShowRoutine();
    }

    public IEnumerator HideLampTok()
    {
        lampTokActive = false;
        if (Fragment is { } open)
            yield return open.HideRoutine();
    }

    public void DestroyAndReleaseFragment() => app.Destroy();

    /// <summary>Comments come and go by time, so going back to one isn't possible. The log is closed meanwhile.</summary>
    public void EnableComments(bool on, float delay, float delayMax)
    {
        (GatherComments, CommentsDelay, CommentsDelayMax) = (on, delay, delayMax);
        Fragment?.ShowCommentsBox(on);
        logBlock.Set(on);
    }

    /// <summary>
    /// Leads a line into the app only while it is active. The chat becomes the line view's sub line
    /// in both modes; in comment mode this object also becomes the line's view, which brings the
    /// line to RunLine.
    /// </summary>
    public void OnBeforeModifyLocalizedLine(DialogueLocalizedLine line)
    {
        if (!lampTokActive)
            return;
        if (GatherComments)
            line.CustomLineView = this;
        if (Fragment is { } open)
            Presenter.Live()?.GetPlaybackView<DialogueScriptPlaybackLineView>()?.SetCurrentSubLine(open.Chat, forceReset: false);
    }

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        if (!GatherComments || Fragment is not { } open)
        {
            // The callback still has to be called when there is nothing to show, or the story
            // would wait for this line.
            onDialogueLineFinished?.Invoke();
            return;
        }
        if (lampTokActive)
            open.Chat.ClearLine();
        StartRoutine(Comment(open, line.ParsedText, onDialogueLineFinished));
    }

    /// <summary>
    /// A remembered line is added at once, without the pause that Comment makes.
    /// </summary>
    public void OnLineRemembered(DialogueLocalizedLine line)
    {
        if (GatherComments)
            Fragment?.AddComment(line.ParsedText);
    }

    protected override void OnInitialized()
    {
        (app, logBlock) = (new(this, instantiator, LampTokCommandKey.FRAGMENT_KEY), new(this));
        Presenter!.AddCommandHandler(new CommandHandler(Presenter.CreateCommandKey<LampTokCommandKey>(), this));
        Presenter.CreateReplayRecorderHandler(nameof(LampTokPlayback), SceneObject, WriteSnapshot, ReadSnapshot);
    }

    protected override void OnDestroyed()
    {
        // Gives back the hold on the log, which would otherwise outlast this object. The null
        // checks cover an end before OnInitialized.
        logBlock?.Set(false);
        app?.Destroy();
        base.OnDestroyed();
    }

    private void WriteSnapshot(SnapshotWriterScope writer)
    {
        // Null stands for a closed app, and ReadSnapshot destroys the fragment when it finds that.
        shown.Value = lampTokActive && Fragment is { } open ? new(app.Template!, open.Told) : null;
        shown.Write(writer);
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        shown.Read(reader);
        // Routines stop first, so that a transition or a waiting comment can't change the state
        // restored below. Comment mode is then switched off, which also frees the log, while the
        // delays stay as they were.
        StopAllRoutines();
        EnableComments(false, CommentsDelay, CommentsDelayMax);
        lampTokActive = shown.ReplayValue is not null;
        if (shown.ReplayValue is var (template, told))
            app.Restore(template)?.Restore(told);
        else
            app.Destroy();
    }

    private IEnumerator Comment(LampTokFragment open, string text, Action? finished)
    {
        open.AddComment(text);
        // The pause follows the comment. With delays 1 and 3 and a random 0.25 it lasts 1.5
        // seconds; with 2 and 1 the maximum isn't above the minimum, so it lasts exactly 2.
        yield return Pause.Seconds(CommentsDelayMax > CommentsDelay ? float.Lerp(CommentsDelay, CommentsDelayMax, Host.Random.NextSingle()) : CommentsDelay);
        finished?.Invoke();
    }

    private IEnumerator Run(DialogueCommand command)
    {
        var closing = command.ContainsKV(LampTokCommandKey.CLOSE);
        var comments = command.ContainsKV(LampTokCommandKey.COMMENTS);
        // A plain CLOSE with no active app ends here, before a fragment would be opened only to be
        // hidden.
        if (closing && !comments && !lampTokActive)
            yield break;

        var template = LampTokCommandKey.GetFragmentTemplateKey(command);
        yield return InitializeFragment(template);
        if (Fragment is not { } open)
            yield break;
        // Without a readable true or false the particles stay as they are.
        if (bool.TryParse(command.ValueForKey(LampTokCommandKey.HEARTS), out var hearts))
            open.EnableHeartsParticles(hearts);

        // CLOSE alone hides the app. COMMENTS alone shows it only if it isn't active yet. Both
        // together do neither and just end comment mode below.
        if (closing && !comments)
            yield return HideLampTok();
        else if (!comments || !closing && !lampTokActive)
            yield return ShowLampTok(template, command.ValueForKey(LampTokCommandKey.NAME));
        if (comments)
            EnableComments(!closing, command.ParseFloatForKey(LampTokCommandKey.DELAY, 1), command.ParseFloatForKey(LampTokCommandKey.DELAYMAX, 1));
        Count(open, command);
    }

    /// <summary>A TIME applies to the counter before it.</summary>
    private static void Count(LampTokFragment app, DialogueCommand command)
    {
        // Collected first and started afterwards, because a TIME comes after its counter. LIKES
        // 500, TIME 3, FOLLOWERS 20 gives likes (500, 3) and followers (20, 0). A TIME before any
        // counter is ignored.
        var counts = new List<(Action<float, int> Start, int Amount, int Time)>();
        foreach (var argument in command.Args)
        {
            Action<float, int>? start = argument.Key?.ToUpperInvariant() switch
            {
                LampTokCommandKey.LIKES => app.StartLikesCounter,
                LampTokCommandKey.COMMENTERS => app.StartCommentersCounter,
                LampTokCommandKey.FOLLOWERS => app.StartFollowersCounter,
                LampTokCommandKey.BOOKMARKS => app.StartBookmarksCounter,
                _ => null,
            };
            // A missing or unreadable whole number counts as 0.
            _ = int.TryParse(argument.Value, out var number);
            if (start is not null)
                counts.Add((start, number, 0));
            else if (counts.Count > 0 && string.Equals(argument.Key, LampTokCommandKey.TIME, StringComparison.OrdinalIgnoreCase))
                counts[^1] = counts[^1] with { Time = number };
        }
        foreach (var (start, amount, time) in counts)
            start(amount, time);
    }

    private sealed record ShownApp(string Template, LampTokTold Told);

    private sealed class CommandHandler(LampTokCommandKey key, LampTokPlayback playback) : PlaybackCommandHandlerBase(key)
    {
        public override bool RunCommand(DialogueCommand command, out Routine? routine)
        {
            // Started on the playback, so that StopAllRoutines in ReadSnapshot ends a running
            // command too.
            routine = playback.StartRoutine(playback.Run(command));
            return true;
        }
    }
}
