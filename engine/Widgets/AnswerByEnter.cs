namespace Nightlore.Engine;

/// <summary>On a panel that asks something: while nothing is selected, Enter presses its one main button.</summary>
public sealed class AnswerByEnter : Component
{
    [Authored] private string mainStyle = "main-button";

    protected override void OnEnabled() => Host.Part<EventSystem>().Questions.Add(this);

    protected override void OnDisabled() => Host.Part<EventSystem>().Questions.Remove(this);

    /// <returns>Whether the key was an answer.</returns>
    internal bool Answer(KeyInput key)
    {
        // A key that is still held from the press that opened the panel answers nothing.
        if (key is not { Key: Key.Enter, IsRepeat: false })
            return false;
        var answers = Host.Part<SceneRenderer>().FindSelectables()
            .FindAll(x => x.Transform.IsChildOf(Transform) && x.SceneObject.GetComponent<Panel>()?.Style == mainStyle);
        if (answers is not [{ } only])
            return false;
        EventSystem.Tell<ISubmit>(only.SceneObject, static x => x.OnSubmit());
        return true;
    }
}
