namespace Nightlore.Engine;

/// <summary>Marks a panel with a question. The keyboard first selects its only main button or, if it has none, its only button or its only way back.</summary>
public sealed class AnswerByEnter : Component
{
    [Authored] private string mainStyle = "main-button";
    [Authored] private string plainStyle = "button";

    /// <summary>True for a whole screen, on which only a main button counts as the answer.</summary>
    [Authored] private bool isScreen;

    /// <summary>
    /// For a panel that may open at any moment: the seconds in which it ignores keys and touches, because they were meant for the screen before.
    /// </summary>
    [Authored] private float calm;

    /// <summary>Who aims at something has seen it, so touches are ignored no longer than this.</summary>
    private const double MostCalmOfTouch = 0.6;

    /// <summary>Seconds in which the main button of a new panel may still appear, as after rewards that are shown one by one.</summary>
    private const double Patience = 1.5;

    private double came;

    public bool IsScreen => isScreen;

    internal bool IsNew => !isScreen && Host.Time.UnscaledSeconds < came + Patience;

    internal bool HasJustCome => Host.Time.UnscaledSeconds < came + calm;

    internal bool IgnoresTouches => Host.Time.UnscaledSeconds < came + Math.Min(calm, MostCalmOfTouch);

    /// <summary>Forgets which of its buttons were used before, so that a question that is asked again doesn't begin at the former answer.</summary>
    protected override void OnEnabled()
    {
        came = Host.Time.UnscaledSeconds;
        var events = Host.Part<EventSystem>();
        events.Focus.Recent.RemoveAll(x => !x.IsDestroyed && x.Transform.IsChildOf(Transform));
        events.Questions.Add(this);
    }

    protected override void OnDisabled() => Host.Part<EventSystem>().Questions.Remove(this);

    /// <summary>True if the panel only informs the player, who can do nothing but close it.</summary>
    internal bool OnlyLeadsOn(List<Selectable> reachable) =>
        FindAnswer(reachable) is { } answer
            && (answer.GetComponent<IWayBack>() is not null || reachable.FindAll(x => x.Transform.IsChildOf(Transform)).Count == 1);

    /// <summary>True while its main button can't be pressed yet.</summary>
    internal bool IsWaiting(List<Selectable> reachable) => HasMainButton && FindAnswer(reachable) is null;

    private bool HasMainButton =>
        SceneObject.GetComponentsInChildren<Panel>().Exists(x => x.Style == mainStyle && x.SceneObject.GetComponentInParent<LaterByTab>() is null);

    internal SceneObject? FindAnswer(List<Selectable> reachable)
    {
        var own = reachable.FindAll(x => x.Transform.IsChildOf(Transform));
        if (HasMainButton)
            return OfStyle(mainStyle).FindAll(static x => x.SceneObject.GetComponentInParent<LaterByTab>() is null) is [var main] ? main.SceneObject : null;
        if (isScreen)
            return null;
        // Other plain buttons, such as items to look at, are no answers.
        var answers = own.Count == 1 ? own : OfStyle(plainStyle).FindAll(static x => x.GetComponent<IWayBack>() is not null);
        return answers is [Button only] ? only.SceneObject : null;

        List<Selectable> OfStyle(string style) => own.FindAll(x => x.SceneObject.GetComponent<Panel>()?.Style == style);
    }
}
