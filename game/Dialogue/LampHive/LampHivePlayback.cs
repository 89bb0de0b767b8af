/*
 * Runs the LAMPHIVE command of a story on a LampHiveFragment, which it gets from a StoryApp. Each
 * command starts a routine that hides the forum, or opens it, loads its content and turns to a
 * post. Snapshots record template, address, visibility and page; reading one stops the running
 * routines and rebuilds that state without fades. The flag isHideAwaited carries a HIDE that came
 * too early over to the next opening.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the school's forum in a story, opens its posts and hides it.</summary>
public sealed class LampHivePlayback : DialoguePlaybackBase
{
    [Inject] private InjectableInstantiator instantiator = null!;
    private StoryApp<LampHiveFragment> app = null!;

    /// <summary>Null until a forum has been opened.</summary>
    private readonly PlaybackValue<ShownForum?> shown = new("forum", null);

    /// <summary>True after a command has hidden a forum that didn't exist yet: the next one is loaded but stays hidden.</summary>
    private readonly BoolPlaybackValue isHideAwaited = new("hidden forum", false);

    public LampHiveFragment? Fragment => app.Fragment;

    internal static string? AddressIn(DialogueCommand command) =>
        command.ContainsKV(LampHiveCommandKey.Hide) ? null : command.FindFirstValue(static x => !x.HasKey);

    protected override void OnInitialized()
    {
        app = new(this, instantiator, LampHiveCommandKey.FragmentKey);
        Presenter!.AddCommandHandler(new PlaybackCommandHandlerAction(Presenter.CreateCommandKey<LampHiveCommandKey>(), RunCommand));
        Presenter.CreateReplayRecorderHandler(nameof(LampHivePlayback), SceneObject, WriteSnapshot, ReadSnapshot);
    }

    protected override void OnDestroyed()
    {
        // The app exists only after OnInitialized, and destruction may come before that.
        app?.Destroy();
        base.OnDestroyed();
    }

    private void RunCommand(IRunDialogueCommandContext context) =>
        (context.Routine, context.Success) =
            (StartRoutine(context.Command.ContainsKV(LampHiveCommandKey.Hide) ? HideRoutine() : OpenRoutine(context.Command)), true);

    private IEnumerator HideRoutine()
    {
        // Also clears the flag when there is a forum to hide.
        isHideAwaited.Value = Fragment is null;
        if (Fragment is { } forum)
            yield return forum.Hide();
    }

    private IEnumerator OpenRoutine(DialogueCommand command)
    {
        yield return app.OpenRoutine(LampHiveCommandKey.GetFragmentTemplateKey(command));
        if (Fragment is not { } forum)
            yield break;
        // A line such as `LAMPHIVE GO=Shoes` has no address and keeps the content already loaded.
        if (AddressIn(command) is { } address)
            yield return forum.Load(address, Resources.Scope);
        if (!isHideAwaited.Value)
            yield return forum.Show();
        // The early HIDE counts for one opening only, so it is cleared once the check above has
        // used it.
        isHideAwaited.Value = false;
        if (command.ValueForKey(LampHiveCommandKey.Go) is not { } post)
            yield break;
        // On the front page there is nothing to return from, so the word is looked up as a post's
        // id.
        if (post.Contains(LampHiveCommandKey.Return, StringComparison.OrdinalIgnoreCase) && forum.PostIndexShown >= 0)
            yield return forum.HidePostCommentsAsync();
        else
            yield return forum.ShowPostCommentsAsync(post);
    }

    private void WriteSnapshot(SnapshotWriterScope writer)
    {
        // Read from the fragment at the time of writing. A fragment that has loaded nothing has no
        // address and counts as no forum.
        shown.Value = Fragment is { Address: { } address } forum ? new(app.Template!, address, forum.IsShown, forum.PostIndexShown) : null;
        shown.Write(writer);
        isHideAwaited.Write(writer);
    }

    private void ReadSnapshot(SnapshotReaderScope reader)
    {
        shown.Read(reader);
        isHideAwaited.Read(reader);
        // Commands still running would go on to change the state restored below.
        StopAllRoutines();
        if (shown.ReplayValue is { } told)
            RestoreAsync(told).Forget();
        else
            app.Destroy();
    }

    /// <summary>Another forum may have been opened while this one loaded.</summary>
    private async Task RestoreAsync(ShownForum told)
    {
        if (app.Restore(told.Template) is not { } forum)
            return;
        // The same forum needs no second load; Restore just sets its page and visibility.
        if (forum.Address != told.Address)
            await forum.Load(told.Address, Resources.Scope);
        if (shown.ReplayValue == told && !forum.IsDestroyed)
            forum.Restore(told.IsShown, told.Post);
    }

    /// <summary>
    /// Post is -1 for the front page. RestoreAsync relies on records being compared by value.
    /// </summary>
    private sealed record ShownForum(string Template, string Address, bool IsShown, int Post);
}
