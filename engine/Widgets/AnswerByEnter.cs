namespace Nightlore.Engine;

/// <summary>On a panel that asks something: while nothing is selected, Enter or space presses its one main button, or else the only button that it has, or its one way back.</summary>
public sealed class AnswerByEnter : Component
{
    [Authored] private string mainStyle = "main-button";
    [Authored] private string plainStyle = "button";

    /// <summary>There is much else on it: only the main button is an answer, and nobody who walks by keys begins there.</summary>
    [Authored] private bool isScreen;

    public bool IsScreen => isScreen;

    /// <summary>A question that is asked again doesn't remember the answer that it got before.</summary>
    protected override void OnEnabled()
    {
        var events = Host.Part<EventSystem>();
        events.Recent.RemoveAll(x => !x.IsDestroyed && x.Transform.IsChildOf(Transform));
        events.Questions.Add(this);
    }

    protected override void OnDisabled() => Host.Part<EventSystem>().Questions.Remove(this);

    /// <returns>Whether the key was an answer.</returns>
    internal bool Answer(KeyInput key)
    {
        // A key that is still held from the press that opened the panel answers nothing.
        if (key is not { Key: Key.Enter or Key.Space, IsRepeat: false })
            return false;
        var answer = FindAnswer(Host.Part<SceneRenderer>().FindSelectables());
        EventSystem.Tell<ISubmit>(answer, static x => x.OnSubmit());
        return answer is not null;
    }

    internal SceneObject? FindAnswer(List<Selectable> reachable)
    {
        var own = reachable.FindAll(x => x.Transform.IsChildOf(Transform));
        if (SceneObject.GetComponentsInChildren<Panel>().Exists(x => x.Style == mainStyle))
            return OfStyle(mainStyle) is [var main] ? main.SceneObject : null;
        if (isScreen)
            return null;
        // What lies there to be looked at asks nothing.
        var answers = own.Count == 1 ? own : OfStyle(plainStyle).FindAll(static x => x.GetComponent<IWayBack>() is not null);
        return answers is [Button only] ? only.SceneObject : null;

        List<Selectable> OfStyle(string style) => own.FindAll(x => x.SceneObject.GetComponent<Panel>()?.Style == style);
    }
}
