using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialoguePresenterRunner
{
    /// <summary>Seconds a component may take to answer any other call.</summary>
    private const double LongestAnswer = 10;

    /// <summary>Seconds a component may take to show a line; voices can be long.</summary>
    private const double LongestDelivery = 60;

    private AnswerPass? pass;
    private double passBegan;

    /// <returns>False when it is connected already, or refuses.</returns>
    public bool ConnectPlayback(IDialoguePlaybackBase? playback)
    {
        if (playback.Live() is null || presenter.Live() is not { } root || m_RuntimePlaybackViews.Contains(playback!)
            || !root.CanConnectPlayback(playback!) || !playback!.Connect(root))
        {
            return false;
        }
        m_RuntimePlaybackViews.Add(playback);
        return true;
    }

    /// <summary>The story no longer waits for it.</summary>
    public bool DisconnectPlayback(IDialoguePlaybackBase? playback)
    {
        if (playback is null)
            return false;
        if (m_RuntimePlaybackViews.Remove(playback) && presenter is not null)
            playback.Disconnect(presenter);
        pass?.Leave(playback);
        return true;
    }

    /// <summary>The game's screens outlive the story, and get back what it has taken from them.</summary>
    public void LeaveScreens()
    {
        AbandonWaits();
        foreach (var playback in m_RuntimePlaybackViews.Where(static x => x.Live() is IDialogueTutorialPlaybackBase).ToArray())
            DisconnectPlayback(playback);
    }

    public void ConnectPlaybacks(IVisualBase? view)
    {
        if (view.Live() is null)
            return;
        ConnectPlaybacks(view!.SceneObject);
        if (!Views.Contains(view))
            Views.Add(view);
    }

    public void ConnectPlaybacks(SceneObject? item) => ForEachBelow(item, x => ConnectPlayback(x));

    public void DisconnectPlaybacks(IVisualBase? view)
    {
        if (view.Live() is null)
            return;
        DisconnectPlaybacks(view!.SceneObject);
        Views.Remove(view);
    }

    public void DisconnectPlaybacks(SceneObject? item) => ForEachBelow(item, x => DisconnectPlayback(x));

    /// <summary>The one on the runner's own object, which is added and connected when there is none.</summary>
    public T AddPlaybackComponent<T>() where T : Component, IDialoguePlaybackBase, new()
    {
        if (SceneObject.GetComponent<T>() is { } known)
            return known;
        var added = instantiator.AddComponent<T>(SceneObject);
        ConnectPlayback(added);
        return added;
    }

    public T? GetPlaybackView<T>(bool includeInactive = false) where T : class => AllPlaybackViews(includeInactive).OfType<T>().FirstOrDefault();

    /// <summary>In the order in which all are called: first those on the runner's own object.</summary>
    public IReadOnlyList<IDialoguePlaybackBase> AllPlaybackViews(bool includeInactive = false)
    {
        InitializePersistentPlaybacks();
        m_RuntimePlaybackViews.RemoveAll(static x => x.Live() is null);
        return [.. m_PersistentPlaybackViews.Concat(m_RuntimePlaybackViews).Where(x => x.Live() is not null && (includeInactive || x.IsActiveAndEnabled))];
    }

    public void NotifyDialogueAwake() => TellAll(nameof(IDialoguePlaybackBase.AwakenDialogue), x => x.AwakenDialogue());

    public void ClearAllActiveDialogueViews() => pass?.Abandon();

    public void RequestVoiceLineComplete(IDialoguePlaybackBase notifier) =>
        TellAll(nameof(IDialoguePlaybackBase.OnVoiceLineCompleted), x => x.OnVoiceLineCompleted(), except: notifier);

    public void PlaybackViewIsRequestingLineTextDone(IDialoguePlaybackBase requester) =>
        TellAll(nameof(IDialoguePlaybackBase.OnPlaybackLineTextDone), x => x.OnPlaybackLineTextDone(), except: requester);

    /// <summary>The player doesn't wait for the line's end.</summary>
    public void UserRequestedViewAdvancement()
    {
        if (CurrentLine is not { } line)
            presenter?.LogWarning("Dialogue runner was asked to advance but there is no current line");
        else if (pass is not { IsOver: false, Call: nameof(IDialoguePlaybackBase.RunLine) })
            presenter?.Log("user requested advance, all views finished, ignoring interrupt");
        else
            BeginPass(nameof(IDialoguePlaybackBase.InterruptLine), (x, done) => x.InterruptLine(line, done), DismissLine);
    }

    /// <summary>Calls all components, also after one has failed.</summary>
    private void TellAll(string call, Action<IDialoguePlaybackBase> action, IDialoguePlaybackBase? except = null)
    {
        foreach (var component in AllPlaybackViews())
        {
            if (ReferenceEquals(component, except))
                continue;
            try
            {
                action(component);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{component.GetType().Name}.{call}");
            }
        }
    }

    private void BeginPass(string call, Action<IDialoguePlaybackBase, Action> action, Action completed)
    {
        pass?.Abandon();
        pass = new(call, completed);
        passBegan = Host.Time.UnscaledSeconds;
        pass.Run(AllPlaybackViews(), action);
    }

    /// <summary>Goes on without components that are gone or don't answer in time.</summary>
    private void WatchPass()
    {
        if (pass is not { IsOver: false } waiting)
            return;
        waiting.LeaveAll(static x => x.Live() is null);
        // The log or a question is open: the story rests until it is closed.
        if (presenter.Live()?.IsLineContinueBlocked() == true)
            passBegan = Host.Time.UnscaledSeconds;
        if (waiting.IsOver || Host.Time.UnscaledSeconds - passBegan < (waiting.Call == nameof(IDialoguePlaybackBase.RunLine) ? LongestDelivery : LongestAnswer))
            return;
        // The text box waits for the player, without a time limit.
        if (waiting.Call == nameof(IDialoguePlaybackBase.RunLine) && waiting.Waiting.Any(static x => x is IDialogueLineView or DialogueSimpleLineView))
            return;
        Log.Error(
            $"{string.Join(", ", waiting.Waiting.Select(x => x.GetType().Name))} never answered {waiting.Call} of {CurrentLine?.TextID}; the story goes on.");
        waiting.LeaveAll(static _ => true);
    }

    private void AbandonWaits()
    {
        pass?.Abandon();
        this.StopAndNullRoutine(ref runPlaybackCommandRoutine);
    }

    private void ForEachBelow(SceneObject? item, Action<IDialoguePlaybackBase> action)
    {
        if (item == null)
            return;
        var found = Host.Lists.Take<IDialoguePlaybackBase>();
        item!.GetComponentsInChildren(found);
        foreach (var playback in found)
            action(playback);
        Host.Lists.Give(found);
    }
}
