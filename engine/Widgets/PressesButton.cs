namespace Nightlore.Engine;

/// <summary>A press here is one on a button that stands elsewhere, while that can be seen: the area beside a box closes it like its cross.</summary>
public sealed class PressesButton : Component, IPointerClick
{
    [Authored] private Button button = null!;

    public void OnPointerClick(PointerEvent e)
    {
        if (button.SceneObject.ActiveInHierarchy)
            button.OnPointerClick(e);
    }
}
