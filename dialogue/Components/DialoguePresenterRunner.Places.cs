using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Takes readers back to where they left a story. It is played once more from its start, with the choices made then, but unseen and in no time;
/// so that all actors are in their places, and the log is complete.
/// </summary>
public sealed partial class DialoguePresenterRunner
{
    /// <summary>In the story's time: a walk that still runs when the line comes ends first.</summary>
    private const float SecondsToArrive = 5;
    private const float SecondsToRead = 1;

    private StoryPlace? destination;
    private IDisposable? hurry;
    private int linesTold;

    /// <summary>The story is being replayed or returns to the saved place. Steps that count only once are skipped.</summary>
    public bool IsCatchingUp => destination is not null;

    /// <summary>The place of the line that was shown last.</summary>
    public StoryPlace Place => new(ScriptProject?.Edition ?? "", linesTold, Dialogue.Ways);

    /// <summary>The story that starts next begins at this place.</summary>
    public void CatchUpTo(StoryPlace place)
    {
        destination = place;
        Dialogue.Follow(place.Ways);
        hurry ??= Host.Hurry();
    }

    private void EndCatchingUp()
    {
        hurry?.Dispose();
        hurry = null;
        if (destination is null)
            return;
        destination = null;
        dialogue?.Follow(null);
        presenter.Live()?.OnCaughtUp();
    }

    /// <summary>As in reading, whatever moves goes on meanwhile.</summary>
    private IEnumerator CatchUp(DialogueLocalizedLine? line)
    {
        var isThere = linesTold >= destination!.Lines;
        if (!isThere && line is not null)
        {
            CurrentLine = line;
            Remember(x => x.OnLineRemembered(line));
        }
        yield return Pause.Seconds(isThere ? SecondsToArrive : SecondsToRead);
        runPlaybackCommandRoutine = null;
        if (!isThere)
        {
            ContinueAfterLine();
            yield break;
        }
        EndCatchingUp();
        Present(line);
    }

    /// <summary>False for a choice that is still to be made.</summary>
    private bool ChooseAgain(StoryOption[] options)
    {
        if (!IsCatchingUp || Dialogue.NextWay is not { } way || way >= options.Length)
            return false;
        CurrentOption = MakeOptions(options);
        CurrentOption.SelectedOption = way;
        Remember(x => x.OnChoiceRemembered(CurrentOption));
        Take(CurrentOption, way);
        return true;
    }

    private void Remember(Action<IOnStoryRemembered> action) =>
        TellAll(nameof(Remember), x =>
        {
            if (x is IOnStoryRemembered listener)
                action(listener);
        });

    /// <summary>Its ways led past the place: something besides the text has changed.</summary>
    private void BeginAnew()
    {
        Log.Warning($"The place where the reader left {ScriptProject?.Name} isn't found any more; the story begins anew.");
        EndCatchingUp();
        StartDialogue(Headers?.StartNode ?? StoryProgram.StartNode);
    }
}
