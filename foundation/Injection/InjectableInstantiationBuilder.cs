/*
 * Creates a scene object, either a copy of a template or a new named one, and injects it before
 * activation unless unordered injection is enabled. The fluent methods only store settings in
 * fields, and nothing is created until Instantiate reads them. It then runs fixed steps: create,
 * set up, inject, callback, notify, activate. The settings stay afterwards, so a further call
 * creates another instance with them. An InjectableComponentsBaker on the object replaces the
 * chosen injection option with its own list of objects, and notification follows that list too.
 */
using System.Numerics;
using Autofac;
using Nightlore.Engine;

namespace Brindle;

public interface IInjectableInstantiationBuilder<T> where T : EngineObject
{
    IInjectableInstantiationBuilder<T> Inject(InjectionOption option);

    /// <summary>If true, position and rotation are applied as local values, despite the name.</summary>
    IInjectableInstantiationBuilder<T> InWorldSpace(bool enabled);
    IInjectableInstantiationBuilder<T> SetParent(Transform? parent, bool worldPositionStays = false);
    IInjectableInstantiationBuilder<T> WithPosition(Vector3 position);
    IInjectableInstantiationBuilder<T> WithRotation(Quaternion rotation);

    /// <summary>Sets a callback that receives the injected instance just before it is activated.</summary>
    IInjectableInstantiationBuilder<T> OnBeforeAwake(Action<T> callback);
    T? Instantiate();
    V? InstantiateAs<V>() where V : class;
    IInjectableInstantiationBuilder<T> Rename(string name);
    IInjectableInstantiationBuilder<T> UseTemplateName();

    /// <summary>If true, the copy of an active template is already active when it is injected.</summary>
    IInjectableInstantiationBuilder<T> EnableUnorderedInjection(bool enable);
    IInjectableInstantiationBuilder<T> AddComponent<C>() where C : Component;
}

public sealed class InjectableInstantiationBuilder<T> : IInjectableInstantiationBuilder<T> where T : EngineObject
{
    private readonly InjectableInstantiator instantiator;
    private readonly T? template;
    private readonly SceneObject? templateObject;
    private readonly string? newObjectName;
    private readonly Type? newComponentType;
    private readonly InjectableComponentsBaker? baker;
    private Type[] typesToAdd = [];
    /// <summary>
    /// Tells SetParent(null) apart from no call at all: both leave the parent null, but only the
    /// first makes SetUp change the parent.
    /// </summary>
    private bool shouldSetParent;
    private bool worldPositionStays;
    private Transform? parent;
    private bool? inWorldSpace;
    private Quaternion? rotation;
    private Vector3? position;
    private InjectionOption injectionOption;
    private Action<IComponentContext, T>? customInjector;
    private Action<T>? onBeforeAwakeCallback;
    private string? name;
    private bool useTemplateName;
    private bool? enableUnorderedInjection;

    internal InjectableInstantiationBuilder(InjectableInstantiator instantiator, T? template, string? newObjectName, Type? newComponentType)
    {
        (this.instantiator, this.template, this.newObjectName, this.newComponentType) = (instantiator, template, newObjectName, newComponentType);
        templateObject = ObjectOf(template);
        // Taken from the template because Instantiate must know its EnableUnorderedInjection
        // before a copy exists. Null for new objects.
        baker = templateObject?.GetComponent<InjectableComponentsBaker>();
    }

    public IInjectableInstantiationBuilder<T> Inject(InjectionOption option) => Set(injectionOption = option);

    /// <summary>
    /// Shares the option field with Inject, so the later of the two calls decides.
    /// Inject(InjectionOption.Custom) without an injector stored here injects nothing.
    /// </summary>
    public IInjectableInstantiationBuilder<T> InjectCustom(Action<IComponentContext, T> injector) =>
        Set((customInjector, injectionOption) = (injector, InjectionOption.Custom));

    public IInjectableInstantiationBuilder<T> InWorldSpace(bool enabled) => Set(inWorldSpace = enabled);

    public IInjectableInstantiationBuilder<T> SetParent(Transform? to, bool keepsWorldPosition = false) =>
        Set((shouldSetParent, parent, worldPositionStays) = (true, to, keepsWorldPosition));

    public IInjectableInstantiationBuilder<T> WithPosition(Vector3 at) => Set(position = at);

    public IInjectableInstantiationBuilder<T> WithRotation(Quaternion turn) => Set(rotation = turn);

    public IInjectableInstantiationBuilder<T> OnBeforeAwake(Action<T> callback) => Set(onBeforeAwakeCallback = callback);

    public IInjectableInstantiationBuilder<T> Rename(string to) => Set(name = to);

    public IInjectableInstantiationBuilder<T> UseTemplateName() => Set(useTemplateName = true);

    public IInjectableInstantiationBuilder<T> EnableUnorderedInjection(bool enable) => Set(enableUnorderedInjection = enable);

    /// <summary>
    /// Calls add up, whereas the other settings keep only their last value.
    /// </summary>
    public IInjectableInstantiationBuilder<T> AddComponent<C>() where C : Component => Set(typesToAdd = [.. typesToAdd, typeof(C)]);

    /// <summary>
    /// Looks for V on the object that was created, whatever T is. Null can also mean that the
    /// object exists but has no such component.
    /// </summary>
    public V? InstantiateAs<V>() where V : class => ObjectOf(Instantiate())?.GetComponent<V>();

    /// <summary>The exception that left the last instance incomplete, if any.</summary>
    public Exception? Failure { get; private set; }

    /// <summary>Returns the new instance. If a step fails, the error is logged, and the incomplete instance is returned.</summary>
    public T? Instantiate()
    {
        // The name is null only for builders made from a template, so a null template yields null
        // here, with nothing logged and Failure untouched.
        if (template == null && newObjectName is null)
            return null;

        var isOrdered = !(enableUnorderedInjection == true || baker is { EnableUnorderedInjection: true });
        T? instance = null;
        try
        {
            var item = templateObject is null ? New(out instance) : CopyTemplate(isOrdered, out instance);
            // Setup comes before injection so that injected code and the callback already find the
            // name, parent, position and added components in place.
            SetUp(item);
            InjectInto(instance!, item);
            // Runs after injection but before OnInjectStart, so changes made here are visible to
            // the notified components.
            onBeforeAwakeCallback?.Invoke(instance!);
            TellInjected(item);
            // Activates the result even when the template itself was inactive.
            item.SetActive(true);
        }
        catch (Exception e)
        {
            // The failed step skips the rest, so an ordered copy that fails during injection stays
            // inactive. The result is null when creation failed before the instance was assigned.
            Failure = e;
            Log.Exception(e, $"Creating '{name ?? templateObject?.Name ?? newObjectName}'");
        }
        return instance;
    }

    private SceneObject New(out T? instance)
    {
        var item = new SceneObject(newObjectName!);
        item.SetActive(false);
        // For a SceneObject the object itself is the result, otherwise the added component is. A
        // component type that is not a T makes the cast throw, which Instantiate logs. The casts
        // go through EngineObject because the compiler allows no direct one to T.
        instance = newComponentType == typeof(SceneObject) ? (T)(EngineObject)item : (T)(EngineObject)item.AddComponent(newComponentType!);
        return item;
    }

    /// <summary>Copies the template. Unless unordered injection is enabled, the copy stays inactive, so that none of its code runs before injection.</summary>
    private SceneObject CopyTemplate(bool isOrdered, out T? instance)
    {
        var item = ObjectCopier.Copy(templateObject!);
        if (isOrdered)
            item.SetActive(false);
        // A component template must yield the component of the copy, not the template's own.
        instance = template is SceneObject ? (T)(EngineObject)item : (T)(EngineObject)ObjectCopier.Counterpart((Component)(EngineObject)template!, item);
        // Gives the copy a place before SetUp, which repeats the parenting with the caller's
        // worldPositionStays.
        if (parent != null)
            item.Transform.SetParent(parent, worldPositionStays: false);
        else
            item.Host.Scenes.Active.Add(item);
        return item;
    }

    private void SetUp(SceneObject item)
    {
        // UseTemplateName wins over Rename in whichever order they were called. It has no effect
        // on new objects, which have no template.
        item.Name = useTemplateName && templateObject is not null ? templateObject.Name : name ?? item.Name;
        if (shouldSetParent)
            item.Transform.SetParent(parent, worldPositionStays);
        // Follows the parenting, because local values relate to the new parent and a later change
        // of parent could shift world values.
        if (position is not null || rotation is not null)
        {
            // Setting one value also resets the other: WithPosition alone turns the object to
            // Quaternion.Identity instead of keeping the template's rotation.
            var (at, turn) = (position ?? Vector3.Zero, rotation ?? Quaternion.Identity);
            if (inWorldSpace == true)
                (item.Transform.LocalPosition, item.Transform.LocalRotation) = (at, turn);
            else
                (item.Transform.Position, item.Transform.Rotation) = (at, turn);
        }
        // A type that is already present is skipped, so requesting it twice adds it once.
        foreach (var type in typesToAdd)
        {
            if (item.GetComponent(type) is null)
                item.AddComponent(type);
        }
    }

    private void InjectInto(T instance, SceneObject item)
    {
        // Looks at the finished object, since the baker field belongs to the template. When a
        // baker is found, even None and Custom are ignored.
        if (item.GetComponent<InjectableComponentsBaker>() is { } baked)
        {
            foreach (var listed in baked.BakedInjectables)
                instantiator.InjectAllComponents(listed);
            return;
        }

        // None matches no case, so nothing is injected, yet the callback and the notification
        // still follow.
        switch (injectionOption)
        {
            case InjectionOption.Default: instantiator.InjectSceneObject(item); break;
            case InjectionOption.Object: instantiator.Inject(instance); break;
            case InjectionOption.ShallowSceneObject: instantiator.InjectAllComponents(item); break;
            case InjectionOption.Custom: customInjector?.Invoke(instantiator.Injector.Scope, instance); break;
        }
    }

    /// <summary>
    /// Runs as a separate pass after InjectInto, so that no component is told before all listed
    /// objects have been injected.
    /// </summary>
    private static void TellInjected(SceneObject item)
    {
        if (item.GetComponent<InjectableComponentsBaker>() is not { } baked)
        {
            Injector.TellInjected(item);
            return;
        }
        foreach (var listed in baked.BakedInjectables)
        {
            // InjectAllComponents skips null entries as well, so a list with gaps passes both
            // loops.
            if (listed == null)
                continue;
            foreach (var component in listed.GetComponents<IOnInjectStartable>())
                component.OnInjectStart();
        }
    }

    private static SceneObject? ObjectOf(EngineObject? item) => item switch
    {
        SceneObject scene => scene,
        Component component => component.SceneObject,
        _ => null,
    };

    /// <summary>Returns the builder; the argument is the setting just assigned. Written this way to allocate nothing, as lists make many builders.</summary>
    private InjectableInstantiationBuilder<T> Set<V>(V _) => this;
}
