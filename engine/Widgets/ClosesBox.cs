namespace Nightlore.Engine;

/// <summary>The area around a box. A click here does the same as the button that closes the box or leads back; a box without one stays open.</summary>
public sealed class ClosesBox : Component, IPointerClick
{
    [Authored] private SceneObject box = null!;

    public void OnPointerClick(PointerEvent e) =>
        box.GetComponentsInChildren<Button>().Find(static x => x.SceneObject.ActiveInHierarchy && x.GetComponent<IWayBack>() is not null)?.OnPointerClick(e);
}
