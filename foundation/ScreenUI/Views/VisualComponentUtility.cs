using System.Diagnostics.CodeAnalysis;
using Nightlore.Engine;

namespace Brindle;

/// <summary>A part of a view that has access to the part around it.</summary>
public interface IVisualComponent
{
    IVisualComponent? Root { get; }
    IVisualComponent? Parent { get; }
    bool IsRoot { get; }
    RectTransform rectTransform { get; }
    SceneObject SceneObject { get; }
}

public static class VisualComponentUtility
{
    public static bool TryFindParent(IVisualComponent component, [NotNullWhen(true)] out IVisualComponent? parent) =>
        component.rectTransform.TryGetAncestor(out parent);

    /// <summary>Finds the outermost part, which may be the component itself.</summary>
    public static bool TryFindRoot(IVisualComponent? component, [NotNullWhen(true)] out IVisualComponent? root)
    {
        root = component.Live();
        while (root?.Parent.Live() is { } parent)
            root = parent;
        return root is not null;
    }

    public static bool IsRoot(IVisualComponent? component) => component.Live() is { rectTransform.Parent: null };
}
