using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Registers a view that a template has: every container scope that asks for its class gets a copy of its own.</summary>
public sealed class PopupViewRegistrationBuilder<T>(T template) where T : Component
{
    public void Build(ContainerBuilder builder) => builder
        .Register(x => x.Resolve<InjectableInstantiator>().Builder(template).UseTemplateName().Instantiate()!)
        .InstancePerLifetimeScope().ExternallyOwned();
}
