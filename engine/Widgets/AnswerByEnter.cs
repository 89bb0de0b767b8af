namespace Nightlore.Engine;

/// <summary>On a panel that asks something: while nothing is selected, Enter presses its one main button.</summary>
public sealed class AnswerByEnter : Component
{
    [Authored] private string mainStyle = "main-button";

    protected override void OnEnabled() => Host.Part<EventSystem>().KeyPressed += OnKey;

    protected override void OnDisabled() => Host.Part<EventSystem>().KeyPressed -= OnKey;

    private void OnKey(KeyInput key)
    {
        // A key that is still held from the press that opened the panel answers nothing.
        if (key is not { Key: Key.Enter, IsRepeat: false })
            return;
        var answers = Host.Part<SceneRenderer>().FindSelectables()
            .FindAll(x => x.Transform.IsChildOf(Transform) && x.SceneObject.GetComponent<Panel>()?.Style == mainStyle);
        if (answers is [{ } only])
            EventSystem.Tell<ISubmit>(only.SceneObject, static x => x.OnSubmit());
    }
}
