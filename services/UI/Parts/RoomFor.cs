using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leaves something out where the object that bears this is too low for it.</summary>
public sealed class RoomFor : Component
{
    [Authored] private float least;
    [Authored] private List<SceneObject> content = [];

    protected override void OnCreated() => Arrange();

    protected override void OnRectChanged() => Arrange();

    private void Arrange()
    {
        var hasRoom = SceneObject.Rect.Rect.Height >= least;
        foreach (var part in content)
            part.SetActive(hasRoom);
    }
}
