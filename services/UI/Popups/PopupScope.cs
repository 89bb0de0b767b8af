/*
 * Ties a child container to an object in a scene, so that destroying the object disposes the
 * container.
 */
using Autofac;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The container scope of one popup. It ends with its object.</summary>
public sealed class PopupScope : Component
{
    public ILifetimeScope Container { get; private set; } = null!;

    public static PopupScope Create(ILifetimeScope parent, string name, Scene scene)
    {
        var item = new SceneObject(name);
        scene.Add(item);
        var popupScope = item.AddComponent<PopupScope>();
        // The child also resolves what the parent registers, but disposing it leaves the parent
        // alive.
        popupScope.Container = parent.BeginLifetimeScope();
        return popupScope;
    }

    protected override void OnDestroyed() => Container.Dispose();
}
