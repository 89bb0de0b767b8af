namespace Nightlore.Engine;

/// <summary>Names the button that is selected next when this one has nothing left to do, as "Max" after its press.</summary>
public sealed class LeadsOn : Component
{
    [Authored] private Button to = null!;

    protected override void OnUpdate()
    {
        var events = Host.Part<EventSystem>();
        if (events.ShowsFocus && ReferenceEquals(events.Selected, SceneObject)
            && SceneObject.GetComponent<Selectable>() is { IsInteractable: false } && to.IsInteractable)
        {
            events.WalkTo(to.SceneObject);
        }
    }
}
