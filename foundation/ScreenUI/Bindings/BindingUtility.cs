using System.Diagnostics.CodeAnalysis;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Reads binding strings and finds the source that they mean.</summary>
public static class BindingUtility
{
    /// <summary>Returns false when the text contains no path; the source is then the nearest one.</summary>
    public static bool TryParse(string? binding, out string path, out SourceType sourceType, out string? sourceTypeName)
    {
        var text = BindingText.Parse(binding);
        (path, sourceType, sourceTypeName) = text.BindsNothing ? ("", SourceType.Local, null) : (text.Path, text.SourceType, text.SourceTypeName);
        return !text.BindsNothing;
    }

    public static bool TryGetSourceBinding(
        Transform? transform, SourceType sourceType, string? sourceTypeName, [NotNullWhen(true)] out SourceBindingMetadata? source)
    {
        source = null;
        if (!TryGetBindingDataContextProvider(transform, sourceType, sourceTypeName, out var provider))
            return false;
        source = provider.SourceBinding;
        if (source.Container == null)
            source.Container = provider.BindingSourceComponent;
        return true;
    }

    /// <summary>Finds the nearest source that fits.</summary>
    public static bool TryGetBindingDataContextProvider(
        Transform? transform, SourceType sourceType, string? sourceTypeName, [NotNullWhen(true)] out IBindingSourceProvider? provider)
    {
        provider = null;
        if (transform == null)
            return false;
        if (sourceType == SourceType.Root)
            return TryFindOn(transform!.Root, sourceTypeName, out provider);
        if (sourceType is not (SourceType.Local or SourceType.Parents))
            return false;

        for (var at = sourceType == SourceType.Local ? transform : transform!.Parent; at is not null; at = at.Parent)
        {
            if (TryFindOn(at, sourceTypeName, out provider))
                return true;
        }
        return false;
    }

    /// <summary>Adds all sources above the object that fit, the nearest first.</summary>
    public static bool TryTraverseParent(Transform transform, string? sourceTypeName, List<IBindingSourceProvider> providers) =>
        transform.GetComponentsInAncestor(x => SourceDataTypeMatchesName(x, sourceTypeName), providers);

    /// <summary>Adds the fitting sources above the object's parent.</summary>
    public static bool TryTraverseAncestor(Transform transform, string? sourceTypeName, List<IBindingSourceProvider> providers) =>
        transform.Parent is { } parent ? TryTraverseParent(parent, sourceTypeName, providers) : providers.Count > 0;

    /// <summary>Adds the fitting sources on the topmost object.</summary>
    public static bool TryTraverseRoot(Transform transform, string? sourceTypeName, List<IBindingSourceProvider> providers) =>
        transform.Root.FindComponents(x => SourceDataTypeMatchesName(x, sourceTypeName), providers);

    /// <summary>Finds the nearest source that the caller accepts. <see cref="SourceType.Root"/> excludes the object's own sources.</summary>
    public static bool TryGetBindingDataContextProviderByPredicate(
        Transform? transform, SourceType sourceType, Func<IBindingSourceProvider, bool> predicate, [NotNullWhen(true)] out IBindingSourceProvider? provider)
    {
        provider = null;
        return transform != null && sourceType switch
        {
            SourceType.Local => transform.TryGetInSelfOrAncestor(predicate, out provider),
            SourceType.Root => transform.TryGetAncestorWithPredicate(predicate, out provider),
            _ => false,
        };
    }

    /// <summary>The source from which a value comes.</summary>
    public static SourceBindingMetadata? GetSourceBindingMetadata(BindingMetadata? metadata)
    {
        while (metadata?.Parent is { } parent)
            metadata = parent;
        return metadata as SourceBindingMetadata;
    }

    public static SourceBindingMetadata? GetSourceBindingMetadata(PropertyBindingState? state) => GetSourceBindingMetadata(state?.Metadata);

    /// <summary>Compares a name with the provider's class and its base classes. An empty name fits every provider.</summary>
    public static bool SourceDataTypeMatchesName(IBindingSourceProvider provider, string? name) => SourceDataTypeMatchesName(provider.GetType(), name);

    public static bool SourceDataTypeMatchesName(Type type, string? name)
    {
        if (string.IsNullOrEmpty(name))
            return true;
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
        {
            if (at.Name == name)
                return true;
        }
        return false;
    }

    /// <summary>Returns the type of the view model that a view's class uses.</summary>
    public static Type? FindViewModelType(Type viewType) =>
        Array.Find(viewType.GetInterfaces(),
            static x => x.IsGenericType && x.GetGenericTypeDefinition() == typeof(IVisualCanvasBase<>))?.GenericTypeArguments[0];

    /// <summary>Reads a path once, member by member. If a member fails, the target is null.</summary>
    /// <param name="count">The number of parts to read; all of them when negative.</param>
    public static bool TryGetRuntimeTarget(object? root, string path, out object? target, int count = -1)
    {
        target = root;
        var parts = PropertyPath.Parse(path);
        foreach (var part in parts.AsSpan(0, count < 0 ? parts.Length : Math.Min(count, parts.Length)))
        {
            if (target is null || part.Kind != PropertyPathPartKind.Name || !BindingCache.TryGetCachedProperty(target.GetType(), part.Name, out var member))
            {
                target = null;
                return false;
            }
            try
            {
                target = member.GetValue(target);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Reading {part} of {path}");
                target = null;
                return false;
            }
        }
        return root is not null;
    }

    public static bool TryGetRelayCommandFromPath(object? root, string path, [NotNullWhen(true)] out IRelayCommand? command)
    {
        TryGetRuntimeTarget(root, path, out var target);
        command = target as IRelayCommand;
        return command is not null;
    }

    private static bool TryFindOn(Transform transform, string? name, [NotNullWhen(true)] out IBindingSourceProvider? provider)
    {
        foreach (var component in transform.SceneObject.Components)
        {
            if (component is IBindingSourceProvider found && !component.IsDestroyed && SourceDataTypeMatchesName(component.GetType(), name))
            {
                provider = found;
                return true;
            }
        }
        provider = null;
        return false;
    }
}
