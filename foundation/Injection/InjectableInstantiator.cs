using Autofac;
using Nightlore.Engine;

namespace Brindle;

public enum InjectionOption
{
    Default = 0,
    Object = 1,
    ShallowSceneObject = 2,
    Custom = 3,
    None = 4,
}

/// <summary>
/// Creates the scene objects of the game's code: inactive at first, then injected, notified and activated. Each container scope has its own.
/// </summary>
public sealed class InjectableInstantiator
{
    private readonly Injector injector;

    public InjectableInstantiator(ILifetimeScope currentLifetimeScope) =>
        injector = new(currentLifetimeScope ?? throw new ArgumentNullException(nameof(currentLifetimeScope)));

    internal Injector Injector => injector;

    /// <summary>Returns a builder that copies an object, or the object of a component.</summary>
    public InjectableInstantiationBuilder<T> Builder<T>(T template) where T : EngineObject => new(this, template, null, null);

    public InjectableInstantiationBuilder<T> New<T>(string name) where T : EngineObject => New<T>(name, typeof(T));

    public InjectableInstantiationBuilder<T> New<T>(string name, Type componentType) where T : EngineObject
    {
        if (string.IsNullOrEmpty(name))
            throw new ArgumentException("Game object name cannot be null or empty");
        return new(this, null, name, componentType ?? throw new ArgumentException("COmponent type cannot be null"));
    }

    public C AddComponent<C>(SceneObject sceneObject) where C : Component, new()
    {
        var component = sceneObject.AddComponent<C>();
        injector.Inject(component);
        return component;
    }

    public T GetOrAddComponent<T>(SceneObject sceneObject) where T : Component, new()
    {
        var component = sceneObject.GetOrAddComponent<T>();
        injector.Inject(component);
        return component;
    }

    public void Inject(object instance) => injector.Inject(instance);

    /// <summary>Injects the components of an object and of all its descendants.</summary>
    public void InjectSceneObject(SceneObject sceneObject) => injector.InjectTree(sceneObject);

    public void InjectAllComponents(SceneObject? sceneObject)
    {
        if (sceneObject != null)
            injector.InjectComponents(sceneObject);
    }

    public T Resolve<T>() where T : notnull => injector.Scope.Resolve<T>();
}
