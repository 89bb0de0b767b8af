using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>Collects what the features register, and hands it to the container in the order of <see cref="ServiceOrder"/>.</summary>
public sealed class ServiceSlots(GameLifetimeScope scope)
{
    private readonly List<(int Index, Action<ContainerBuilder> Register)> entries = [];

    /// <summary>The component on the boot scene: its object holds what services need of the scene.</summary>
    public GameLifetimeScope Scope { get; } = scope;

    /// <summary>One for the whole game, found as itself and as each of its interfaces.</summary>
    public void Singleton<T>() where T : notnull => Singleton(typeof(T));

    public void Singleton(Type service) =>
        Add(ServiceOrder.SlotOf(service),
            x => x.RegisterService(service).As([service, .. service.GetInterfaces().Where(static y => y != typeof(IDisposable))]).SingleInstance());

    /// <summary>One for the whole game, found as its class only.</summary>
    public void Only<T>() where T : notnull => Add(ServiceOrder.SlotOf(typeof(T)), static x => x.RegisterService<T>().AsSelf().SingleInstance());

    /// <summary>One for the whole game, found as these types only.</summary>
    public void SingletonAs<T>(params Type[] services) where T : notnull =>
        Add(ServiceOrder.SlotOf(typeof(T)), x => x.RegisterService<T>().As(services).SingleInstance());

    /// <summary>Adds a service that is created anew for each caller. The caller disposes it.</summary>
    public void Transient<T>() where T : notnull =>
        Add(ServiceOrder.SlotOf(typeof(T)), static x => x.RegisterService<T>().AsImplementedInterfaces().AsSelf().ExternallyOwned());

    /// <summary>A view model that belongs to no popup: one per container scope, so that each popup has its own.</summary>
    public void ViewModel<T>() where T : notnull => Add(ServiceOrder.ViewModels, static x => x.RegisterService<T>().InstancePerLifetimeScope());

    /// <summary>A new view model each time.</summary>
    public void TransientViewModel<T>() where T : notnull => Add(ServiceOrder.ViewModels, static x => x.RegisterService<T>().ExternallyOwned());

    /// <summary>Anything else. What shares a slot keeps the order in which it came.</summary>
    public void Add(string slot, Action<ContainerBuilder> register) => entries.Add((ServiceOrder.IndexOf(slot), register));

    internal void RegisterAll(ContainerBuilder builder)
    {
        foreach (var (_, register) in entries.OrderBy(x => x.Index))
            register(builder);
    }
}
