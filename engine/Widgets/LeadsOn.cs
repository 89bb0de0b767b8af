namespace Nightlore.Engine;

/// <summary>Once it has nothing left to do, as "Max" after its press, whoever stands on it by keys goes on to another button.</summary>
public sealed class LeadsOn : Component
{
    [Authored] private Button to = null!;

    protected override void OnUpdate()
    {
        var events = Host.Part<EventSystem>();
        if (events.ShowsFocus && ReferenceEquals(events.Selected, SceneObject) && SceneObject.GetComponent<Selectable>() is { IsInteractable: false } && to.IsInteractable)
            events.WalkTo(to.SceneObject);
    }
}
