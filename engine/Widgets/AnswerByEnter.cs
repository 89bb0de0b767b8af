namespace Nightlore.Engine;

/// <summary>On a panel that asks something: the keyboard begins at its one main button, or else at its only button, or its one way back.</summary>
public sealed class AnswerByEnter : Component
{
    [Authored] private string mainStyle = "main-button";
    [Authored] private string plainStyle = "button";

    /// <summary>There is much else on it: only the main button is an answer.</summary>
    [Authored] private bool isScreen;

    /// <summary>It opens by itself at any moment. Keys pressed in its first seconds were meant for what was there before.</summary>
    [Authored] private float calm;

    /// <summary>Seconds in which a panel's main button may still come, as after rewards that are counted out.</summary>
    private const double Patience = 1.5;

    private double came;

    public bool IsScreen => isScreen;

    internal bool IsNew => !isScreen && Host.Time.UnscaledSeconds < came + Patience;

    internal bool HasJustCome => Host.Time.UnscaledSeconds < came + calm;

    /// <summary>A question that is asked again doesn't remember the answer that it got before.</summary>
    protected override void OnEnabled()
    {
        came = Host.Time.UnscaledSeconds;
        var events = Host.Part<EventSystem>();
        events.Recent.RemoveAll(x => !x.IsDestroyed && x.Transform.IsChildOf(Transform));
        events.Questions.Add(this);
    }

    protected override void OnDisabled() => Host.Part<EventSystem>().Questions.Remove(this);

    /// <summary>It tells something, and all that one can do is to close it.</summary>
    internal bool OnlyLeadsOn(List<Selectable> reachable) =>
        FindAnswer(reachable) is { } answer && (answer.GetComponent<IWayBack>() is not null || reachable.FindAll(x => x.Transform.IsChildOf(Transform)).Count == 1);

    /// <summary>Its main button isn't there yet.</summary>
    internal bool IsWaiting(List<Selectable> reachable) => HasMainButton && FindAnswer(reachable) is null;

    private bool HasMainButton => SceneObject.GetComponentsInChildren<Panel>().Exists(x => x.Style == mainStyle && x.SceneObject.GetComponentInParent<LaterByTab>() is null);

    internal SceneObject? FindAnswer(List<Selectable> reachable)
    {
        var own = reachable.FindAll(x => x.Transform.IsChildOf(Transform));
        if (HasMainButton)
            return OfStyle(mainStyle).FindAll(static x => x.SceneObject.GetComponentInParent<LaterByTab>() is null) is [var main] ? main.SceneObject : null;
        if (isScreen)
            return null;
        // What lies there to be looked at asks nothing.
        var answers = own.Count == 1 ? own : OfStyle(plainStyle).FindAll(static x => x.GetComponent<IWayBack>() is not null);
        return answers is [Button only] ? only.SceneObject : null;

        List<Selectable> OfStyle(string style) => own.FindAll(x => x.SceneObject.GetComponent<Panel>()?.Style == style);
    }
}
