/*
 * Finds by reflection which callbacks a component class overrides, so that Component.Call can skip
 * the others, along with its order and the components that SceneObject.AddComponent must add
 * first.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>
/// Each member but None names a Component method without its "On"; a new one needs such a method,
/// or Inspect fails on a null.
/// </summary>
[Flags]
internal enum Callbacks
{
    None = 0,
    Created = 1,
    Enabled = 2,
    Started = 4,
    Update = 8,
    LateUpdate = 16,
    Disabled = 32,
    Destroyed = 64,
    RectChanged = 128,
    ParentChanging = 256,
    ParentChanged = 512,
    ChildrenChanged = 1024,
    CanvasChanged = 2048,
}

/// <summary>Facts about a component class that the engine needs, found once.</summary>
internal sealed class ComponentType
{
    private static readonly ConcurrentDictionary<Type, ComponentType> known = [];

    public required Callbacks Callbacks { get; init; }
    public required int Order { get; init; }
    public required Type[] Requires { get; init; }

    public static ComponentType Of(Type type) => known.GetOrAdd(type, Inspect);

    private static ComponentType Inspect(Type type)
    {
        var callbacks = Callbacks.None;
        foreach (var callback in Enum.GetValues<Callbacks>())
        {
            if (callback == Callbacks.None)
                continue;

            // This finds the most derived version, so an override in an intermediate base class
            // counts too. With only OnUpdate overridden the mask is 8, and 8 & 4 is 0, so
            // OnStarted is skipped.
            var method = type.GetMethod("On" + callback, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public, Type.EmptyTypes)!;
            if (method.DeclaringType != typeof(Component))
                callbacks |= callback;
        }

        return new()
        {
            Callbacks = callbacks,
            Order = type.GetCustomAttribute<ExecutionOrderAttribute>()?.Order ?? 0,
            Requires = [.. type.GetCustomAttributes<RequiresAttribute>().Select(x => x.Component)],
        };
    }
}
