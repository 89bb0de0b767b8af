/*
 * Lets scene components contribute registrations to an Autofac container through OnConfigure. The
 * abstract class makes the interface available to components, and the concrete one registers
 * itself under services chosen by two authored switches.
 */
using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Adds registrations to the container scope above it, before the scope's own.</summary>
public interface IGameLifetimeConfigurationComponent
{
    void OnConfigure(ContainerBuilder builder);
}

public abstract class GameLifetimeConfigurationComponent : Component, IGameLifetimeConfigurationComponent
{
    public abstract void OnConfigure(ContainerBuilder builder);
}

/// <summary>Registers itself.</summary>
public class GameLifetimeConfigurationComponentInstance : GameLifetimeConfigurationComponent
{
    [Authored] private bool m_AsSelf;
    [Authored] private bool m_AsImplementedInterfaces;

    public bool AsSelf { get => m_AsSelf; set => m_AsSelf = value; }
    public bool AsImplementedInterfaces { get => m_AsImplementedInterfaces; set => m_AsImplementedInterfaces = value; }

    public override void OnConfigure(ContainerBuilder builder)
    {
        // This type is a service in every case, so a subclass can be resolved by it even with both
        // switches off.
        var services = new List<Type> { typeof(GameLifetimeConfigurationComponentInstance) };
        if (m_AsSelf)
            services.Add(GetType());
        if (m_AsImplementedInterfaces)
            services.AddRange(GetType().GetInterfaces());
        // The container mustn't dispose the component when it ends, as the component belongs to
        // the scene.
        builder.RegisterInstance(this).As([.. services]).ExternallyOwned();
    }
}
