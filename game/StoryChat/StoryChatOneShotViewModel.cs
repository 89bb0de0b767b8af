/*
 * Tells one chapter line by line on a progress of its own, which starts empty. TellAsync is the
 * loop: it shows an entry, then pauses or stops at waiting until PickChoice or OnWatched clears
 * that, and advances. The result is the one signal for the end; the chapter's end, a confirmed
 * skip and leaving the screen all try to set it, the first one wins, and the loop checks it after
 * its waits.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Replays one chapter. The player may choose other answers, which the opener receives at the end.</summary>
public sealed class StoryChatOneShotViewModel(
    StoryChatService storyChatService, StoryEventService stories, PlayerSave save, IPopupFactory popups,
    IAudioManager audioManager, IInputService input, StoryChatTexts texts)
    : StoryChatScreenViewModel(stories, save, popups, audioManager, input, texts), IStoryChatListener
{
    private const float SecondsAtEnd = 3;

    private readonly TaskCompletionSource<Dictionary<int, int>?> result = new();
    private StoryChatProgress progress = new();
    /// <summary>
    /// The entry at which the loop stands still; null while it runs.
    /// </summary>
    private StoryChatEntry? waiting;
    private bool skipCurrent;
    /// <summary>
    /// Set while the player is being asked. It prevents a second question, and TellAsync waits for
    /// it at the end.
    /// </summary>
    private Task<bool>? skipConfirm;

    public bool Paused { get; set; }

    /// <summary>Answers by line; null when the player skipped the rest or had no choice.</summary>
    public Task<Dictionary<int, int>?> WaitForChoices() => result.Task;

    public void Initialize(string chatName, int chapter)
    {
        var chat = storyChatService.GetChat(chatName);
        // ChoicesMade has to exist from the start, as PickChoice and TellAsync use it without a
        // check.
        progress = new() { Chapter = chapter, ChoicesMade = [] };
        // Holds back toasts of other messages while the replay is open.
        storyChatService.RegisterListener(this);
        Open(chat, new(), canProgress: false);
        TellAsync(chat, chapter).Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        storyChatService.UnregisterListener(this);
        // Changes nothing after a normal end; otherwise it stops the loop and gives the opener
        // null.
        result.TrySetResult(null);
    }

    public void SkipCurrent() => skipCurrent = true;

    public async Task SkipAllAsync()
    {
        if (result.Task.IsCompleted || skipConfirm is not null)
            return;
        try
        {
            skipConfirm = Popups.ShowConfirmationPopupOnTopForKeyAsync("UI/StoryChatSkip", "UI/StoryChatSkip");
            if (await skipConfirm)
                result.TrySetResult(null);
        }
        finally
        {
            // After a "no", the player can ask to skip again.
            skipConfirm = null;
        }
    }

    public override void PickChoice(int choice)
    {
        // Ignores a second tap, since the first one has cleared waiting.
        if (waiting is not { Type: StoryChatEntryType.Choice })
            return;
        var choices = progress.ChoicesMade!;
        if (!choices.TryGetValue(progress.Chapter, out var made))
            choices[progress.Chapter] = made = [];
        made[progress.ChapterProgress] = choice;
        TellChoice(choice);
        // Comes last, because it lets the loop advance, and the answer has to be stored under the
        // current line before that.
        waiting = null;
    }

    /// <summary>The replay goes on by itself behind a story, so only the one that it waits for opens.</summary>
    protected override bool CanOpen(StoryChatEntry entry) => waiting == entry;

    protected override void OnWatched(StoryChatEntry entry)
    {
        if (waiting == entry)
            waiting = null;
    }

    private async Task TellAsync(StoryChatData chat, int chapter)
    {
        Thread.BeginChapter(chapter);
        var isFirst = true;
        StoryChatEntry? last = null;
        // Also ends when Advance has left the chapter or no entry is left at this line.
        while (!result.Task.IsCompleted && progress.Chapter == chapter
            && chat.Chapters![chapter].Entries?.ElementAtOrDefault(progress.ChapterProgress) is { } entry)
        {
            if (!isFirst)
                await PauseAsync(StoryChatTiming.SecondsBefore(entry));
            if (result.Task.IsCompleted)
                return;
            (isFirst, last) = (false, entry);
            Show(entry);
            // Three cases: an entry that runs by itself gets a pause, one that ends when seen goes
            // on at once, and the others hold the loop until the player acts.
            if (StoryChatTiming.CanAutoProgressEntry(entry))
            {
                await PauseAsync(StoryChatTiming.SecondsAfter(entry));
            }
            else if (!StoryChatTiming.EndsWhenSeen(entry))
            {
                waiting = entry;
                await Wait.Until(() => waiting is null || result.Task.IsCompleted);
            }
            if (result.Task.IsCompleted)
                return;
            Thread.End(entry);
            progress.Advance(chat);
        }
        EndChapter();
        // A chapter that closes with a Close entry ends without the three seconds.
        if (last is not { Type: StoryChatEntryType.Close })
            await Wait.Seconds(SecondsAtEnd);
        // Waits for the answer when the player is being asked whether to skip the rest.
        if (skipConfirm is { } question)
            await question;
        // Null when no answer was given in this chapter. Has no effect if the player has just
        // agreed to skip.
        result.TrySetResult(progress.ChoicesMade!.GetValueOrDefault(chapter));
    }

    private async Task PauseAsync(float seconds)
    {
        // Forgets earlier presses, so one press cuts short one pause and not the next as well.
        skipCurrent = false;
        for (var passed = 0f; passed < seconds && !result.Task.IsCompleted;)
        {
            await Wait.NextFrame();
            // Paused frames don't count. A skip pressed meanwhile is kept and takes effect once
            // the replay goes on.
            if (Paused)
                continue;
            if (skipCurrent)
                return;
            passed += Host.Current.Time.Delta;
        }
    }
}
