using System.Diagnostics.CodeAnalysis;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Finds components up and down the hierarchy. Destroyed components count as missing. Found ones are added to lists, which are never cleared.
/// </summary>
public static class BrindleComponentExtensions
{
    public static bool TryGetInSelfOrAncestor<T>(this Transform transform, [NotNullWhen(true)] out T? component) where T : class =>
        transform.TryGetInSelfOrAncestor(null, out component);

    /// <summary>Continues the search past components that the condition refuses.</summary>
    public static bool TryGetInSelfOrAncestor<T>(this Transform transform, Func<T, bool>? where, [NotNullWhen(true)] out T? component) where T : class
    {
        for (var at = transform; at is not null; at = at.Parent)
        {
            if (FirstOn(at, where) is { } found)
            {
                component = found;
                return true;
            }
        }
        component = null;
        return false;
    }

    public static bool TryGetAncestor<T>(this Transform transform, [NotNullWhen(true)] out T? component) where T : class =>
        transform.TryGetAncestorWithPredicate(null, out component);

    public static bool TryGetAncestorWithPredicate<T>(this Transform transform, Func<T, bool>? predicate, [NotNullWhen(true)] out T? component) where T : class
    {
        component = null;
        return transform.Parent is { } parent && parent.TryGetInSelfOrAncestor(predicate, out component);
    }

    /// <summary>Adds the nearest components first. Returns true when the list isn't empty.</summary>
    public static bool GetComponentsInSelfOrAncestor<T>(this Transform transform, Func<T, bool>? where, List<T> list) where T : class
    {
        for (var at = transform; at is not null; at = at.Parent)
            at.FindComponents(where, list);
        return list.Count > 0;
    }

    public static bool GetComponentsInAncestor<T>(this Transform transform, Func<T, bool>? where, List<T> list) where T : class =>
        transform.Parent is { } parent ? parent.GetComponentsInSelfOrAncestor(where, list) : list.Count > 0;

    public static bool FindComponents<T>(this Transform transform, Func<T, bool>? where, List<T> list) where T : class
    {
        foreach (var component in transform.SceneObject.Components)
        {
            if (component is T found && !component.IsDestroyed && (where is null || where(found)))
                list.Add(found);
        }
        return list.Count > 0;
    }

    /// <summary>Searches breadth first: a child before any grandchild.</summary>
    public static T? FindComponent<T>(this Transform transform, Func<T, bool>? predicate = null) where T : class
    {
        var lists = transform.Host.Lists;
        var waiting = lists.Take<Transform>();
        try
        {
            waiting.Add(transform);
            for (var i = 0; i < waiting.Count; i++)
            {
                if (FirstOn(waiting[i], predicate) is { } found)
                    return found;
                waiting.AddRange(waiting[i].Children);
            }
            return null;
        }
        finally
        {
            lists.Give(waiting);
        }
    }

    /// <summary>Finds the topmost component of this type on the object and its ancestors.</summary>
    public static bool TryGetInSelfOrRoot<T>(this Transform? transform, Func<T, bool>? where, [NotNullWhen(true)] out T? root) where T : class
    {
        root = null;
        for (var at = transform; at is not null; at = at.Parent)
            root = FirstOn(at, where) ?? root;
        return root is not null;
    }

    public static bool GetComponentsInSelfOrRoot<T>(this Transform? transform, Func<T, bool>? where, List<T> list) where T : class =>
        transform is not null && transform.GetComponentsInSelfOrAncestor(where, list);

    /// <summary>Adds an object's own components before its children's.</summary>
    public static void GetComponentsRecursively<T>(this Transform? transform, List<T> list) where T : class =>
        transform?.SceneObject.GetComponentsInChildren(list);

    public static bool TryFindRecursive(this Transform transform, string? path, [NotNullWhen(true)] out Transform? child) =>
        (child = string.IsNullOrEmpty(path) ? null : transform.Find(path)) is not null;

    /// <summary>
    /// Places a rectangle by its anchors alone, as fractions of its parent. For every edge, the inset is measured from the parent's left or lower side.
    /// </summary>
    public static void AnchorInsetAndSizeFromParentEdge(this RectTransform rect, Edge edge, float inset, float size)
    {
        var axis = edge is Edge.Top or Edge.Bottom ? 1 : 0;
        var length = (rect.Parent as RectTransform)?.Size[axis] ?? 0;
        var isEnd = edge is Edge.Right or Edge.Bottom;
        var (from, to) = isEnd ? (inset - size, inset) : (inset, inset + size);

        var (min, max, offsetMin, offsetMax) = (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax);
        (min[axis], max[axis]) = MathF.Abs(length) <= 0.0001f ? (0, 0) : (from / length, to / length);
        (offsetMin[axis], offsetMax[axis]) = (0, 0);
        (rect.AnchorMin, rect.AnchorMax) = (min, max);
        (rect.OffsetMin, rect.OffsetMax) = (offsetMin, offsetMax);
    }

    public static void SetLayerDescending(this SceneObject item, int layer)
    {
        item.Layer = layer;
        for (var i = 0; i < item.Transform.ChildCount; i++)
            item.Transform.GetChild(i).SceneObject.SetLayerDescending(layer);
    }

    /// <summary>Uses no enumerator, because lists call this in every frame and each enumerator would be allocated.</summary>
    private static T? FirstOn<T>(Transform transform, Func<T, bool>? where) where T : class
    {
        var components = transform.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is T found && !components[i].IsDestroyed && (where is null || where(found)))
                return found;
        }
        return null;
    }
}
