/*
 * Applies the key and value pairs of a command to an object on the stage. Apply offers each pair
 * to the common switches and, if none takes it, to the properties of the object's components.
 * SetSortingLayer answers in the same way, with true for a key it knows, but isn't among those
 * switches.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The words that every object on the stage understands.</summary>
internal static class SceneObjectWords
{
    /// <summary>The first argument is the object's name.</summary>
    public static void Apply(SceneObject item, DialogueCommand command)
    {
        foreach (var argument in command.Args.Skip(1))
        {
            // Bare words have no key and are passed over.
            if (argument is not { Key: { } key, Value: { } value })
                continue;
            _ = TryApplySwitches(item, key, value) || CommonCommandHandlers.SetComponentProperties(item, key, value);
        }
    }

    /// <summary>
    /// The first handler that returns true ends the chain, so the order decides who gets a key that
    /// two of them would take.
    /// </summary>
    public static bool TryApplySwitches(SceneObject item, string key, string value) =>
        CommonCommandHandlers.SetSceneObjectActive(item, key, value)
        || CommonCommandHandlers.SetSceneObjectName(item, key, value)
        || CommonCommandHandlers.SetSceneObjectTag(item, key, value)
        || CommonCommandHandlers.SetSceneObjectLayer(item, key, value)
        || CommonCommandHandlers.SendMessage(item, key, value);

    public static bool SetSortingLayer(SceneObject item, string key, string value)
    {
        if (!key.Equals(CommonCommandKeys.SORTING_LAYER, StringComparison.OrdinalIgnoreCase))
            return false;
        // A renderer on the object itself goes before a component that sorts several.
        if (item.GetComponent<WorldRenderer>() is { } renderer)
            renderer.SortingLayer = SortingLayers.Find(value);
        else if (item.GetComponent<ISceneObjectSorting>() is { } sorting)
            sorting.SortingLayer = value;
        // True even if the object has nothing to sort: the key was recognised, and no other
        // handler should try it.
        return true;
    }
}
