using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// One call to all components of a story, which goes on when each has answered. One that fails, answers twice or disappears is named in the log
/// and counts as done, so that no component can hold up a story.
/// </summary>
internal sealed class AnswerPass(string call, Action completed)
{
    private readonly HashSet<IDialoguePlaybackBase> waiting = new(ReferenceEqualityComparer.Instance);
    private readonly HashSet<IDialoguePlaybackBase> answered = new(ReferenceEqualityComparer.Instance);
    private bool isCalling;
    private bool isOver;

    public string Call => call;
    public IReadOnlyCollection<IDialoguePlaybackBase> Waiting => waiting;
    public bool IsOver => isOver;

    public void Run(IReadOnlyList<IDialoguePlaybackBase> components, Action<IDialoguePlaybackBase, Action> action)
    {
        waiting.UnionWith(components);
        isCalling = true;
        foreach (var component in components)
        {
            if (isOver)
                return;
            try
            {
                action(component, () => Answer(component));
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{component.GetType().Name}.{call}; the story goes on without it");
                Leave(component);
            }
        }
        isCalling = false;
        CompleteWhenDone();
    }

    /// <summary>The component is gone or disconnected; the story no longer waits for it.</summary>
    public void Leave(IDialoguePlaybackBase component)
    {
        if (waiting.Remove(component))
            CompleteWhenDone();
    }

    public void LeaveAll(Predicate<IDialoguePlaybackBase> isGone)
    {
        if (waiting.RemoveWhere(isGone) > 0)
            CompleteWhenDone();
    }

    /// <summary>Answers that still come count for nothing.</summary>
    public void Abandon()
    {
        isOver = true;
        waiting.Clear();
    }

    private void Answer(IDialoguePlaybackBase component)
    {
        if (isOver && !answered.Contains(component))
            return;
        if (!answered.Add(component))
        {
            Log.Error($"{component.GetType().Name} answered {call} twice; a component answers once.");
            return;
        }
        Leave(component);
    }

    private void CompleteWhenDone()
    {
        if (isOver || isCalling || waiting.Count > 0)
            return;
        isOver = true;
        completed();
    }
}
