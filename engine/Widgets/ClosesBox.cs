namespace Nightlore.Engine;

/// <summary>The area beside a box. A press here closes it like its cross, or like its button that leads back; a question waits for its answer.</summary>
public sealed class ClosesBox : Component, IPointerClick
{
    [Authored] private SceneObject box = null!;

    public void OnPointerClick(PointerEvent e) =>
        box.GetComponentsInChildren<Button>().Find(static x => x.SceneObject.ActiveInHierarchy && x.GetComponent<IWayBack>() is not null)?.OnPointerClick(e);
}
