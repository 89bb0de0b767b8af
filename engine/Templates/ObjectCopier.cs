using System.Collections;
using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Nightlore.Engine;

/// <summary>
/// Copies an object with everything below it. Only authored fields are copied; lists and records in them are copied too, not shared.
/// References to objects inside the original point to their copies; references to other objects stay the same.
/// </summary>
public sealed class ObjectCopier
{
    private static readonly ConcurrentDictionary<Type, TypeCopier> copiers = [];
    private static readonly MethodInfo mapMethod = typeof(ObjectCopier).GetMethod(nameof(Map), BindingFlags.Instance | BindingFlags.NonPublic)!;
    private static readonly MethodInfo copyValueMethod = typeof(ObjectCopier).GetMethod(nameof(CopyValue), BindingFlags.Instance | BindingFlags.NonPublic)!;

    private readonly List<SceneObject> sources = [];
    private readonly List<SceneObject> copies = [];
    private readonly List<Component> sourceComponents = [];
    private readonly List<Component> copiedComponents = [];

    private delegate void FieldCopier(object source, object copy, ObjectCopier copier);

    /// <summary>Makes a copy that is in no scene yet and has the original's own active flag.</summary>
    public static SceneObject Copy(SceneObject source)
    {
        if (source.IsDestroyed)
            throw new InvalidOperationException($"'{source.Name}' is destroyed and can't be copied.");
        return source.Host.Part<ObjectCopier>().CopyTree(source);
    }

    /// <summary>Makes a copy below a parent, or as a root of the active scene if there is no parent. An active copy starts running at once.</summary>
    public static SceneObject Copy(SceneObject source, Transform? parent)
    {
        var copy = Copy(source);
        if (parent is not null)
            copy.Transform.SetParent(parent, worldPositionStays: false);
        else
            source.Host.Scenes.Active.Add(copy);
        return copy;
    }

    /// <summary>Copies the component's object with everything below it.</summary>
    /// <returns>The same component of the copy.</returns>
    public static T Copy<T>(T component, Transform? parent)
        where T : Component => Counterpart(component, Copy(component.SceneObject, parent));

    /// <summary>Returns the component of a copy that was copied from the given one.</summary>
    public static T Counterpart<T>(T component, SceneObject copy)
        where T : Component
    {
        var components = component.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (ReferenceEquals(components[i], component))
                return (T)copy.Components[i];
        }
        throw new InvalidOperationException($"{component} is gone.");
    }

    private SceneObject CopyTree(SceneObject source)
    {
        var firstObject = sources.Count;
        var firstComponent = sourceComponents.Count;
        try
        {
            var root = CopyObject(source);
            for (var i = firstComponent; i < sourceComponents.Count; i++)
            {
                var original = sourceComponents[i];
                if (original is not Transform)
                    CopierOf(original.GetType()).Copy(original, copiedComponents[i], this);
            }
            return root;
        }
        finally
        {
            sources.RemoveRange(firstObject, sources.Count - firstObject);
            copies.RemoveRange(firstObject, copies.Count - firstObject);
            sourceComponents.RemoveRange(firstComponent, sourceComponents.Count - firstComponent);
            copiedComponents.RemoveRange(firstComponent, copiedComponents.Count - firstComponent);
        }
    }

    private SceneObject CopyObject(SceneObject source)
    {
        var copy = SceneObject.CopyOf(source);
        source.CopyIndex = sources.Count;
        sources.Add(source);
        copies.Add(copy);

        Register(source.Transform, copy.Transform);
        for (var i = 1; i < source.Components.Count; i++)
        {
            var component = source.Components[i];
            var copiedComponent = (Component)CopierOf(component.GetType()).Create();
            copiedComponent.CopyOwn(component);
            copy.Attach(copiedComponent);
            Register(component, copiedComponent);
        }

        for (var i = 0; i < source.Transform.ChildCount; i++)
            copy.Transform.Adopt(CopyObject(source.Transform.GetChild(i).SceneObject).Transform);
        return copy;
    }

    private void Register(Component source, Component copy)
    {
        source.CopyIndex = sourceComponents.Count;
        sourceComponents.Add(source);
        copiedComponents.Add(copy);
    }

    private object? Map(object? reference)
    {
        switch (reference)
        {
            case Component component when component.CopyIndex < sourceComponents.Count && ReferenceEquals(sourceComponents[component.CopyIndex], component):
                return copiedComponents[component.CopyIndex];
            case SceneObject item when item.CopyIndex < sources.Count && ReferenceEquals(sources[item.CopyIndex], item):
                return copies[item.CopyIndex];
            case null or EngineObject:
                return reference;
            default:
                return CopyValue(reference);
        }
    }

    private object? CopyValue(object? value)
    {
        switch (value)
        {
            case null or string or Type or ValueType:
                return value;
            case EngineObject:
                return Map(value);
            case Array array:
                var copiedArray = Array.CreateInstance(array.GetType().GetElementType()!, array.Length);
                for (var i = 0; i < array.Length; i++)
                    copiedArray.SetValue(CopyValue(array.GetValue(i)), i);
                return copiedArray;
            case IList list when value.GetType().IsGenericType && value.GetType().GetGenericTypeDefinition() == typeof(List<>):
                var copiedList = (IList)CopierOf(value.GetType()).Create();
                for (var i = 0; i < list.Count; i++)
                    copiedList.Add(CopyValue(list[i]));
                return copiedList;
            case IDictionary map when value.GetType().IsGenericType && value.GetType().GetGenericTypeDefinition() == typeof(Dictionary<,>):
                var copiedMap = (IDictionary)CopierOf(value.GetType()).Create();
                foreach (DictionaryEntry entry in map)
                    copiedMap.Add(entry.Key, CopyValue(entry.Value));
                return copiedMap;
        }

        if (!AuthoredType.IsRecord(value.GetType()))
            return value;

        var copier = CopierOf(value.GetType());
        var record = copier.Create();
        copier.Copy(value, record, this);
        return record;
    }

    private static TypeCopier CopierOf(Type type) => copiers.TryGetValue(type, out var copier) ? copier : copiers.GetOrAdd(type, static x => new(x));

    private static MethodInfo? CopyMethodFor(Type type)
    {
        if (type.IsValueType || type == typeof(string) || type == typeof(Type))
            return null;
        if (typeof(Component).IsAssignableFrom(type) || type == typeof(SceneObject) || type.IsInterface && !typeof(IEnumerable).IsAssignableFrom(type))
            return mapMethod;
        return typeof(EngineObject).IsAssignableFrom(type) && type != typeof(EngineObject) ? null : copyValueMethod;
    }

    /// <summary>
    /// Copies objects of one class. Lists copy their cells very often, so a class that is copied many times gets a compiled copier;
    /// for the many classes that are copied only a few times, compiling would take longer than it saves.
    /// </summary>
    private sealed class TypeCopier
    {
        private const int CopiesBeforeCompiling = 100;

        private readonly Type type;
        private readonly (FieldInfo Field, MethodInfo? Copier)[] fields;
        private Func<object>? create;
        private FieldCopier? copy;
        private int count;

        public TypeCopier(Type type)
        {
            if (type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes) is null)
                throw new InvalidOperationException($"{type.Name} needs a constructor without parameters to be copied.");
            this.type = type;
            fields = type.Namespace == typeof(List<>).Namespace ? [] : [.. AuthoredType.Of(type).Fields.Select(x => (x.Field, CopyMethodFor(x.Type)))];
        }

        public object Create()
        {
            if (create is null && ++count > CopiesBeforeCompiling)
                (create, copy) = (Expression.Lambda<Func<object>>(Expression.New(type)).Compile(), CompileCopy());
            return create is not null ? create() : Activator.CreateInstance(type,
                BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DoNotWrapExceptions, null, null, null)!;
        }

        public void Copy(object source, object target, ObjectCopier copier)
        {
            if (copy is not null)
            {
                copy(source, target, copier);
                return;
            }
            foreach (var (field, method) in fields)
            {
                var value = field.GetValue(source);
                field.SetValue(target, method is null ? value : method == mapMethod ? copier.Map(value) : copier.CopyValue(value));
            }
        }

        private FieldCopier CompileCopy()
        {
            var source = Expression.Parameter(typeof(object));
            var target = Expression.Parameter(typeof(object));
            var copier = Expression.Parameter(typeof(ObjectCopier));
            var from = Expression.Variable(type);
            var to = Expression.Variable(type);
            var steps = new List<Expression> { Expression.Assign(from, Expression.Convert(source, type)),
                Expression.Assign(to, Expression.Convert(target, type)) };
            foreach (var (field, method) in fields)
            {
                Expression value = Expression.Field(from, field);
                if (method is not null)
                    value = Expression.Convert(Expression.Call(copier, method, Expression.Convert(value, typeof(object))), field.FieldType);
                steps.Add(Expression.Assign(Expression.Field(to, field), value));
            }
            return Expression.Lambda<FieldCopier>(Expression.Block([from, to], steps), source, target, copier).Compile();
        }
    }
}
