/*
 * Runs routines for code that has no component of its own, by passing them on to a hidden
 * component on a scene object below the given scope. That component's destroy token serves as the
 * factory's token, and Dispose destroys the object.
 */
using System.Collections;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets services, which aren't components, run routines.</summary>
public interface IRoutineFactory
{
    Routine StartRoutine(IEnumerator routine);
    void StopRoutine(Routine? routine);
    void StopAndNullRoutine(ref Routine? routine);

    /// <summary>Cancelled when the game's root scope goes away.</summary>
    CancellationToken DestroyCancellationToken { get; }
}

/// <summary>The component that runs the routines of services.</summary>
public sealed class RoutineBehaviourHooks : Component;

public sealed class RoutineFactory : IRoutineFactory, IDisposable
{
    private readonly RoutineBehaviourHooks hooks;

    public RoutineFactory(SceneObject scope)
    {
        var item = new SceneObject(nameof(RoutineBehaviourHooks));
        hooks = item.AddComponent<RoutineBehaviourHooks>();
        // As a child of the scope, the object shares the scope's place in the scene.
        item.Transform.SetParent(scope.Transform, worldPositionStays: false);
    }

    public CancellationToken DestroyCancellationToken => hooks.DestroyToken;

    public Routine StartRoutine(IEnumerator routine) => hooks.StartRoutine(routine);

    public void StopRoutine(Routine? routine) => hooks.StopRoutine(routine);

    /// <summary>
    /// Clears the caller's own field, so that it doesn't keep a stopped routine.
    /// </summary>
    public void StopAndNullRoutine(ref Routine? routine) => hooks.StopAndNullRoutine(ref routine);

    public void Dispose()
    {
        // The object may already be gone together with its scope.
        if (hooks != null)
            hooks.SceneObject.Destroy();
    }
}
